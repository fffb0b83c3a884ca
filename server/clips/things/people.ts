import { cast } from '../../art/people/cast.ts';
import type { Look } from '../../art/people/head.ts';
import { baby } from './baby.ts';
import { person } from './figure.ts';
import { chefHat, fireHelmet, nurseCap, policeCap, veil } from './hats.ts';
import { dot, line, shape, thin } from './svg.ts';
import type { Thing } from './thing.ts';

export const size = { box: [400, 770] as const, tall: 0.5, lives: 'land' as const, isAlive: true, isPerson: true };

const apron =
  thin(shape('M166 300H234L246 560Q200 574 154 560Z', '#fff6e8')) +
  line('M170 300L180 262M230 300L220 262', '#fff6e8', 8);
export const jacket =
  shape('M176 262L200 330L224 262Z', '#fbfaf6') +
  thin(shape('M200 274L178 262V288ZM200 274L222 262V288Z', '#2a2430')) +
  line('M200 330V420', '#1c2036', 4);
const buttons =
  [310, 350, 390].map((y) => dot(184, y, 6, '#5a6274') + dot(216, y, 6, '#5a6274')).join('') +
  line('M164 266Q200 300 236 266', '#e0342a', 15);
const stripes = line('M148 336H252M148 404H252', '#ffe45a', 13);
const badge = thin(dot(226, 316, 11, '#ffd25a')) + line('M148 424H252', '#1c2236', 14);
const coat =
  thin(shape('M144 290L128 560Q150 576 184 566L190 290ZM256 290L272 560Q250 576 216 566L210 290Z', '#fbfdff')) +
  line('M172 262Q168 330 186 346M228 262Q236 330 220 352', '#4a5a70', 7) +
  dot(220, 358, 10, '#9ab0c4');
const shirt =
  thin(shape('M142 432H258L264 534H207L200 496L193 534H136Z', '#f6f8fb')) + line('M186 316H214L194 380', '#ffffff', 12);
/** Small figures need large eyes. */
export const friendly = { eyes: 4, brows: 9 };
const old = (look: Look): Look => ({ ...look, hairColor: '#dcdce4' });

export const people = {
  woman: {
    ...size,
    kin: ['#2f9a94', '#f2b83e'],
    draw: person({
      kin: [cast.noor, cast.ada],
      look: cast.mia,
      top: '#e8604a',
      legs: '#e8604a',
      shoes: '#7a3a30',
      skirt: 'wide',
    }),
  },
  man: {
    ...size,
    kin: ['#e8803a', '#6a9a5a'],
    draw: person({
      kin: [
        { ...cast.sam, ...friendly },
        { ...cast.kai, ...friendly },
      ],
      look: { ...cast.leo, ...friendly, mouth: 'happy05' },
      top: '#3f8fb8',
      legs: '#34405e',
      shoes: '#f4f4f0',
    }),
  },
  girl: {
    ...size,
    kin: ['#5aa8d8', '#e8708e'],
    tall: 0.4,
    draw: person({
      kin: [
        { ...cast.rosa, ...friendly },
        { ...cast.ada, ...friendly },
      ],
      look: { ...cast.yuki, ...friendly },
      top: '#f6b83e',
      legs: '#4a78b0',
      shoes: '#e8604a',
      skirt: 'wide',
    }),
  },
  boy: {
    ...size,
    kin: ['#e8703a', '#4a90d0'],
    tall: 0.4,
    draw: person({
      kin: [
        { ...cast.leo, ...friendly, hair: 4 },
        { ...cast.sam, ...friendly },
      ],
      look: { ...cast.kai, ...friendly, hair: 6 },
      top: '#4fa86a',
      legs: '#4a5a88',
      shoes: '#e8604a',
    }),
  },
  grandmother: {
    ...size,
    draw: person({
      look: { ...old(cast.noor), skin: '#f0c0a0', glasses: 1 },
      top: '#8a6ab8',
      legs: '#6a5090',
      shoes: '#5a3a4a',
      skirt: 'long',
      over: apron,
    }),
  },
  grandfather: {
    ...size,
    draw: person({ look: { ...old(cast.tom), beard: 1 }, top: '#6a8a5a', legs: '#6a5a48', shoes: '#4a3428' }),
  },
  chef: {
    ...size,
    place: 'kitchen',
    draw: person({
      look: { ...cast.leo, ...friendly, hairColor: '#4a2f22', mouth: 'happy05' },
      top: '#f4f4f0',
      legs: '#4a5468',
      shoes: '#2a2430',
      over: buttons,
      hat: chefHat,
    }),
  },
  firefighter: {
    ...size,
    place: 'city',
    draw: person({
      look: { ...cast.kai, ...friendly },
      top: '#3a4056',
      legs: '#343a50',
      shoes: '#1c1e2c',
      over: stripes,
      hat: fireHelmet,
    }),
  },
  police: {
    ...size,
    place: 'city',
    draw: person({
      look: { ...cast.sam, ...friendly },
      top: '#4a78c0',
      legs: '#2c3c6e',
      shoes: '#1c1e2c',
      over: badge,
      hat: policeCap,
    }),
  },
  doctor: {
    ...size,
    place: 'room',
    draw: person({ look: cast.tom, top: '#6ab0c8', legs: '#4a5a78', shoes: '#5a3a2a', over: coat }),
  },
  nurse: {
    ...size,
    place: 'room',
    draw: person({
      look: { ...cast.mia, hairColor: '#3a2620' },
      top: '#8ad0dc',
      legs: '#8ad0dc',
      shoes: '#fbfdff',
      skirt: 'wide',
      hat: nurseCap,
    }),
  },
  player: {
    ...size,
    place: 'stadium',
    does: 'run',
    draw: person({
      look: { ...cast.sam, ...friendly },
      top: '#e0342a',
      legs: cast.sam.skin,
      shoes: '#2a2430',
      over: shirt,
    }),
  },
  bride: {
    ...size,
    place: 'garden',
    draw: person({
      look: { ...cast.mia, hairColor: '#7a4426' },
      top: '#fbfaf8',
      legs: '#f6f4f2',
      shoes: '#f6f4f2',
      skirt: 'long',
      hat: veil,
    }),
  },
  groom: {
    ...size,
    place: 'garden',
    draw: person({
      look: { ...cast.kai, ...friendly, mouth: 'happy05' },
      top: '#2c3250',
      legs: '#262b46',
      shoes: '#15161f',
      over: jacket,
    }),
  },
  baby: { ...size, box: [400, 440], tall: 0.27, place: 'room', draw: baby },
  dancer: {
    ...size,
    place: 'stage',
    does: 'dance',
    draw: person({ look: cast.noor, top: '#d8326a', legs: '#d8326a', shoes: '#d8326a', skirt: 'wide' }),
  },
} satisfies Partial<Record<string, Thing>>;

import { cast } from '../../art/people/cast.ts';
import { holding, inHand, limb, person, stanceOf } from './figure.ts';
import { crown, helmet, kabuto, santaHat, tricorn, visor, witchHat } from './hats.ts';
import { friendly, jacket, size } from './people.ts';
import { box, dot, group, line, oval, shape, soft, thin, wave } from './svg.ts';
import type { Pose, Thing } from './thing.ts';

const pack =
  thin(box(166, 320, 68, 52, '#c8d0dc', 10) + dot(184, 346, 8, '#e8503a') + dot(208, 346, 8, '#3a9ae8')) +
  line('M146 400H254', '#f2803e', 10);
const belt = line('M148 424H252', '#2a2430', 14);
const plates = thin(
  [0, 1, 2, 3]
    .map((row) => box(146 - row * 3, 300 + row * 36, 108 + row * 6, 31, row % 2 ? '#a82c34' : '#c43a40', 7))
    .join(''),
);
const sword = thin(line('M262 520L352 330', '#dfe6f0', 9) + line('M258 528L246 552', '#3a2418', 14));
const mail = thin(
  [0, 1, 2]
    .map((row) =>
      shape(
        `M146 ${300 + row * 46}Q200 ${330 + row * 46} 254 ${300 + row * 46}V${346 + row * 46}Q200 ${376 + row * 46} 146 ${346 + row * 46}Z`,
        row % 2 ? '#9aa6b6' : '#c2ccd8',
      ),
    )
    .join(''),
);
const cape = (fill: string) =>
  soft(
    shape(
      'M150 268Q200 250 250 268C290 380 318 500 322 610Q260 640 200 620Q140 640 78 610C82 500 110 380 150 268Z',
      fill,
    ),
  );
const emblem = thin(shape('M170 296H230L242 320L200 366L158 320Z', '#ffd25a')) + line('M148 424H252', '#ffd25a', 14);
const pompons =
  thin([306, 352, 398].map((y) => dot(200, y, 15, '#e0342a')).join('')) +
  soft([150, 174, 200, 226, 250].map((x) => dot(x, 268, 21, x % 4 ? '#ffffff' : '#5ab4f0')).join(''));
const redNose = thin(dot(632, 590, 52, '#e8302c'));
const patches =
  shape('M156 300l24 10l-10 24l-20 -8ZM214 350l26 -6l4 30l-24 4Z', '#7a5a44') +
  line('M206 300l18 20M224 300l-18 20', '#3a2a24', 5);
const robe = thin(
  shape('M142 290L96 600Q120 620 150 610L176 300ZM258 290L304 600Q280 620 250 610L224 300Z', '#a82c4a'),
);
const sash = thin(shape('M144 400H256V436H144Z', '#c8362c')) + line('M150 300L250 396', '#5a3a26', 14);

const fishTail = (beat: number) => {
  const s = 16 * wave(beat);
  return (
    soft(
      shape(
        `M146 420H254C262 500 ${236 + s * 0.4} 580 ${214 + s} 630L${270 + s} 690Q${200 + s} 672 ${130 + s} 690L${186 + s} 630C${164 + s * 0.4} 580 138 500 146 420Z`,
        '#2fa89a',
      ),
    ) + line('M160 470q20 16 40 0q20 16 40 0M166 510q17 14 34 0q17 14 34 0M176 550q12 12 24 0q12 12 24 0', '#8ae0d0', 6)
  );
};

function robot({ beat, does, tint = '#9ab4cc', isLow, held }: Pose): string {
  const { arms, legs, sunk = 0 } = stanceOf(does, beat, isLow);
  const right = held ? holding : arms[1];
  const arm = { length: 78, wide: 30, fill: '#6a7a90', end: '#f2a43e' };
  const leg = { length: 84, wide: 38, fill: '#6a7a90', end: '#4a5668' };
  return group(
    `translate(0 ${70 + Math.min(sunk, 158)})`,
    thin(limb([170, 500], legs[0], leg) + limb([230, 500], legs[1], leg) + limb([122, 320], arms[0], arm)) +
      soft(box(116, 280, 168, 220, tint, 42)) +
      thin(dot(200, 372, 30, '#ffd25a')) +
      inHand(held, [278, 320], right, arm.length) +
      thin(limb([278, 320], right, arm)) +
      thin(line('M200 96V50', '#6a7a90', 9) + dot(200, 42, 15, '#f2604a')) +
      soft(box(96, 92, 208, 170, tint, 58)) +
      box(122, 128, 156, 96, '#1c2a40', 40) +
      dot(168, 172, 16, '#7af0ff') +
      dot(232, 172, 16, '#7af0ff') +
      line('M180 202Q200 214 220 202', '#7af0ff', 6),
  );
}

function alien({ beat, does, tint = '#7fd06a', isLow, held }: Pose): string {
  const { arms, legs, sunk = 0 } = stanceOf(does, beat, isLow);
  const right = held ? holding : arms[1];
  const thinLimb = { length: 84, wide: 22, fill: tint, end: tint };
  const eyes = [-1, 1]
    .map(
      (side) =>
        `<ellipse cx="${200 + side * 48}" cy="176" rx="30" ry="42" fill="#1c2030" transform="rotate(${side * -22} ${200 + side * 48} 176)"/>${dot(208 + side * 48, 160, 9, '#fff')}`,
    )
    .join('');
  return group(
    `translate(0 ${70 + Math.min(sunk, 158)})`,
    thin(
      limb([182, 490], legs[0], thinLimb) + limb([218, 490], legs[1], thinLimb) + limb([158, 330], arms[0], thinLimb),
    ) +
      soft(
        shape(
          'M200 280C250 280 262 330 258 400C256 470 240 500 200 500C160 500 144 470 142 400C138 330 150 280 200 280Z',
          '#b8c4d8',
        ),
      ) +
      inHand(held, [242, 330], right, thinLimb.length) +
      thin(limb([242, 330], right, thinLimb)) +
      thin(line('M150 70L128 20M250 70L272 20', tint, 9) + dot(128, 16, 14, '#ffd25a') + dot(272, 16, 14, '#ffd25a')) +
      soft(
        shape(
          'M200 50C300 50 330 120 316 180C300 240 250 290 200 290C150 290 100 240 84 180C70 120 100 50 200 50Z',
          tint,
        ),
      ) +
      eyes +
      line('M176 250Q200 264 224 250', '#2c5a24', 6),
  );
}

function ghost({ beat }: Pose): string {
  const s = 10 * wave(beat);
  const sheet = `M200 30C310 30 350 120 350 230V${470 + s}Q325 ${430 - s} 300 ${464 - s}T250 ${464 + s}T200 ${464 - s}T150 ${464 + s}T100 ${464 - s}T50 ${470 + s}V230C50 120 90 30 200 30Z`;
  return (
    `<g opacity=".9">${soft(shape(sheet, '#f4f6fc'))}</g>` +
    oval(150, 190, 20, 28, '#2b2a3a') +
    oval(250, 190, 20, 28, '#2b2a3a') +
    oval(200, 256, 22, 26, '#2b2a3a') +
    oval(112, 236, 20, 12, '#f8b8c8') +
    oval(288, 236, 20, 12, '#f8b8c8')
  );
}

/** Whom one meets in tales, on a stage or in a film. */
export const characters = {
  superhero: {
    ...size,
    place: 'city',
    draw: person({
      look: { ...cast.leo, ...friendly, hairColor: '#2a2228' },
      top: '#2f6ad0',
      legs: '#2f6ad0',
      shoes: '#e0342a',
      behind: cape('#e0342a'),
      over: emblem,
    }),
  },
  vampire: {
    ...size,
    hour: 'night',
    place: 'village',
    draw: person({
      look: { ...cast.kai, ...friendly, hair: 7, skin: '#e4e0ea', hairColor: '#1c1a26' },
      top: '#f4f2f0',
      legs: '#23202e',
      shoes: '#15131c',
      behind: cape('#8a1c34'),
      over: jacket,
    }),
  },
  zombie: {
    ...size,
    hour: 'night',
    place: 'village',
    does: 'walk',
    draw: person({
      look: { ...cast.kai, ...friendly, skin: '#9cc07a', hairColor: '#4a4a3a', mouth: 'sad02' },
      top: '#6a7a90',
      legs: '#5a5248',
      shoes: '#3a342c',
      over: patches,
    }),
  },
  clown: {
    ...size,
    place: 'stage',
    draw: person({
      look: { ...cast.ada, ...friendly, skin: '#fbeee4', hairColor: '#f0602c', mouth: 'happy05' },
      top: '#f6c23e',
      legs: '#4a90d8',
      shoes: '#e0342a',
      over: pompons,
      hat: redNose,
    }),
  },
  santa: {
    ...size,
    isItsColor: true,
    draw: person({
      look: { ...cast.leo, hair: 7, hairColor: '#f4f4f6', beard: 2 },
      top: '#d8302c',
      legs: '#c42a28',
      shoes: '#2a2430',
      hat: santaHat,
      over: belt,
    }),
  },
  astronaut: {
    ...size,
    place: 'moon',
    draw: person({ look: cast.ada, top: '#eef1f6', legs: '#e2e7ee', shoes: '#8a94a6', over: pack, hat: helmet }),
  },
  samurai: {
    ...size,
    draw: person({
      look: cast.kai,
      top: '#2c3048',
      legs: '#34405e',
      shoes: '#3a2418',
      over: plates + sword,
      hat: kabuto,
    }),
  },
  knight: {
    ...size,
    draw: person({ look: cast.leo, top: '#aab6c6', legs: '#8a96a8', shoes: '#6a7688', over: mail + sword, hat: visor }),
  },
  princess: {
    ...size,
    draw: person({ look: cast.rosa, top: '#f08ab8', legs: '#f7b0cf', shoes: '#f2c24a', skirt: 'long', hat: crown }),
  },
  king: {
    ...size,
    draw: person({
      look: { ...cast.tom, glasses: 0, beard: 1 },
      top: '#5a4ab0',
      legs: '#3a3470',
      shoes: '#3a2418',
      over: robe,
      hat: crown,
    }),
  },
  witch: {
    ...size,
    draw: person({ look: cast.rosa, top: '#5a4a90', legs: '#463a74', shoes: '#2a2430', skirt: 'long', hat: witchHat }),
  },
  pirate: {
    ...size,
    place: 'beach',
    draw: person({
      look: { ...cast.kai, beard: 1 },
      top: '#f2ead8',
      legs: '#3a3a58',
      shoes: '#2a2430',
      over: sash,
      hat: tricorn,
    }),
  },
  mermaid: {
    ...size,
    lives: 'deep',
    place: 'underwater',
    does: 'swim',
    draw: person({ look: cast.rosa, top: '#c05ab0', legs: '#2fa89a', shoes: '#2fa89a', tail: fishTail }),
  },
  robot: { ...size, place: 'city', draw: robot },
  alien: { ...size, tall: 0.42, place: 'moon', draw: alien },
  ghost: {
    ...size,
    box: [400, 500],
    tall: 0.32,
    lives: 'air',
    hour: 'night',
    place: 'forest',
    does: 'stand',
    draw: ghost,
  },
} satisfies Partial<Record<string, Thing>>;

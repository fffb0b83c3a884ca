import { type Color, color, scale } from '../../art/kit/color.ts';
import { lights } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { type ReliefLight, relief } from '../../art/kit/relief.ts';
import { drifting } from '../../art/scenes/things.ts';
import type { Mask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { handsOf } from '../places/hands.ts';
import { at, somebodyAt } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';

/** Lines of the digits from 0 to 9, 60 wide and 100 high. */
const digits = [
  'M30 12C54 12 54 88 30 88C6 88 6 12 30 12Z',
  'M14 28L34 12V88',
  'M10 32C10 4 54 4 50 34C47 54 14 68 10 88H52',
  'M10 20C24 4 54 10 46 32C42 44 32 48 24 48C40 48 54 56 50 74C45 94 18 92 8 78',
  'M42 88V12L8 64H54',
  'M50 12H16L12 46C26 36 52 40 52 64C52 92 18 94 8 78',
  'M46 12C20 24 8 46 10 66C12 94 52 94 52 66C52 40 16 40 10 62',
  'M8 12H52C40 36 28 60 24 88',
  'M30 48C4 46 6 12 30 12C54 12 56 46 30 48C2 50 2 88 30 88C58 88 58 50 30 48Z',
  'M14 88C40 76 52 54 50 34C48 6 8 6 8 34C8 60 44 60 50 38',
];

/** A row of balloons: its middle, its foot and how tall it is, in pixels. */
interface Row {
  x: number;
  foot: number;
  tall: number;
}

/** How much of a row's place is covered, from 0 to 1. */
function coveredAt(mask: Mask, { width }: Size, { x, foot, tall }: Row, wide: number): number {
  let [sum, all] = [0, 1];
  for (let v = Math.round(foot - tall); v < foot; v += 6)
    for (let u = Math.max(0, Math.round(x - wide / 2)); u < Math.min(width, x + wide / 2); u += 6, all++)
      sum += mask[v * width + u] as number;
  return sum / all;
}

/**
 * They are held before the people, below their chins. Where hands are, or only a neck, they float beside their heads, if there is
 * room.
 */
async function rowFor(count: number, size: Size, people: People | undefined): Promise<Row> {
  const { width, height } = size;
  const chins = people?.faces.map(({ bottom }) => bottom) ?? [];
  const room = height * 0.97 - Math.max(0, ...chins);
  const most = Math.min(height * 0.3, (width * 1.1) / count);
  const held = { x: width / 2, foot: height * 0.96, tall: Math.min(most, Math.max(height * 0.15, room)) };
  if (!people) return held;
  const wideOf = (tall: number) => tall * (0.8 * count + 0.1);
  const isFree = coveredAt(await handsOf(people), size, held, wideOf(held.tall)) < 0.03;
  if (chins.length && isFree && room > height * 0.24) return held;
  for (let tall = most; tall > height * 0.16; tall -= height * 0.02)
    for (const side of [-1, 1]) {
      const x = width / 2 + side * (width * 0.47 - wideOf(tall) / 2);
      for (const foot of [0.08, 0.16, 0.24].map((share) => height * share + tall))
        if (coveredAt(people.mask, size, { x, foot, tall }, wideOf(tall)) < 0.02) return { x, foot, tall };
    }
  const [first] = people.faces;
  if (!first || held.tall > height * 0.2) return held;
  // Who fills the picture has them beside the chin.
  const tall = Math.min(height * 0.2, (width * 0.42) / wideOf(1));
  const side = first.left + first.right > width ? -1 : 1;
  return { x: width / 2 + side * (width * 0.47 - wideOf(tall) / 2), foot: held.foot, tall };
}

/** Balloons in the form of a number. */
const balloons = (number: number, foil: string): Layer => ({
  isEverywhere: true,
  async draw(size, people) {
    const figures = [...String(number)].map((figure) => digits[Number(figure)] as string);
    const { x: middle, foot, tall } = await rowFor(figures.length, size, people);
    const drawn = figures.map((figure, index) => {
      const x = middle + (index - (figures.length - 1) / 2) * tall * 0.8;
      const place = `translate(${x} ${foot - tall / 2}) rotate(${index % 2 ? 6 : -6}) scale(${tall / 100}) translate(-30 -50)`;
      return `<path transform="${place}" d="${figure}" fill="none" stroke="${foil}" stroke-width="21" stroke-linecap="round" stroke-linejoin="round"/>`;
    });
    return relief(drawn.join(''), size, lamp, { depth: 2.2, grain: 0 });
  },
});
const lamp: ReliefLight = {
  key: [1.3, 1.2, 1.08],
  from: [-0.45, -0.6, 0.65],
  ambient: [0.3, 0.27, 0.3],
  rim: [1, 0.85, 0.7],
};

const parties: readonly [Party, Party, Party, Party] = [
  { foil: '#f0b93a', wall: '#7a3a8a', lamps: ['#ffd27a', '#ff9ac0'] },
  { foil: '#f2a0b4', wall: '#2f6f8a', lamps: ['#ffe0a0', '#a0e0ff'] },
  { foil: '#c8d0dc', wall: '#8a2f4a', lamps: ['#ffc0a0', '#ffe9c0'] },
  { foil: '#5ab0e8', wall: '#c07a3a', lamps: ['#fff0b0', '#ffb080'] },
];
interface Party {
  foil: string;
  wall: string;
  lamps: string[];
}

/** The years that somebody turns, as balloons. */
export const birthday = somebodyAt((turn) => {
  const { foil, wall, lamps } = at(turn, parties);
  const seed = 3 + turn.turn + 4 * turn.round;
  const paper = color(wall);
  const tints = lamps.map((hex): Color => color(hex));
  return {
    name: `party-${seed}`,
    paint: (size) =>
      Picture.paint(size, (x, y) => {
        const spot = Math.exp(-(((x / size.width - 0.5) / 0.7) ** 2 + ((y / size.height - 0.3) / 0.6) ** 2));
        return scale(paper, 0.3 + 1.1 * spot);
      }).add(lights(size, seed, 60, tints, 0.05), 0.6),
    soft: 0.003,
    light: {
      key: [1.14, 1, 0.88],
      from: [-0.5, -0.5, 0.65],
      around: [0.42, 0.36, 0.42],
      rim: [1.5, 1.1, 0.9],
    },
    front: [
      balloons(turn.age ?? 18, foil),
      {
        draw: (size) =>
          drifting(size, {
            seed,
            count: 70,
            colors: [foil, '#ff5a8a', '#4ad0e0', '#ffffff'],
            size: 0.024,
            shape: 'leaf',
          }),
      },
    ],
    finish: { bloom: 0.35, vignette: 0.25 },
  };
});

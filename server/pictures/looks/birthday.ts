import { type Color, color, scale } from '../../art/kit/color.ts';
import { lights } from '../../art/kit/effects.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { type ReliefLight, relief } from '../../art/kit/relief.ts';
import { fromArt, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { mixPhotos } from '../base/tone.ts';
import { backdrop } from '../places/backdrop.ts';
import type { Recipe } from '../recipe.ts';
import { closeUpAddress } from './close-up.ts';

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

const lamp: ReliefLight = {
  key: [1.3, 1.2, 1.08],
  from: [-0.45, -0.6, 0.65],
  ambient: [0.3, 0.27, 0.3],
  rim: [1, 0.85, 0.7],
};

interface Party {
  foil: string;
  wall: string;
  lamps: string[];
  balloons: string[];
}
const parties: readonly Party[] = [
  { foil: '#f0b93a', wall: '#7a3a8a', lamps: ['#ffd27a', '#ff9ac0'], balloons: ['#ff7aa8', '#ffd25a', '#8a6af0'] },
  { foil: '#f2a0b4', wall: '#2f6f8a', lamps: ['#ffe0a0', '#a0e0ff'], balloons: ['#5ad0e0', '#ffffff', '#f2a0b4'] },
  { foil: '#c8d0dc', wall: '#8a2f4a', lamps: ['#ffc0a0', '#ffe9c0'], balloons: ['#e8405a', '#ffd0a0', '#ffffff'] },
  { foil: '#5ab0e8', wall: '#c07a3a', lamps: ['#fff0b0', '#ffb080'], balloons: ['#ffe05a', '#5ab0e8', '#ff7a4a'] },
];

/** Where the photo hangs and the number stands: below each other, or side by side in a wide picture. */
function planOf({ width: w, height: h }: Size, figures: number) {
  const isWide = w > h * 1.2;
  if (!figures) {
    const wide = Math.min(w * 0.7, h * 0.62);
    return { x: w / 2, y: h * 0.48, wide, tall: 0, numberX: 0, foot: 0 };
  }
  const share = 0.8 * figures + 0.1;
  if (isWide) {
    const tall = Math.min(h * 0.5, (w * 0.42) / share);
    return {
      x: w * 0.31,
      y: h * 0.5,
      wide: Math.min(w * 0.44, h * 0.7),
      tall,
      numberX: w * 0.75,
      foot: h / 2 + tall / 2,
    };
  }
  const tall = Math.min(h * 0.25, (w * 0.8) / share);
  return { x: w / 2, y: h * 0.4, wide: Math.min(w * 0.68, h * 0.56), tall, numberX: w / 2, foot: h * 0.96 };
}

/** Round balloons with their ribbons, in the corners and at the sides. */
function bunch({ width: w, height: h }: Size, colours: readonly string[], seed: number): string {
  const random = seeded(seed);
  const places = [
    [0.1, 0.16],
    [0.9, 0.2],
    [0.04, 0.42],
    [0.97, 0.47],
    [0.24, 0.05],
    [0.78, 0.04],
    [0.08, 0.7],
    [0.94, 0.74],
  ] as const;
  return places
    .map(([u, v], at) => {
      const r = Math.min(w, h) * (0.105 + 0.035 * random());
      const [x, y] = [w * u + (random() - 0.5) * r * 0.5, h * v + (random() - 0.5) * r * 0.5];
      const fill = colours[at % colours.length];
      const ribbon = `M${x} ${y + r * 1.2}C${x - r * 0.4} ${y + r * 2} ${x + r * 0.5} ${y + r * 2.6} ${x} ${y + r * 3.6}`;
      return `<path d="${ribbon}" stroke="#fff" stroke-opacity=".7" stroke-width="${r * 0.03}" fill="none"/><path d="M${x - r * 0.12} ${y + r * 1.28}L${x} ${y + r * 1.1}L${x + r * 0.12} ${y + r * 1.28}Z" fill="${fill}"/><ellipse cx="${x}" cy="${y}" rx="${r}" ry="${r * 1.16}" fill="${fill}"/>`;
    })
    .join('');
}

/** Lays something solid over a picture, with its shadow. */
function lay(picture: Picture, solid: Picture, far: number): void {
  const { width, height } = picture;
  const soft = soften(solid.coverage(), width, height, far);
  const shadow = new Picture(width, height);
  const down = Math.round(far * 0.7) * width;
  for (let at = down; at < soft.length; at++) shadow.data[at * 4 + 3] = 0.5 * (soft[at - down] as number);
  picture.over(shadow).over(solid);
}

/** A card for somebody's birthday: their photo among balloons, and the years that they turn, if that is known. */
export const birthday: Recipe = async ({ photo, size: wanted, variant, strength, age }) => {
  const whole = await photo.at();
  const size = { width: wanted?.width ?? whole.width, height: wanted?.height ?? whole.height };
  const { width, height } = size;
  const { foil, wall, lamps, balloons } = parties[variant % parties.length] as Party;
  const figures = age ? [...String(age)].map((figure) => digits[Number(figure)] as string) : [];
  const { x, y, wide, tall, numberX, foot } = planOf(size, figures.length);
  const picture = await backdrop(
    {
      name: `party-${variant}`,
      paint: (small) =>
        Picture.paint(small, (u, v) => {
          const spot = Math.exp(-(((u / small.width - 0.5) / 0.7) ** 2 + ((v / small.height - 0.3) / 0.6) ** 2));
          return scale(color(wall), 0.3 + 1.1 * spot);
        }).add(
          lights(
            small,
            3 + variant,
            60,
            lamps.map((hex): Color => color(hex)),
            0.05,
          ),
          0.6,
        ),
      soft: 0.003,
    },
    size,
  );
  lay(picture, await relief(bunch(size, balloons, 5 + variant), size, lamp, { depth: 1.4, grain: 0 }), width * 0.02);

  const shown = await closeUpAddress(photo, { tall: 1.12, closer: 0.92 });
  const border = wide * 0.045;
  const high = wide * 1.12;
  const print = `<g transform="translate(${x} ${y}) rotate(${[-2, 2, 1.5, -1.5][variant % 4]})">
    <rect x="${-wide / 2 - border}" y="${-high / 2 - border}" width="${wide + 2 * border}" height="${high + 2 * border}" rx="${border * 0.5}" fill="#fffaf2"/>
    <image x="${-wide / 2}" y="${-high / 2}" width="${wide}" height="${high}" preserveAspectRatio="none" href="${shown}"/></g>`;
  lay(picture, await Picture.fromSvg(print, size), width * 0.025);

  if (figures.length) {
    const drawn = figures.map((figure, at) => {
      const middle = numberX + (at - (figures.length - 1) / 2) * tall * 0.8;
      const place = `translate(${middle} ${foot - tall / 2}) rotate(${at % 2 ? 6 : -6}) scale(${tall / 100}) translate(-30 -50)`;
      return `<path transform="${place}" d="${figure}" fill="none" stroke="${foil}" stroke-width="21" stroke-linecap="round" stroke-linejoin="round"/>`;
    });
    lay(picture, await relief(drawn.join(''), size, lamp, { depth: 2.2, grain: 0 }), width * 0.015);
  }
  const made = await fromArt(finish(picture, { bloom: 0.25, vignette: 0.2 }));
  return strength < 0.4 ? mixPhotos(await resize(whole, width, height, 'cover'), made, strength / 0.4) : made;
};

import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds } from '../../art/kit/random.ts';
import type { Figure } from '../../art/people/figure.ts';
import type { Cloth } from '../../art/people/outfits.ts';
import { type Lighting, lightFigure } from '../../art/people/person.ts';
import type { Mask } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';

/** In the units of the drawn clothes: the middle of the neck, the chin, and a face that fits the shoulders. */
export const [middle, chin, faceTall] = [488, 800, 300];

export const hex = (colour: readonly number[]) =>
  `#${colour.map((value) => Math.round(value).toString(16).padStart(2, '0')).join('')}`;
export const darker = (colour: string, share: number) =>
  hex([1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16) * share));

/** What clothes have to fit to. */
export interface Cut {
  size: Size;
  /** Pixels of a unit in which clothes are drawn. */
  unit: number;
  /** From where they are lit: -1 is the left, 1 the right. */
  side: number;
}

const part = (picture: Picture, place: number): Mask =>
  new Float32Array(picture.width * picture.height).map((_, at) => picture.data[at * 4 + place] as number);

/** Takes the drawn lines away: what lies beside them goes on. */
function withoutLines({ width, height, data }: Picture, lines: Mask, unit: number): Picture {
  const picture = new Picture(width, height);
  const whole = lines.map((_, at) => data[at * 4 + 3] as number);
  const cloth = lines.map((value) => Math.max(0, 1 - 1.5 * value));
  const [near, ...beside] = [whole, ...[0, 1, 2].map((place) => lines.map((_, at) => data[at * 4 + place] as number))]
    .map((plane) => plane.map((value, at) => value * (cloth[at] as number)))
    .map((plane) => soften(plane, width, height, 3 * unit)) as [Mask, ...Mask[]];
  for (const [at, share] of cloth.entries()) {
    const all = whole[at] as number;
    for (const [place, plane] of beside.entries())
      picture.data[at * 4 + place] =
        share * (data[at * 4 + place] as number) +
        ((1 - share) * all * (plane[at] as number)) / ((near[at] as number) + 1e-4);
    picture.data[at * 4 + 3] = all;
  }
  return picture;
}

/** Draws clothes and gives them volume, light, folds, and seams where lines were. Skin is left out. */
export async function sewn(draw: (cloth: Cloth) => string, cloth: Cloth, { size, unit, side }: Cut): Promise<Picture> {
  const [red, green, blue] = ['#ff0000', '#00ff00', '#0000ff'];
  const [flat, parts] = await Promise.all([
    Picture.fromSvg(draw(cloth), size),
    Picture.fromSvg(draw({ main: blue, second: blue, accent: blue, line: green, skin: red }), size),
  ]);
  const [skin, whole] = [part(parts, 0), parts.coverage()];
  // Light counts unlike coverage: half a pixel of line has a fifth of its light.
  const lines = part(parts, 1).map((value) => value ** 0.45);
  const [seams, hollows] = [4, 18].map((radius) => soften(lines, size.width, size.height, radius * unit)) as [
    Mask,
    Mask,
  ];
  const none = new Float32Array(size.width * size.height);
  const figure: Figure = {
    person: {
      look: { hair: 1, hairColor: cloth.main, skin: cloth.skin, blush: 0 },
      outfit: 'tee',
      colors: [cloth.main],
    },
    place: { x: 0, y: 0, head: unit * 570 },
    flat: withoutLines(flat, lines, unit),
    skin,
    hair: none,
    cloth: whole.map((value, at) => Math.max(0, value - (skin[at] as number))),
    whole,
    chin: none,
  };
  const light: Lighting = {
    key: { color: [0.8, 0.78, 0.75], from: [0.45 * side, -0.5, 0.72] },
    sky: [0.42, 0.42, 0.44],
    ground: [0.26, 0.25, 0.25],
  };
  const fold = (u: number, v: number) => clouds(u / 120 + clouds(u / 400, v / 400, 3, 2) * 3, v / 330, 7, 3);
  const relief = (at: number) =>
    (1 - 0.25 * (seams[at] as number)) * (1 - Math.min(0.35, 0.8 * (hollows[at] as number)));
  const picture = lightFigure(figure, light).map((colour, x, y) => {
    const [u, v] = [x / unit, y / unit];
    const shade = (1 + 5 * (fold(u, v) - fold(u + 9 * side, v - 7))) * relief(y * size.width + x);
    return [colour[0] * shade, colour[1] * shade, colour[2] * shade];
  });
  // With the thin lines that are drawn on it.
  const { width, height } = size;
  const bare = grow(grow(skin, width, height, 5 * unit), width, height, -5 * unit);
  return picture.mask(bare.map((value, at) => 1 - Math.max(value, skin[at] as number)));
}

/** What tells a chest from a board: the muscles of the neck, which meet between the collarbones. */
function reliefSvg(half: number): string {
  const side = (way: 1 | -1) => {
    const x = (off: number) => middle + way * off;
    return `<path d="M${x(half * 0.92)} ${chin + 10}Q${x(half * 0.6)} ${chin + 85} ${x(20)} 938"/><path d="M${x(26)} 946Q${x(90)} 926 ${x(215)} 934"/>`;
  };
  const lines = side(1) + side(-1);
  return `<filter id="soft" x="-20%" y="-50%" width="140%" height="200%"><feGaussianBlur stdDeviation="9"/></filter>
    <g fill="none" stroke-linecap="round" filter="url(#soft)"><g stroke="#3a1208" stroke-opacity=".26" stroke-width="15">${lines}</g><g stroke="#fff" stroke-opacity=".1" stroke-width="11" transform="translate(0 -17)">${lines}</g></g>`;
}

/** Neck and chest, in the jaw's own colours. */
export function chestSvg([one, other]: readonly [string, string], half: number): string {
  const [left, right] = [middle - half * 0.94, middle + half * 0.94];
  const shape = `M${left + 12} ${chin - 120}C${left + 8} ${chin + 60} ${left - 10} ${chin + 75} 230 905L300 1260H680L746 905C${right + 10} ${chin + 75} ${right - 8} ${chin + 60} ${right - 12} ${chin - 120}Z`;
  return `<linearGradient id="skin" x1="${left}" y1="0" x2="${right}" y2="0" gradientUnits="userSpaceOnUse"><stop offset=".1" stop-color="${one}"/><stop offset=".9" stop-color="${other}"/></linearGradient>
    <path d="${shape}" fill="url(#skin)"/>${reliefSvg(half)}`;
}

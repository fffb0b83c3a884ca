import { smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { stretched } from '../../art/kit/scaled.ts';
import type { Mask } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import type { People } from './frame.ts';
import type { Light } from './light.ts';

/** So many pixels a side are one where only forms count. */
const step = 4;

interface Figure {
  foot: number;
  tall: number;
  /** Where it touches the ground. */
  touches: [x: number, y: number][];
}

/** How far down the ground lies below a column of somebody: of two feet, one is farther back. */
function groundOf({ touches, foot }: Figure, x: number): number {
  const [first, last] = [touches[0], touches.at(-1)];
  if (!first || !last || last[0] - first[0] < 2) return foot;
  const share = Math.min(1, Math.max(0, (x - first[0]) / (last[0] - first[0])));
  return first[1] + (last[1] - first[1]) * share;
}

/** Those who touch nobody else, and which of them each small square belongs to. */
function figuresIn(mask: Mask, width: number) {
  const [w, h] = [Math.ceil(width / step), Math.ceil(mask.length / width / step)];
  const solid = new Uint8Array(w * h);
  for (let at = 0; at < w * h; at++)
    solid[at] = Number((mask[Math.floor(at / w) * step * width + (at % w) * step] as number) > 0.5);
  const owner = new Int32Array(w * h).fill(-1);
  const figures = pieces(solid, w).map((piece, index): Figure => {
    let [top, foot] = [h, 0];
    for (const at of piece) {
      owner[at] = index;
      top = Math.min(top, Math.floor(at / w));
      foot = Math.max(foot, Math.floor(at / w));
    }
    return { foot: (foot + 1) * step, tall: (foot + 1 - top) * step, touches: [] };
  });
  return { figures, owner, w, h };
}

/** How far a shadow falls aside and back, in heights of whoever throws it, and how dark it is. */
const [aside, back, deepest] = [0.5, 0.13, 0.42];

/**
 * What joins people or things to the ground: a dark line where feet touch it, a soft shadow around them, a long one away from the
 * light, and how much light is left to each pixel of their soles.
 */
export function standingOn({ mask, photo: { width, height } }: People, { from }: Light) {
  const lowest = new Float32Array(width);
  for (let at = 0; at < mask.length; at++) if ((mask[at] as number) >= 0.5) lowest[at % width] = Math.floor(at / width);
  const { figures, owner, w, h } = figuresIn(mask, width);
  const below = Array.from(lowest, (ground, x) => {
    const at = Math.floor(ground / step) * w + Math.floor(x / step);
    return figures[Math.max(owner[at] as number, owner[at - w] ?? -1)];
  });
  const tallest = Math.max(1, ...figures.map(({ tall }) => tall));
  const [touched, around] = [new Float32Array(width * height), new Float32Array(width * height)];
  const soles = new Float32Array(width * height).fill(1);
  for (let x = 0; x < width; x++) {
    const [ground, figure] = [lowest[x] as number, below[x]];
    // Small pieces are a hand or a bag.
    if (!figure || figure.tall < tallest * 0.3) continue;
    const { foot, tall } = figure;
    const near = Math.ceil(tall * 0.08);
    // Whoever stands farther back, and a hind paw, ends a little higher up; much higher ends a sleeve, and beside a foot its leg.
    let beside = 0;
    for (let u = Math.max(0, x - near); u < Math.min(width, x + near); u++)
      if (below[u] === figure) beside = Math.max(beside, lowest[u] as number);
    if (ground < foot - tall * 0.22 || ground < beside - tall * 0.05) continue;
    figure.touches.push([x, ground]);
    const deep = tall * 0.012;
    for (let y = Math.max(0, Math.floor(ground - deep * 2)); y < Math.min(height, ground + deep * 2); y++) {
      if (y < ground + deep * 0.5) touched[y * width + x] = 1;
      around[y * width + x] = 1;
    }
    const thick = tall * 0.03;
    for (let y = Math.max(0, Math.ceil(ground - thick)); y < Math.min(height, ground + 2); y++)
      soles[y * width + x] = 1 - 0.5 * smooth(ground - thick, ground, y) ** 2;
  }
  const thrown = new Float32Array(w * h);
  const way = -Math.sign(from[0]);
  for (let at = 0; at < owner.length; at++) {
    const figure = figures[owner[at] as number];
    if (!figure || figure.tall < tallest * 0.3) continue;
    // Of two feet one is farther back.
    const foot = groundOf(figure, (at % w) * step) / step - 0.5;
    const up = foot - Math.floor(at / w);
    const [x, y] = [Math.round((at % w) + way * aside * up), Math.round(foot - back * up)];
    if (x < 0 || x >= w || y < 0 || y >= h) continue;
    thrown[y * w + x] = Math.max(thrown[y * w + x] as number, 1 - (0.8 * up * step) / figure.tall);
  }
  const deep = tallest * 0.012;
  const [close, wide] = [soften(touched, width, height, deep * 0.5), soften(around, width, height, deep * 4.5)];
  const long = stretched(soften(thrown, w, h, Math.max(1, (deep * 1.2) / step)), width, height, step);
  const shadow = new Picture(width, height);
  for (let at = 0; at < close.length; at++) {
    const light =
      (1 - 0.75 * (close[at] as number)) *
      (1 - 0.6 * smooth(0, 0.6, wide[at] as number)) *
      (1 - deepest * smooth(0, 0.8, long[at] as number));
    // Film brightens what is bright: sand in the sun needs far less light to look shaded.
    shadow.data[at * 4 + 3] = 1 - light ** 2.5;
  }
  return { shadow, soles };
}

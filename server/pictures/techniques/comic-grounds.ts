/*
 * Writes the loud grounds and lettering of a comic page as SVG text. Some functions give a
 * finished element with its fill, others only the data of a path, which the caller must put into a
 * path of its own. Uneven shapes draw from a seeded source, so the order of its calls is part of
 * the picture: one more call, or two swapped, changes a shape for the same seed.
 */
import { seeded } from '../../art/kit/random.ts';
import type { Sheet } from './ground.ts';

const point = (x: number, y: number, far: number, turn: number) =>
  `${(x + far * Math.cos(turn)).toFixed(1)} ${(y + far * Math.sin(turn)).toFixed(1)}`;

/** Rays from a place to beyond the sheet. */
export function rays(x: number, y: number, count: number, fill: string, turn = 0): string {
  // A ray fills the first half of its step and leaves the other half open: 12 rays have steps of
  // 30 degrees, 15 of them filled.
  const step = (2 * Math.PI) / count;
  const one = (at: number) =>
    `M${x} ${y}L${point(x, y, 2200, turn + at * step)}L${point(x, y, 2200, turn + (at + 0.5) * step)}Z`;
  return `<path fill="${fill}" d="${Array.from({ length: count }, (_, at) => one(at)).join('')}"/>`;
}

/** A star with many uneven points, as around a bang. */
export function burst(x: number, y: number, r: number, points: number, seed: number): string {
  const random = seeded(seed);
  // Even corners lie at 0.94 to 1.14 of the radius, odd ones at 0.72 to 0.78. With 12 points, 24
  // corners stand 15 degrees apart and stray by less than 6, so they never change places and the
  // outline doesn't cross itself.
  const corners = Array.from({ length: points * 2 }, (_, at) =>
    point(
      x,
      y,
      at % 2 ? r * (0.72 + 0.06 * random()) : r * (0.94 + 0.2 * random()),
      ((at + 0.4 * random()) / points) * Math.PI,
    ),
  );
  return `M${corners.join('L')}Z`;
}

/** Lines that rush towards a place. */
export function rush(x: number, y: number, from: number, count: number, seed: number): string {
  const random = seeded(seed);
  const lines = Array.from({ length: count }, () => {
    // A wedge has its tip at 1 to 1.5 times `from`, which leaves the middle free, and widens
    // outwards to both sides of its turn.
    const [turn, near, wide] = [random() * 2 * Math.PI, from * (1 + 0.5 * random()), 0.003 + 0.012 * random()];
    return `M${point(x, y, near, turn)}L${point(x, y, 2200, turn + wide)}L${point(x, y, 2200, turn - wide)}Z`;
  });
  return lines.join('');
}

/** Dots that grow from one end of the sheet to the other. */
export function dots({ w, h }: Sheet, gap: number, fill: string, size: (x: number, y: number) => number): string {
  let path = '';
  // 0.87 is about half the root of 3: with odd rows moved by half a gap, dots are as far from
  // those above as from those beside them.
  for (let row = 0; row * gap * 0.87 < h + gap; row++) {
    for (let column = 0; column * gap < w + gap; column++) {
      const [x, y] = [(column + (row % 2) / 2) * gap, row * gap * 0.87];
      // The size is told in gaps, for a place in shares of the sheet: from 0.5 on, dots in a row
      // touch. Places run a little past 1, as the grid goes beyond the edges.
      const r = size(x / w, y / h) * gap;
      if (r > 0.6)
        path += `M${(x - r).toFixed(1)} ${y.toFixed(1)}a${r.toFixed(1)} ${r.toFixed(1)} 0 1 0 ${(2 * r).toFixed(1)} 0a${r.toFixed(1)} ${r.toFixed(1)} 0 1 0 ${(-2 * r).toFixed(1)} 0`;
    }
  }
  return `<path fill="${fill}" d="${path}"/>`;
}

/** Letters as strokes in a box of 60 by 100. */
const letters: Record<string, string> = {
  A: 'M0 100L30 0L60 100M12 66H48',
  B: 'M4 0V100H40Q60 96 58 74Q56 52 36 50H4M36 50Q54 46 52 24Q50 2 34 0H4',
  M: 'M0 100V0L30 56L60 0V100',
  O: 'M30 0Q2 0 2 50T30 100T58 50T30 0Z',
  P: 'M4 100V0H36Q58 4 58 30T36 58H4',
  W: 'M-4 0L12 100L30 40L48 100L64 0',
  Z: 'M2 0H58L2 100H60',
  '!': 'M30 0V62M30 92V100',
};

/** A word that bangs, each letter a little out of line. */
export function word(text: string, x: number, y: number, tall: number, fill: string, line: string): string {
  const by = tall / 100;
  const path = [...text]
    .map((letter, at) => {
      // Tilts from -8 to 8 degrees come from the index alone, so a word looks the same each time:
      // the first letter gets -8, the second 37 % 17 - 8 = -5.
      const turn = ((at * 37) % 17) - 8;
      return `<path d="${letters[letter]}" transform="translate(${at * 88} ${((at * 53) % 22) - 11}) rotate(${turn} 30 50)"/>`;
    })
    .join('');
  const layer = (colour: string, wide: number, dx: number) =>
    `<g stroke="${colour}" stroke-width="${wide}" transform="translate(${dx} ${dx})">${path}</g>`;
  // Later layers cover earlier ones: a moved shadow, then the outline, then the fill. Strokes of
  // 40 under 22 leave 9 of outline on either side, before scaling.
  return `<g transform="translate(${x} ${y}) rotate(-9) scale(${by})" fill="none" stroke-linejoin="miter" stroke-linecap="square">${layer(line, 46, 9)}${layer(line, 40, 0)}${layer(fill, 22, 0)}</g>`;
}

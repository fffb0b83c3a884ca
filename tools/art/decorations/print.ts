import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { seeded } from '../../../server/art/kit/random.ts';
import type { Draw } from '../covers/compose.ts';

/** A flat drawing whose units are those of the view; all of it may be asked for only when it is drawn. */
export const printed =
  (viewBox: Size, draw: () => string | Promise<string>): Draw =>
  async (size) =>
    Picture.fromSvg(await draw(), size, `0 0 ${viewBox.width} ${viewBox.height}`);

export interface Spot {
  x: number;
  y: number;
  width: number;
  turn?: number;
}

/** Another picture within a drawing, around a place, with its shadow on what lies below. */
export async function glued(draw: Draw, spots: readonly Spot[]): Promise<string> {
  const [first] = spots;
  if (!first) return '';
  const side = Math.round(Math.max(...spots.map(({ width }) => width)));
  const picture = await draw({ width: side, height: side });
  const data = (await picture.toSharp().png().toBuffer()).toString('base64');
  return spots
    .map(({ x, y, width, turn = 0 }) => {
      const place = `transform="translate(${x} ${y}) rotate(${turn})"`;
      const box = `x="${-width / 2}" y="${-width / 2}" width="${width}" height="${width}"`;
      return `<g filter="url(#lifted)"><g ${place}><image ${box} href="data:image/png;base64,${data}"/></g></g>`;
    })
    .join('');
}

/** Shadows below what is glued on, and grain for paper. */
export const papers = `<defs>
  <filter id="lifted" x="-20%" y="-20%" width="140%" height="140%"><feDropShadow dx="5" dy="12" stdDeviation="11" flood-color="#1c1030" flood-opacity=".38"/></filter>
  <filter id="edge" x="-5%" y="-5%" width="110%" height="110%"><feDropShadow dx="0" dy="3" stdDeviation="9" flood-color="#000" flood-opacity=".42"/></filter>
  <filter id="glow" x="-100%" y="-100%" width="300%" height="300%"><feGaussianBlur stdDeviation="26"/></filter>
  <filter id="soft" x="-100%" y="-100%" width="300%" height="300%"><feGaussianBlur stdDeviation="6"/></filter>
</defs>`;

/** All of a card but its windows; a window is a rectangle with round corners. */
export function card(
  { width, height }: Size,
  fill: string,
  windows: readonly (readonly [left: number, top: number, width: number, height: number, round: number])[],
): string {
  const holes = windows.map(
    ([x, y, w, h, r]) =>
      `M${x + r} ${y}H${x + w - r}A${r} ${r} 0 0 1 ${x + w} ${y + r}V${y + h - r}A${r} ${r} 0 0 1 ${x + w - r} ${y + h}H${x + r}A${r} ${r} 0 0 1 ${x} ${y + h - r}V${y + r}A${r} ${r} 0 0 1 ${x + r} ${y}Z`,
  );
  // Larger than the picture, so that only the windows' edges throw a shadow.
  const outside = `M-99 -99H${width + 99}V${height + 99}H-99Z`;
  return `<path fill-rule="evenodd" d="${outside}${holes.join('')}" fill="${fill}" filter="url(#edge)"/>`;
}

/** The same handful of things, thrown the same way each time. */
export function scattered<T>(seed: number, count: number, one: (random: () => number, at: number) => T): T[] {
  const random = seeded(seed);
  return Array.from({ length: count }, (_, at) => one(random, at));
}

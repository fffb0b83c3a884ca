import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { crop, type Mask, type Photo } from '../base/photo.ts';
import { grow, partOf, pieces, soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';

type Place = readonly [x: number, y: number];

/** How far lines differ in light from the cloth on both sides, at the least. */
const faintest = 0.07;

/** How much of each pixel is a chain: a thin bright line, which comes out at both sides of a neck and hangs down between them. */
function chainOn({ data, width: w, height: h }: Photo, worn: Mask, [middle, chin]: Place, tall: number) {
  const wide = Math.max(2, Math.round(tall / 60));
  const light = new Float32Array(w * h).map((_, at) => seen(data, at * 3)[0]);
  const line = new Float32Array(w * h);
  let [lines, all] = [0, 1];
  for (let y = wide; y < h - wide; y++)
    for (let x = wide; x < w - wide; x++) {
      const at = y * w + x;
      if ((worn[at] as number) < 0.5) continue;
      all++;
      const beside = [wide, wide * w, wide * (w + 1), wide * (w - 1)].map((step) =>
        Math.max(light[at - step] as number, light[at + step] as number),
      );
      const over = (light[at] as number) - Math.min(...beside);
      if (over < faintest) continue;
      line[at] = over;
      lines++;
    }
  // Checks, lace and knitting are full of them.
  if (lines > all * 0.12) return undefined;
  const near = soften(worn, w, h, wide * 1.5);
  const joined = grow(
    line.map((value) => Math.sign(value)),
    w,
    h,
    wide,
  );
  const isLine = new Uint8Array(joined.map((value) => Number(value > 0.5)));
  const chain = pieces(isLine, w).find((piece) => {
    const ends = piece.filter((at) => (near[at] as number) < 0.9 && at / w < chin + tall);
    const isBoth = [-1, 1].every((way) => ends.some((at) => ((at % w) - middle) * way > tall * 0.12));
    const [low, end] = [piece, ends].map((some) => some.reduce((most, at) => Math.max(most, at), 0)) as [
      number,
      number,
    ];
    return isBoth && low - end > tall * 0.2 * w && piece.length < tall * tall * 0.4;
  });
  if (!chain) return undefined;
  const shine = chain.map((at) => line[at] as number).filter((over) => over > 0);
  const most = shine.sort((a, b) => a - b)[Math.floor(shine.length * 0.8)] as number;
  const found = new Float32Array(w * h);
  const bright = new Uint8Array(w * h);
  for (const at of chain) bright[at] = Number((line[at] as number) > most * 0.3);
  // Light threads of the cloth are short.
  for (const part of pieces(bright, w)) {
    const across = part.map((at) => at % w);
    const high = ((part.at(-1) as number) - (part[0] as number)) / w;
    if (Math.max(high, Math.max(...across) - Math.min(...across)) < tall * 0.06) continue;
    for (const at of part) found[at] = smooth(0.2, 0.75, (line[at] as number) / most);
  }
  // It has no gaps, and its edges are soft.
  return soften(found, w, h, 1.2).map((share) => smooth(0.1, 0.6, share));
}

/** Puts the chains that people wear back on their new clothes. Of the old ones' colours hardly anything shines in the metal. */
export async function putNecklacesOn(result: Photo, photo: Photo, worn: Mask, faces: readonly Face[]): Promise<void> {
  for (const face of faces) {
    const [middle, chin, tall] = [(face.left + face.right) / 2, face.bottom, face.bottom - face.top];
    const [left, top] = [Math.max(0, Math.floor(middle - tall * 0.55)), Math.max(0, Math.floor(chin - tall * 0.2))];
    const width = Math.min(photo.width, Math.ceil(middle + tall * 0.55)) - left;
    const height = Math.min(photo.height, Math.ceil(chin + tall * 1.6)) - top;
    if (width < tall / 2 || height < tall / 2) continue;
    const area = { left, top, width, height };
    const near = await crop(photo, area);
    const chain = chainOn(near, partOf(worn, photo.width, area), [middle - left, chin - top], tall);
    chain?.forEach((share, at) => {
      if (!share) return;
      const [light, red, yellow] = seen(near.data, at * 3);
      const metal = shown([light, red * 0.15, yellow * 0.15 + 0.01]);
      const to = ((top + Math.floor(at / width)) * photo.width + left + (at % width)) * 3;
      for (let part = 0; part < 3; part++) {
        const own = result.data[to + part] as number;
        result.data[to + part] = own + ((metal[part] as number) - own) * share;
      }
    });
  }
}

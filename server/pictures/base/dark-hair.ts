import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { withHeads } from './heads.ts';
import type { Mask, Photo } from './photo.ts';
import { lightness, pieces, soften } from './planes.ts';

/** How much of the rim of hair lies on the head that it belongs to, at least. */
const onHead = 0.22;

/** Gives people back the dark hair that the foreground has lost before a dark wall or leaves. */
export async function withDarkHair(
  photo: Photo,
  outline: Mask,
  foreground: Mask,
  faces: readonly Face[],
): Promise<Mask> {
  const { data, width, height } = photo;
  const heads = await withHeads(photo, outline, foreground, faces);
  const hair = heads.map((cover, at) => cover * smooth(110, 70, lightness(data, at * 3)));
  const isIn = (at: number) => (outline[at] ?? 0) > 0.5;
  const chin = Math.max(...faces.map(({ top, bottom }) => bottom + (bottom - top) * 0.15)) * width;
  const gained = Uint8Array.from(hair, (cover, at) => Number(cover > 0.1 && !isIn(at)));
  for (const piece of pieces(gained, width)) {
    let [rim, own] = [0, 0];
    for (const at of piece) {
      const beside = [at - 1, at + 1, at - width, at + width];
      if (at < chin && beside.some(isIn)) own++;
      if (beside.some((next) => !gained[next])) rim++;
    }
    // What only touches them is a neighbour's.
    if (own < rim * onHead) for (const at of piece) hair[at] = 0;
  }
  const whole = outline.map((cover, at) => Math.max(cover, hair[at] as number));
  // Single leaves stand off.
  const tall = Math.min(...faces.map(({ top, bottom }) => bottom - top));
  const round = soften(whole, width, height, tall / 20);
  return whole.map((cover, at) => Math.max(outline[at] as number, cover * smooth(0.3, 0.55, round[at] as number)));
}

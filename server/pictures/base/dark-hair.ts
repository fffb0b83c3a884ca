import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { type Head, withHeads } from './heads.ts';
import type { Mask, Photo } from './photo.ts';
import { lightness, pieces, ramp, soften, times } from './planes.ts';

/** How much of the rim of hair lies on the head that it belongs to, at least. */
const onHead = 0.22;

/** Gives people back the dark hair that the foreground has lost before a dark wall or leaves. */
export async function withDarkHair(
  photo: Photo,
  outline: Mask,
  foreground: Mask,
  faces: readonly Face[],
  looks: readonly (Head | undefined)[],
): Promise<Mask> {
  const { data, width, height } = photo;
  const heads = await withHeads(photo, outline, foreground, faces, looks);
  const hair = new Float32Array(heads.length);
  const gained = new Uint8Array(heads.length);
  const isIn = (at: number) => (outline[at] ?? 0) > 0.5;
  for (let at = 0; at < hair.length; at++) {
    hair[at] = (heads[at] as number) * smooth(110, 70, lightness(data, at * 3));
    gained[at] = Number((hair[at] as number) > 0.1 && !isIn(at));
  }
  const chin = Math.max(...faces.map(({ top, bottom }) => bottom + (bottom - top) * 0.15)) * width;
  for (const piece of pieces(gained, width)) {
    let [rim, own] = [0, 0];
    for (const at of piece) {
      if (at < chin && (isIn(at - 1) || isIn(at + 1) || isIn(at - width) || isIn(at + width))) own++;
      if (!(gained[at - 1] && gained[at + 1] && gained[at - width] && gained[at + width])) rim++;
    }
    // What only touches them is a neighbour's.
    if (own < rim * onHead) for (const at of piece) hair[at] = 0;
  }
  const whole = outline.slice();
  for (let at = 0; at < whole.length; at++) whole[at] = Math.max(whole[at] as number, hair[at] as number);
  // Single leaves stand off.
  const tall = Math.min(...faces.map(({ top, bottom }) => bottom - top));
  const round = soften(whole, width, height, tall / 20);
  const firm = times(whole, ramp(round, 0.3, 0.55));
  for (let at = 0; at < firm.length; at++) firm[at] = Math.max(outline[at] as number, firm[at] as number);
  return firm;
}

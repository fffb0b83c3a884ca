import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Mask } from '../base/photo.ts';
import { edgesOf, middleOf, soften } from '../base/planes.ts';
import { type Seen, seen } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { partsOf } from '../tools/bodies/parts.ts';

/** A hat that goes on so far beyond an outline is cut into pieces; in sizes of the face. */
const mostBeyond = 0.025;
/** So much of one that an outline leaves out altogether is no mistake of the net. */
const surelyBeyond = 0.08;
/** Colours that differ less may be those of one hat in light and shade. */
const leastApart = 0.15;

/** All that a net sees of a hat whose brim the selfie cuts off, if there is one that somebody's outline doesn't hold. */
export async function tornHatOf({ photo, mask, faces }: People): Promise<Mask | undefined> {
  const [face] = faces as [Face];
  const { hats } = await partsOf(photo, new Float32Array(mask.length).fill(1), faces);
  let [worn, beyond] = [0, 0];
  for (let at = 0; at < mask.length; at++) {
    worn += (hats[at] as number) * (mask[at] as number);
    beyond += (hats[at] as number) * (1 - (mask[at] as number));
  }
  const area = (face.right - face.left) * (face.bottom - face.top);
  const isTorn = Math.min(worn, beyond) > mostBeyond * area || beyond > surelyBeyond * area;
  return isTorn ? hats : undefined;
}

/** Gives somebody all of their hat, also what only has its colour: the brim behind their hair. */
export function withHat({ photo, mask, faces }: People, hat: Mask, foreground: Mask): People | undefined {
  const { width, height, data } = photo;
  const near = soften(hat, width, height, height / 7);
  const inside: [number[], number[], number[]] = [[], [], []];
  for (let at = 0; at < mask.length; at += 13) {
    if ((hat[at] as number) < 0.9) continue;
    for (const [part, value] of seen(data, at * 3).entries()) inside[part]?.push(value);
  }
  const own = inside.map(middleOf) as Seen;
  const offAt = (at: number) => Math.hypot(...seen(data, at * 3).map((value, part) => value - (own[part] as number)));
  const others: number[] = [];
  let [far, alikeFar] = [1, 0];
  for (let at = 0; at < mask.length; at += 13) {
    if (Math.max(hat[at] as number, mask[at] as number, foreground[at] as number) > 0.05) continue;
    const off = offAt(at);
    if (off > leastApart) others.push(off);
    if ((near[at] as number) > 0.01) continue;
    far++;
    alikeFar += Number(off < leastApart);
  }
  // Before a wall in its own colour, nobody knows where a hat ends.
  if (others.length < 40 || alikeFar / far > 0.25) return undefined;
  const apart = middleOf(others);
  const all = mask.map((cover, at) => {
    const close = near[at] as number;
    if (close < 0.01) return cover;
    const alike = smooth(0.45, 0.3, offAt(at) / apart) * smooth(0.01, 0.04, close);
    return Math.max(cover, hat[at] as number, (foreground[at] as number) * smooth(0.05, 0.2, close), alike);
  });
  const edged = edgesOf(photo, height / 60)(soften(all, width, height, height / 200));
  // Elsewhere an outline is finer.
  const whole = mask.map((cover, at) => {
    const share = smooth(0.01, 0.05, near[at] as number);
    return cover + (Math.max(cover * 0.9, smooth(0.35, 0.7, edged[at] as number)) - cover) * share;
  });
  return { photo, mask: whole, faces };
}

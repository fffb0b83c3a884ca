import type { Face } from '../base/faces.ts';
import type { Mask } from '../base/photo.ts';
import { mean, pieces } from '../base/planes.ts';
import { besideOf, neighbours, partedIn } from '../base/seams.ts';
import { personIn } from '../base/seen-people.ts';
import type { People } from './frame.ts';

/** What it costs to tear off a pixel that surely belongs to somebody. */
const surely = 1e6;

/**
 * All of a half head of which a piece is known: the rest of it, which touches the face before it, passes for that one's hair. It ends where
 * the colours change.
 */
export function wholeOf(piece: readonly number[], sure: Uint8Array, { photo, mask }: People, face: Face): number[] {
  const { data, width: w, height: h } = photo;
  const tall = face.bottom - face.top;
  const known = new Float32Array(mask.length);
  for (const at of piece) known[at] = 1;
  const near = mean(known, w, h, Math.round(tall * 0.22));
  // At the rim of a hat the net is only rough.
  const core = mean(Float32Array.from(sure), w, h, Math.max(1, Math.round(tall / 25)));
  const inside: number[] = [];
  for (let at = 0; at < mask.length; at++)
    if ((near[at] as number) > 1e-4 && (mask[at] as number) > 0.05) inside.push(at);
  const beside = neighbours(inside, w, mask.length);
  const [bonds, cost] = [new Int32Array(inside.length * 4), new Int32Array(inside.length)];
  const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  for (const [turn, at] of inside.entries()) {
    const aside = (((at % w) - x) * 2) / (face.right - face.left);
    const down = ((Math.floor(at / w) - y) * 2) / tall;
    if (known[at]) cost[turn] = (core[at] as number) > 0.75 ? -surely : 0;
    else if (aside ** 2 + down ** 2 < 1) cost[turn] = surely;
    for (const [way, next] of besideOf(at, w, mask.length).entries()) {
      if ((beside[turn * 4 + way] as number) < 0) {
        // What goes on farther away is the body or the hat of who stands before.
        if (!known[at] && (mask[next] ?? 0) > 0.05) cost[turn] = surely;
        continue;
      }
      let off = 0;
      for (let part = 0; part < 3; part++)
        off += ((data[at * 3 + part] as number) - (data[next * 3 + part] as number)) ** 2;
      bonds[turn * 4 + way] = Math.round(2 + 100 * Math.exp(-off / 600));
    }
  }
  const isTheirs = partedIn(beside, bonds, cost);
  return inside.filter((_, turn) => isTheirs[turn]);
}

/**
 * Marks half heads that look out from behind somebody's neck: from close by, the net for people doesn't see them as somebody, nor quite
 * the hair that leads over to them.
 */
export async function markHalfHeads({ photo, mask, faces }: People, strange: Mask): Promise<void> {
  const { width, height } = photo;
  const views = faces.slice(0, 5).map(({ left, right, top, bottom }) => {
    const tall = bottom - top;
    return { x: (left + right) / 2, y: top + tall * 0.8, width: tall * 3.2, height: tall * 3.2 };
  });
  const seen = await Promise.all(views.map((view) => personIn(photo, view)));
  for (const [index, { x, width: side }] of views.entries()) {
    const face = faces[index] as Face;
    const tall = face.bottom - face.top;
    const person = seen[index] as Mask;
    // A head may reach a little out of the view.
    const [near, reach] = [side * 0.45, side * 0.45 + tall * 0.4];
    const [from, to] = [Math.max(0, Math.ceil(x - reach)), Math.min(width, Math.floor(x + reach))];
    const [first, last] = [Math.max(0, Math.ceil(face.top)), Math.min(height, Math.floor(face.bottom + tall * 0.45))];
    const [doubted, sure] = [new Uint8Array(mask.length), new Uint8Array(mask.length)];
    for (let v = first; v < last; v++)
      for (let u = from; u < to; u++) {
        const at = v * width + u;
        const aside = Math.abs(u - x);
        if ((mask[at] as number) < 0.3 || aside < tall * 0.45) continue;
        // A friend is known beside the own face.
        if (seen.some((one, other) => other !== index && (one[at] as number) > 0.8)) continue;
        doubted[at] = Number(aside > near || (person[at] as number) < 0.8);
        sure[at] = Number(aside <= near && (person[at] as number) < 0.35);
      }
    /** What goes on farther out is the body of a friend behind, whom the net doesn't know without a head. */
    const isBody = (at: number) => {
      const [u, v] = [at % width, Math.floor(at / width)];
      return (
        (v === last - 1 && last < height) ||
        (u === from && from > 0) ||
        (u === to - 1 && to < width) ||
        faces.some(
          ({ left, right, top, bottom }) =>
            bottom < face.bottom - tall * 0.3 && v > bottom && Math.abs(u - (left + right) / 2) < (bottom - top) * 1.2,
        )
      );
    };
    for (const piece of pieces(doubted, width)) {
      const nobody = piece.filter((at) => sure[at]).length;
      // A head looks out from above a shoulder. What ends farther up is a lens of glasses, or a lock in the wind.
      const isAbove = piece.every((at) => at < (face.bottom - tall * 0.15) * width);
      if (nobody > tall ** 2 * 0.02 && nobody > piece.length * 0.4 && !isAbove && !piece.some(isBody))
        for (const at of wholeOf(piece, sure, { photo, mask, faces }, face)) strange[at] = 1;
    }
  }
}

import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face } from './faces.ts';
import type { Mask } from './photo.ts';
import { pieces, soften } from './planes.ts';

/**
 * Who is cut off by a side of the photo and not whom it is of: half a neighbour, or an arm of one. The foreground is less sure of them, and
 * they are below nobody's face. Of somebody's own hair and trousers it may be half sure as well.
 */
export function cutOffIn(
  people: Mask,
  foreground: Mask,
  { width: w, height: h }: Size,
  faces: readonly Face[],
): Mask | undefined {
  const least = Math.min(...faces.map(({ top, bottom }) => bottom - top));
  // Whose face fills the photo, leaves no room for anybody.
  if (least > Math.min(w, h) / 2) return;
  const [doubted, within] = [new Uint8Array(people.length), new Uint8Array(people.length)];
  const [next, body] = [new Float32Array(people.length), new Uint8Array(people.length)];
  for (let at = 0; at < people.length; at++) {
    if ((people[at] as number) < 0.3) continue;
    let aside = Number.POSITIVE_INFINITY;
    for (const { left, right, top, bottom } of faces) {
      const [y, away] = [Math.floor(at / w), Math.abs((at % w) - (left + right) / 2) / (bottom - top)];
      if (y > top * 1.5 - bottom * 0.5) aside = Math.min(aside, away);
      if (y > bottom && away < 0.6) body[at] = 1;
    }
    next[at] = smooth(0.45, 0.6, aside);
    doubted[at] = Number((foreground[at] as number) < 0.3 + 0.45 * smooth(0.75, 1.05, aside));
    within[at] = Number(aside < 0.4);
  }
  const found = new Float32Array(people.length);
  let isAny = false;
  for (const piece of pieces(doubted, w)) {
    const atSide = piece.filter((at) => at % w === 0 || at % w === w - 1).length;
    if (atSide < Math.min(least * 0.3, h / 10)) continue;
    if (piece.filter((at) => within[at]).length > piece.length * 0.3) continue;
    isAny = true;
    for (const at of piece) found[at] = 1 - (body[at] as number);
  }
  if (!isAny) return;
  // What goes on beside them in half a doubt, and a lock or a strap of theirs.
  const rest = people.map((value, at) => value * (1 - (found[at] as number)));
  const [beside, firm] = [soften(found, w, h, least / 3), soften(rest, w, h, least / 4)];
  return found.map((value, at) => {
    if (body[at]) return 0;
    const isThin = smooth(0.65, 0.5, firm[at] as number) * smooth(0.98, 0.92, foreground[at] as number);
    const seen = foreground[at] as number;
    // Of one's own hair it may see less than half.
    const isTheirs = smooth(0.4, 0.55, seen) * smooth(0.85, 0.75, seen) * (next[at] as number);
    return Math.max(value, smooth(0.02, 0.1, beside[at] as number) * Math.max(isTheirs, isThin));
  });
}

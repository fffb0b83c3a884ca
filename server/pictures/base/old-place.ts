import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import type { Mask, Photo } from './photo.ts';
import { pieces, soften } from './planes.ts';
import { isSeen } from './seen-people.ts';

/** From this share of an outline on, a piece isn't taken away: it also hides arms and hands. */
const most = 0.12;

/** How much of a piece's rim is a real edge in the photo. Without a rim it lies within what is `solid`. */
function rimOf(piece: readonly number[], solid: Uint8Array, { data, width }: Photo): number | undefined {
  let [all, real] = [0, 0];
  for (const at of piece)
    for (const step of [-1, 1, -width, width]) {
      if (solid[at + step] ?? 1) continue;
      const [inner, outer] = [(at - 3 * step) * 3, (at + 4 * step) * 3];
      if (Math.min(inner, outer) < 0 || Math.max(inner, outer) + 2 >= data.length) continue;
      const change =
        Math.abs((data[inner] as number) - (data[outer] as number)) +
        Math.abs((data[inner + 1] as number) - (data[outer + 1] as number)) +
        Math.abs((data[inner + 2] as number) - (data[outer + 2] as number));
      all++;
      if (change > 60) real++;
    }
  return all ? real / all : undefined;
}

/** Whether a piece that nobody's body seems to be is the old place, and nothing that somebody holds or wears. */
function isPlace(
  piece: readonly number[],
  person: Mask,
  foreground: Mask,
  { width }: Photo,
  faces: readonly Face[],
  rim: number | undefined,
): boolean {
  let [seen, near, x, y, below, lowest] = [0, 0, 0, 0, 0, 0];
  for (const at of piece) {
    const u = at % width;
    const v = Math.floor(at / width);
    seen += (person[at] as number) / piece.length;
    near += (foreground[at] as number) / piece.length;
    x += u / piece.length;
    y += v / piece.length;
    lowest = Math.max(lowest, v);
    for (const { left, right, top, bottom } of faces)
      if (v > bottom && Math.abs(u - (left + right) / 2) < (bottom - top) * 0.7) {
        below += 1 / piece.length;
        break;
      }
  }
  // Ears and glasses are doubted as well.
  const isFace = faces.some(
    ({ left, right, top, bottom }) => Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) < (bottom - top) * 0.6,
  );
  if (isFace) return false;
  // Nobody holds something beside the head without a hand below it: that hangs on the wall. The brims of hats are narrow.
  const isAtHead = faces.some(({ left, right, top, bottom }) => {
    const tall = bottom - top;
    const aside = Math.abs(x - (left + right) / 2) / tall;
    return aside > 0.5 && aside < 1.6 && y > top - tall && lowest < bottom && piece.length > 0.15 * tall ** 2;
  });
  if (isAtHead && seen < 0.35) return true;
  // Within an outline there is no rim to go by: below a face something is held, beside it an arm is bent.
  if (rim === undefined) return below < 0.5 && seen < 0.21;
  // Each of the three may be wrong alone. Below a face the foreground has to doubt it too.
  return rim < 0.8 && seen < 0.26 && 2 * seen + rim / 2 + 0.3 * near < 0.96 && (below < 0.5 || near < 0.8);
}

/**
 * An outline without pieces of the old place that came along: a sofa beside an arm, or a lump of the wall on a crown. `person` is
 * what the model of people's parts sees. It doesn't know what people hold either, but that ends where the photo has an edge, while a
 * place goes on beyond the outline.
 */
export function withoutOldPlace(
  photo: Photo,
  mask: Mask,
  person: Mask,
  foreground: Mask,
  faces: readonly Face[],
): Mask {
  const { width, height } = photo;
  // A drawn face is none to it.
  if (!faces.some((face) => isSeen(person, photo, face))) return mask;
  const [solid, doubted, tufts, shreds] = [0, 0, 0, 0].map(() => new Uint8Array(mask.length)) as [
    Uint8Array,
    Uint8Array,
    Uint8Array,
    Uint8Array,
  ];
  let all = 1;
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    const seen = person[at] as number;
    all++;
    solid[at] = 1;
    if (seen < 0.4) doubted[at] = 1;
    if (seen < 0.62) tufts[at] = 1;
    if (seen < 0.65 && (foreground[at] as number) < 0.8) shreds[at] = 1;
  }
  const strange = new Float32Array(mask.length);
  let isAny = false;
  for (const piece of pieces(doubted, width)) {
    if (piece.length < all * 0.0015 || piece.length > all * most) continue;
    if (!isPlace(piece, person, foreground, photo, faces, rimOf(piece, solid, photo))) continue;
    isAny = true;
    for (const at of piece) strange[at] = 1;
  }
  if (!isAny) return mask;
  // What lies next to it is doubted less, and would stay in tufts and shreds.
  for (const [rest, least] of [
    [tufts, 0.7],
    [shreds, 0.15],
  ] as const)
    for (const piece of pieces(rest, width))
      if (piece.length < all * most && piece.filter((at) => strange[at]).length > piece.length * least)
        for (const at of piece) strange[at] = 1;
  const gone = soften(strange, width, height, Math.max(width, height) / 150);
  return mask.map(
    (value, at) => value * (1 - smooth(0.02, 0.25, gone[at] as number) * smooth(0.75, 0.55, person[at] as number)),
  );
}

import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { filling } from '../base/fill.ts';
import { layOver, splitPeople } from '../base/people.ts';
import { type Area, crop, drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { areaOf, grow, partOf, soften } from '../base/planes.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { tallOf } from '../tools/faces/face.ts';

/** How far a shoulder reaches from the middle of a face, in heights of the face, and up to where it counts as whole. */
const [shoulder, nearlyWhole] = [1.25, 0.92];
/** How large the face of whoever goes has to be beside another one, to stand as near. */
const asLarge = 0.75;
/** Where a photo shows more below a chin than the first, an arm would need a hand: it is held behind the back, down to the hips. */
const [longestArm, hips] = [3, 3.2];
/** And so far reaches a shoulder whose arm isn't seen. */
const withoutArm = 1.05;
/** Less than that, in squares of a face's height, is the edge of a sleeve. */
const leastMissing = 0.04;
/** As large as new cloth is worked on. */
const worked = 900;

/** The half of a body that somebody else has hidden. */
export interface HiddenHalf {
  face: Face;
  /** Its outline in the photo's pixels, beyond its lower edge. */
  path: string;
  /** What of it lies in the gap, and the clothes that it goes on with. */
  missing: Mask;
  cloth: Mask;
}

type Side = -1 | 1;
interface Body {
  face: Face;
  own: Uint8Array;
}

/** How far a body is seen to one side below the chin, in heights of the face, where it ends at the gap; nothing where it doesn't. */
function seenTo({ face, own }: Body, hole: Mask, side: Side, { width: w, height: h }: Photo): number | undefined {
  const tall = tallOf(face);
  const middle = Math.round((face.left + face.right) / 2);
  const [ends, rows]: [number[], number[]] = [[], []];
  for (let y = Math.round(face.bottom + tall * 0.45); y < Math.min(h, face.bottom + tall * 2); y++) {
    let end = middle;
    for (let x = middle; x >= 0 && x < w && Math.abs(x - end) < tall * 0.1; x += side) if (own[y * w + x]) end = x;
    rows.push(y);
    const next = end + side * Math.ceil(tall * 0.06);
    if (next >= 0 && next < w && (hole[y * w + next] as number) > 0.5) ends.push(Math.abs(end - middle) / tall);
  }
  if (rows.length < tall * 0.2 || ends.length < rows.length * 0.5) return undefined;
  return ends.sort((a, b) => a - b)[ends.length >> 1];
}

/** Where a shoulder disappears in the gap, and how steep it is there. */
function shoulderAt({ face, own }: Body, hole: Mask, side: Side, { width: w, height: h }: Photo) {
  const tall = tallOf(face);
  const middle = (face.left + face.right) / 2;
  const seen: [number, number][] = [];
  for (let far = tall * 0.45; far < tall * shoulder; far++) {
    const x = Math.round(middle + side * far);
    if (x < 0 || x >= w) break;
    let y = Math.round(face.bottom - tall * 0.2);
    while (y < h && !own[y * w + x]) y++;
    // What is above it has to be the ground, or only the edge of the gap was found.
    const above = Math.max(0, y - Math.ceil(tall * 0.05)) * w + x;
    if (y >= h || (hole[above] as number) > 0.5) break;
    seen.push([far, y]);
  }
  const last = seen.slice(-Math.round(tall * 0.35));
  const [from, to] = [last[0], last.at(-1)];
  if (!from || !to || to[0] - from[0] < tall * 0.12)
    return { far: to?.[0] ?? tall * 0.45, y: to?.[1] ?? face.bottom + tall * 0.3, slope: 0.35 };
  const slope = (to[1] - from[1]) / (to[0] - from[0]);
  return { far: to[0], y: to[1], slope: Math.max(0.15, Math.min(0.7, slope)) };
}

/** One half of somebody from the middle to a shoulder and an arm that hangs down. */
function halfOf(body: Body, hole: Mask, side: Side, photo: Photo): string {
  const { face } = body;
  const tall = tallOf(face);
  const middle = (face.left + face.right) / 2;
  const { far, y, slope } = shoulderAt(body, hole, side, photo);
  const isLong = photo.height > face.bottom + tall * longestArm;
  const wide = Math.max(tall * (isLong ? withoutArm : shoulder), far + tall * 0.12);
  const end = y + slope * (wide - far) + tall * 0.5;
  const at = (distance: number, height: number) => `${middle + side * distance} ${height}`;
  const below = photo.height + tall;
  const hip = face.bottom + tall * hips;
  const down = isLong
    ? `C${at(wide * 0.96, end + tall * 0.7)} ${at(wide * 0.8, hip - tall)} ${at(wide * 0.78, hip)}L${at(0, hip)}Z`
    : `L${at(wide + (below - end) * 0.08, below)}L${at(0, below)}Z`;
  return (
    `M${at(0, y)}L${at(far, y)}` +
    `C${at(far + (wide - far) * 0.7, y + slope * (wide - far) * 0.7)} ${at(wide, end - tall * 0.32)} ${at(wide, end)}` +
    down
  );
}

/** Whoever stood behind somebody who goes misses a shoulder and an arm: what is missing of whom. */
export async function hiddenHalves(
  photo: Photo,
  hole: Mask,
  people: Mask,
  faces: readonly Face[],
): Promise<HiddenHalf[]> {
  const w = photo.width;
  const middleOf = ({ left, right }: Face) => (left + right) / 2;
  const isOut = (face: Face) =>
    (hole[Math.round((face.top + face.bottom) / 2) * w + Math.round(middleOf(face))] as number) > 0.5;
  const [gone, staying] = [faces.filter(isOut), faces.filter((face) => !isOut(face))];
  if (!staying.length || !gone.length) return [];
  const left = people.map((value, at) => value * (1 - (hole[at] as number)));
  const owners = await splitPeople(photo, left, staying);
  const found: HiddenHalf[] = [];
  let clothes: Mask | undefined;
  for (const [index, face] of staying.entries()) {
    const body = { face, own: Uint8Array.from(owners, (owner) => Number(owner === index)) };
    for (const side of [-1, 1] as const) {
      // Who walks past behind somebody hides nothing of them.
      const isHidden = gone.some(
        (other) => (middleOf(other) - middleOf(face)) * side > 0 && tallOf(other) > tallOf(face) * asLarge,
      );
      if (!isHidden) continue;
      const wide = seenTo(body, hole, side, photo);
      if (wide === undefined || wide > nearlyWhole) continue;
      clothes ??= (await partsOf(photo, people, [...faces])).clothes;
      const worn = clothes;
      const cloth = Float32Array.from(body.own, (own, at) =>
        Number(own && (worn[at] as number) > 0.5 && (hole[at] as number) < 0.02),
      );
      const path = halfOf(body, hole, side, photo);
      const outline = await drawnMask(`<path d="${path}"/>`, photo);
      found.push({ face, path, missing: outline.map((value, at) => value * (hole[at] as number)), cloth });
    }
  }
  return found;
}

/** Puts what was hidden of somebody into a photo whose gap is filled already, in cloth of their own. */
export async function withHalf(filled: Photo, hole: Mask, half: HiddenHalf, seen: Photo): Promise<Photo> {
  const scale = filled.width / seen.width;
  const tall = tallOf(half.face);
  const near = areaOf(half.missing, seen, tall * 0.6, 0.5);
  if (!near) return filled;
  const [left, top] = [Math.floor(near.left * scale), Math.floor(near.top * scale)];
  const area = {
    left,
    top,
    width: Math.min(filled.width - left, Math.round(near.width * scale)),
    height: Math.min(filled.height - top, Math.round(near.height * scale)),
  };
  const photo = await crop(filled, area);
  const outline = await drawnMask(
    `<path transform="translate(${-left} ${-top}) scale(${scale})" d="${half.path}"/>`,
    photo,
  );
  const open = partOf(hole, filled.width, area);
  const missing = outline.map((value, at) => value * (open[at] as number));

  const small = Math.min(1, worked / Math.max(photo.width, photo.height));
  const copy = await resize(photo, photo.width * small, photo.height * small);
  const { width: w, height: h } = copy;
  const [gap, whole] = (await Promise.all([missing, outline].map((mask) => resizeMask(mask, photo, w, h)))) as [
    Mask,
    Mask,
  ];
  const cloth = await resizeMask(partOf(half.cloth, seen.width, near), near, w, h);
  const made = await clothed(copy, { gap, whole, cloth }, tall * scale * small);
  const soft = soften(missing, photo.width, photo.height, Math.max(1, tall * scale * 0.008));
  return laidInto(filled, layOver(photo, await resize(made, photo.width, photo.height), soft), area);
}

async function clothed(
  photo: Photo,
  { gap, whole, cloth }: { gap: Mask; whole: Mask; cloth: Mask },
  tall: number,
): Promise<Photo> {
  const { width: w, height: h } = photo;
  // Beyond its outline nobody sees the cloth, so its edge is as smooth as it was drawn.
  const open = grow(gap, w, h, Math.max(3, tall * 0.03));
  // Farther away the clothes are darker, or a friend's.
  const beside = grow(gap, w, h, tall * 0.5);
  const worn = cloth.map((value, at) => Number(value * (beside[at] as number) > 0.5 && !open[at]));
  const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);
  if (total(gap) < tall ** 2 * leastMissing || total(worn) < total(gap) * 0.3) return photo;
  const { photo: made } = await filling(
    photo,
    open,
    Uint8Array.from(worn, (value, at) => Number(value || (open[at] as number) > 0)),
  );
  // A body is round: its cloth gets darker towards the edge.
  const round = soften(
    whole.map((value, at) => Math.max(value, cloth[at] as number)),
    w,
    h,
    tall * 0.07,
  );
  for (const [at, value] of round.entries()) {
    const shade = 0.6 + 0.4 * smooth(0.4, 0.95, value);
    for (let part = at * 3; part < at * 3 + 3; part++) made.data[part] = (made.data[part] as number) * shade;
  }
  return made;
}

/** Lays a piece back where it was cut out. */
export function laidInto(photo: Photo, piece: Photo, { left, top }: Area): Photo {
  const data = photo.data.slice();
  for (let y = 0; y < piece.height; y++) {
    const row = piece.data.subarray(y * piece.width * 3, (y + 1) * piece.width * 3);
    data.set(row, ((top + y) * photo.width + left) * 3);
  }
  return { ...photo, data };
}

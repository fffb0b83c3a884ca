import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { splitPeople } from '../../base/people.ts';
import type { Area, Mask, Photo } from '../../base/photo.ts';
import { grow, partOf, pieces, soften } from '../../base/planes.ts';
import type { People } from '../../places/frame.ts';
import { withoutHair } from './behind-hair.ts';
import { belowAt, type Edge } from './below.ts';
import type { Layer } from './drawn.ts';
import { type Head, headOf } from './head.ts';

/** A hat on somebody's head in the photo. */
export interface Worn {
  face: Face;
  head: Head;
  layer: Layer;
  /** Where it ends below. */
  edge: Edge;
}

/** How far from a head's middle hair belongs to it for sure, in centimetres. */
const own = 17;
/** How far around it hair and what lies behind that are looked for, and how far down. */
const [around, down] = [32, 26];

function areaAround({ x, y, scale }: Head, { width, height }: Photo): Area {
  const [left, top] = [Math.max(0, Math.round(x - around * scale)), Math.max(0, Math.round(y - around * scale))];
  const [right, bottom] = [Math.min(width, x + around * scale), Math.min(height, y + down * scale)];
  return { left, top, width: Math.round(right) - left, height: Math.round(bottom) - top };
}

/** A head takes all hair that is so close to it, in centimetres. */
const close = 12;

/** Where the hair of others is: of a head that is close, or else of whoever it hangs together with. */
function hairOfOthers(own: number, heads: readonly Head[], owners: Int8Array, across: number, area: Area): Mask {
  const { left, top, width, height } = area;
  const others = new Float32Array(width * height);
  for (let at = 0; at < others.length; at++) {
    const [x, y] = [left + (at % width), top + Math.floor(at / width)];
    let [owner, least] = [owners[y * across + x] as number, close];
    for (let index = 0; index < heads.length; index++) {
      const head = heads[index] as Head;
      const far = Math.hypot(x - head.x, y - head.y) / head.scale;
      if (far < least) [owner, least] = [index, far];
    }
    if (owner >= 0 && owner !== own) others[at] = 1;
  }
  return soften(others, width, height, (heads[own] as Head).scale * 0.5);
}

/** Somebody's hair above a hat's edge, in a part of the photo; nothing if the hat hides it. */
function looseAbove({ head, layer, edge }: Worn, area: Area, hair: Mask, others: Mask): Mask | undefined {
  const { scale, x: cx, y: cy } = head;
  const { left, top, width } = area;
  const above = new Float32Array(hair.length);
  const isAbove = new Uint8Array(hair.length);
  for (let at = 0; at < hair.length; at++) {
    const there = hair[at] as number;
    if (there < 0.02) continue;
    const [x, y] = [left + (at % width), top + Math.floor(at / width)];
    const free = (1 - smooth(0.2, 0.6, others[at] as number)) * smooth(down, down - 5, (y - cy) / scale);
    above[at] = free * smooth(0.02, 0.3, there) * (1 - belowAt(edge, x, y + 0.5 * scale));
    isAbove[at] = Number((above[at] as number) > 0.02);
  }
  const isSeen = (at: number) => {
    const [u, v] = [left + (at % width) - layer.left, top + Math.floor(at / width) - layer.top];
    const isIn = u >= 0 && v >= 0 && u < layer.width && v < layer.height;
    return !isIn || (layer.data[(v * layer.width + u) * 4 + 3] as number) < 0.98;
  };
  const isOwn = (at: number) => Math.hypot(left + (at % width) - cx, top + Math.floor(at / width) - cy) < own * scale;
  const hole = new Float32Array(hair.length);
  let seen = 0;
  // What hangs together with nothing on the head is somebody else's.
  for (const piece of pieces(isAbove, width).filter((one) => one.some(isOwn)))
    for (const at of piece) {
      hole[at] = above[at] as number;
      if (isSeen(at)) seen++;
    }
  // Less than that is a hair or two.
  return seen > 0.2 * scale ** 2 ? hole : undefined;
}

/** Takes away the hair that would stand out above hats, from the photo and from where people are. */
export async function withoutLooseHair(
  { photo, mask, faces }: People,
  hair: Mask,
  worn: readonly Worn[],
): Promise<{ photo: Photo; mask: Mask }> {
  const heads = faces.map((face) => headOf(face, Math.max(photo.width, photo.height)));
  const owners = await splitPeople(photo, mask, faces);
  const left = mask.slice();
  let made = photo;
  for (const one of worn) {
    const area = areaAround(one.head, photo);
    // Single hairs stand off an outline.
    const near = grow(partOf(hair, photo.width, area), area.width, area.height, one.head.scale * 0.7);
    const others = hairOfOthers(faces.indexOf(one.face), heads, owners, photo.width, area);
    const hole = looseAbove(one, area, near, others);
    if (!hole) continue;
    const people = partOf(mask, photo.width, area);
    const wide = grow(hole, area.width, area.height, one.head.scale);
    const wisps = soften(wide, area.width, area.height, 0.5 * one.head.scale);
    const cover = hole.map((value, at) =>
      Math.max(value, (wisps[at] as number) * (1 - smooth(0.02, 0.3, people[at] as number))),
    );
    made = await withoutHair(made, mask, cover, area, { unit: one.head.scale, isGroup: worn.length > 2 });
    for (let at = 0; at < hole.length; at++) {
      const to = (Math.floor(at / area.width) + area.top) * photo.width + (at % area.width) + area.left;
      left[to] = (left[to] as number) * (1 - (hole[at] as number));
    }
  }
  return { photo: made, mask: left };
}

import type { Parts } from './parts.ts';
import type { Mask } from './photo.ts';
import { soften, strokeWidth } from './planes.ts';

const [hair, skin, cloth] = [1, 2, 3];

/**
 * What each pixel belongs to: the ground, hair, skin or clothes as 0 to 3. Below a hole in somebody it's what lies beside it,
 * since a brooch isn't what it was pinned to. But cloth stays cloth, unless it's as narrow as a chain. `filling` fills each with
 * its like: so nobody gets skin where cloth was.
 */
export function kindsOf(people: Mask, parts: Parts | undefined, hole: Mask, width: number): Uint8Array {
  const kinds = new Uint8Array(people.length).map((_, at) => {
    if ((people[at] as number) < 0.5) return 0;
    const [ofHair, ofSkin, ofCloth] = [parts?.hair[at] ?? 0, parts?.skin[at] ?? 0, parts?.clothes[at] ?? 0];
    return ofHair > ofSkin && ofHair > ofCloth ? hair : ofSkin > ofCloth ? skin : cloth;
  });
  const height = people.length / width;
  const isOpen = kinds.map((kind, at) => (kind && (hole[at] as number) > 0.02 ? 1 : 0));
  const order = [...kinds.keys()].filter((at) => kinds[at] && !isOpen[at]);
  for (const at of isOpen.keys()) if (isOpen[at]) kinds[at] = 0;
  for (let turn = 0; turn < order.length; turn++)
    for (const step of [-1, 1, -width, width]) {
      const at = (order[turn] as number) + step;
      if (!isOpen[at] || kinds[at]) continue;
      kinds[at] = kinds[order[turn] as number] as number;
      order.push(at);
    }
  // Where several kinds are around, each goes on a way, and a sleeve ends in one line.
  const wide = strokeWidth(hole, width);
  const around = [hair, skin, cloth].map((kind) =>
    soften(
      Float32Array.from(kinds, (own, at) => (own === kind && (hole[at] as number) <= 0.02 ? 1 : 0)),
      width,
      height,
      wide / 1.5,
    ),
  );
  for (const at of isOpen.keys()) {
    if (!isOpen[at]) continue;
    let most = 0.02;
    for (let one = 0; one < around.length; one++) {
      const share = (around[one] as Mask)[at] as number;
      if (share <= most) continue;
      most = share;
      kinds[at] = one + 1;
    }
  }
  if (!parts || !kinds.some((kind, at) => kind === cloth && !isOpen[at])) return kinds;
  const worn = soften(parts.clothes, width, height, Math.max(width, height) / 60);
  return kinds.map((kind, at) => (kind === skin && isOpen[at] && (worn[at] as number) > 0.6 ? cloth : kind));
}

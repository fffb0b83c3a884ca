import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { apart, type Seen, seen } from '../../base/seen.ts';
import { joined } from '../joined.ts';

/** The colour in the middle of some places, by its light. */
function usual(data: ArrayLike<number>, places: readonly number[]): Seen {
  const colours = places.map((at) => seen(data, at * 3)).sort((a, b) => a[0] - b[0]);
  return colours[colours.length >> 1] ?? [0, 0, 0];
}

/** How much light differs from one pixel to the next where a mask is. */
function roughness(data: ArrayLike<number>, mask: Mask, width: number): number {
  let [sum, count] = [0, 1e-6];
  for (let at = 0; at < mask.length - width; at++) {
    if ((mask[at] as number) <= 0.9 || (mask[at + width] as number) <= 0.9 || (mask[at + 1] as number) <= 0.9) continue;
    const own = data[at * 3 + 1] as number;
    sum += Math.abs(own - (data[at * 3 + 4] as number)) + Math.abs(own - (data[(at + width) * 3 + 1] as number));
    count++;
  }
  return sum / count;
}

/** Adds hair before a plain wall that an outline has left out, such as half of a ponytail. */
export function withTails({ data, width: w, height: h }: Photo, hair: Mask, people: Mask, tall: number): Mask {
  const [ground, locks]: [number[], number[]] = [[], []];
  for (let at = 0; at < hair.length; at += 7)
    if ((hair[at] as number) > 0.9) locks.push(at);
    else if ((people[at] as number) < 0.02) ground.push(at);
  const [wall, own] = [usual(data, ground), usual(data, locks)];
  if (apart(own, wall) < 0.25) return hair;
  const plain = ground.filter((at) => apart(seen(data, at * 3), wall) < 0.1).length;
  if (plain < ground.length * 0.75) return hair;
  const found = new Float32Array(hair.length);
  const isLock = new Uint8Array(hair.length);
  for (let at = 0; at < hair.length; at++) {
    if ((people[at] as number) < 0.98 && apart(seen(data, at * 3), wall) > 0.14) isLock[at] = 1;
    found[at] = (hair[at] as number) > 0.5 ? 1 : (isLock[at] as number);
  }
  const isJoined = joined(found, (at) => (hair[at] as number) > 0.9, w);
  const tails = hair.map((value, at) => (isJoined[at] && value <= 0.5 ? (isLock[at] as number) : 0));
  // What is larger is a thing behind the head, and so is what goes on beyond what is seen of it.
  const isCut = tails.some((value, at) => value > 0 && (at % w === 0 || at % w === w - 1 || at >= w * (h - 1)));
  if (isCut || tails.reduce((sum, value) => sum + value, 0) > tall * tall * 0.5) return hair;
  // The shadow of a head on the wall has no strands.
  if (roughness(data, tails, w) < 0.4 * roughness(data, hair, w)) return hair;
  const soft = soften(tails, w, h, 1);
  return hair.map((value, at) => Math.max(value, soft[at] as number));
}

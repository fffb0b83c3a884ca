import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { apart, type Seen } from '../../base/seen.ts';
import { coloursOf } from '../colours.ts';
import { joined } from '../joined.ts';

/** Adds hair before a plain wall that an outline has left out, such as half of a ponytail. */
export function withTails(photo: Photo, hair: Mask, people: Mask, tall: number): Mask {
  const { width: w, height: h } = photo;
  const { light, red, yellow } = coloursOf(photo);
  const colourAt = (at: number): Seen => [light[at] as number, red[at] as number, yellow[at] as number];
  const places = [...hair.keys()];
  const usual = (from: readonly number[]): Seen => {
    const lights = from.map((at) => [light[at] as number, at] as const).sort((a, b) => a[0] - b[0]);
    return colourAt(lights[Math.floor(lights.length / 2)]?.[1] ?? 0);
  };
  const ground = places.filter((at) => at % 7 === 0 && (people[at] as number) < 0.02);
  const locks = places.filter((at) => at % 7 === 0 && (hair[at] as number) > 0.9);
  const [wall, own] = [usual(ground), usual(locks)];
  const plain = ground.filter((at) => apart(colourAt(at), wall) < 0.1).length;
  if (apart(own, wall) < 0.25 || plain < ground.length * 0.75) return hair;
  const isLock = (at: number) => (people[at] as number) < 0.98 && apart(colourAt(at), wall) > 0.14;
  const found = hair.map((value, at) => (value > 0.5 || isLock(at) ? 1 : 0));
  const isJoined = joined(found, (at) => (hair[at] as number) > 0.9, w);
  const tails = hair.map((value, at) => (isJoined[at] && value <= 0.5 && isLock(at) ? 1 : 0));
  // What is larger is a thing behind the head.
  if (tails.reduce((sum, value) => sum + value, 0) > tall * tall * 0.5) return hair;
  const soft = soften(tails, w, h, 1);
  return hair.map((value, at) => Math.max(value, soft[at] as number));
}

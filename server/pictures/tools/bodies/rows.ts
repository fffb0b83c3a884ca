import { smooth } from '../../../art/kit/color.ts';
import type { Mask } from '../../base/photo.ts';
import type { Body } from './body.ts';

/** For each row of the result: where it comes from. All people of a photo get taller together. */
export function rowsOf(bodies: readonly Body[], people: Mask, by: number): Float32Array {
  const [{ photo, tall, waist, hips }] = bodies as [Body];
  const { width, height } = photo;
  const isThere = (value: number) => value > 0.4;
  const [head, feet] = [people.findIndex(isThere), people.findLastIndex(isThere)].map((at) =>
    Math.floor(at / width),
  ) as [number, number];
  const chest = Math.max(...bodies.map(({ face }) => face.bottom + tall * 0.5));
  const isCut = feet > height - 4;
  const end = isCut ? height - 1 : feet;
  const longer = (y: number) => by * smooth(chest, Math.max(waist, chest + tall * 0.5), y);
  let all = 0;
  for (let y = 0; y < end; y++) all += longer(y);
  // Who stands in the photo rises; whom it cuts off also goes on below it.
  const room = head * 0.65;
  // Who asks for less rises less, also where there is little room.
  // Whoever can go on below needs to rise less, and lines beside them hardly bend.
  const up = Math.min(isCut ? all * 0.3 : all, room * Math.min(1, by * 4));
  const down = Math.min(all - up, isCut ? height : (height - feet) * 0.5);
  // Without room above and below, longer legs begin higher up.
  const [trunk, legs] = [hips - chest, end - hips];
  const lack = !isCut && legs > tall * 2 && trunk > tall ? Math.min(all - up - down, trunk * 0.16) : 0;
  const share = all ? (up + down) / all : 0;
  // What lies above a head and below feet gives way, and the sides of the photo stay.
  const above = head / Math.max(1, head - up);
  const below = isCut ? 1 : (height - end) / Math.max(1, height - end - down);
  const rows = new Float32Array(height);
  let from = 0;
  for (let y = 0; y < height; y++) {
    rows[y] = Math.min(from, height - 1);
    const raised = from > chest && from < hips ? -lack / trunk : from >= hips && from < end ? lack / legs : 0;
    if (from < head) from += above;
    else from += from < end ? 1 / (1 + longer(from) * share + raised) : below;
  }
  return rows;
}

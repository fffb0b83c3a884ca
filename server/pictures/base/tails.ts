import { smooth } from '../../art/kit/color.ts';
import { outlineIn } from './outline.ts';
import { crop, type Mask, type Photo } from './photo.ts';
import { pieces, soften } from './planes.ts';
import type { Box } from './things.ts';

/** From this share of a frame's width on, something is missing between it and an outline. */
const least = 0.05;

/** Where an outline begins and ends across. */
function endsOf(mask: Mask, width: number): [first: number, last: number] {
  let [first, last] = [width, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    first = Math.min(first, at % width);
    last = Math.max(last, at % width);
  }
  return [first, last];
}

/**
 * An animal with its tail. Out of focus, that is no foreground, but whoever recognised the animal has counted it in: it is looked for
 * where the frame goes on beyond the outline, and has to fill most of that.
 */
export async function withTail(photo: Photo, mask: Mask, frame: Box): Promise<Mask> {
  const { width, height } = photo;
  const [first, last] = endsOf(mask, width);
  const whole = mask.slice();
  for (const [end, wide, way] of [
    [first, first - frame.left, -1],
    [last, frame.right - last, 1],
  ] as const) {
    if (wide < (frame.right - frame.left) * least) continue;
    /** How far a place lies beyond the outline. */
    const beyond = (x: number) => (x - end) * way;
    let [top, bottom] = [height, 0];
    for (let at = 0; at < mask.length; at++)
      if ((mask[at] as number) > 0.5 && beyond(at % width) > -wide / 2) {
        top = Math.min(top, Math.floor(at / width));
        bottom = Math.floor(at / width);
      }
    const sides = [end - way * wide * 1.2, end + way * wide * 1.6].sort((a, b) => a - b) as [number, number];
    const [left, right] = [Math.max(0, Math.round(sides[0])), Math.min(width, Math.round(sides[1]))];
    const [above, below] = [Math.max(0, Math.round(top - wide)), Math.min(height, Math.round(bottom + wide * 0.6))];
    const area = { left, top: above, width: right - left, height: below - above };
    const placeOf = (at: number) => (Math.floor(at / area.width) + above) * width + (at % area.width) + left;
    const room = new Float32Array(area.width * area.height).map((_, at) => {
      const far = beyond((at % area.width) + left);
      if ((mask[placeOf(at)] as number) > 0.5) return 1;
      return far > wide || far < -wide * 0.6 ? 0 : 0.45;
    });
    const found = await outlineIn(await crop(photo, area), room);
    const added = Uint8Array.from(found, (value, at) => Number(value > 0.5 && (mask[placeOf(at)] as number) < 0.5));
    const tail = new Float32Array(found.length);
    for (const piece of pieces(added, area.width)) {
      const reach = piece.reduce((most, at) => Math.max(most, beyond((at % area.width) + left)), 0);
      if (reach > wide * 0.6 && piece.length > wide * wide * 0.2) for (const at of piece) tail[at] = 1;
    }
    const near = soften(tail, area.width, area.height, Math.max(1.5, wide / 12));
    for (let at = 0; at < near.length; at++) {
      const to = placeOf(at);
      whole[to] = Math.max(whole[to] as number, smooth(0.25, 0.75, near[at] as number));
    }
  }
  return whole;
}

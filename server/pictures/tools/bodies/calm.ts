/*
 * Rates how plain the background is in a band around a body, once at the head and once at the
 * trunk. Blurred outlines pick the band, and the mean unevenness of lightness in it becomes a
 * share from 0 to 1.
 */
import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import type { Body } from './body.ts';

/** How little one would see that what is close to a head, or beside a trunk, moves a little: from 0 for blinds and rails to 1 for a wall. */
export function calmAround(body: Body): { head: number; trunk: number } {
  const { photo, outline, others, tall, face, shoulders, hips } = body;
  const { width: w, height: h, data } = photo;
  const people = others ? outline.map((value, at) => value + (others[at] as number)) : outline;
  const [close, near] = [soften(people, w, h, tall * 0.04), soften(outline, w, h, tall * 0.25)] as [Mask, Mask];
  const step = Math.max(2, Math.round(Math.max(w, h) / 400));
  const line = Math.max(shoulders, face.bottom + tall * 0.2);
  const calmIn = (top: number, bottom: number, steps: readonly number[]) => {
    let [count, sum] = [0, 0];
    for (let y = Math.round(clamp(top, step, h - 1)); y < Math.min(h - step, bottom); y += 2)
      for (let x = step; x < w - step; x += 2) {
        const at = y * w + x;
        if ((near[at] as number) < 0.03 || (close[at] as number) > 0.02) continue;
        const light = (place: number) => lightness(data, place * 3);
        // An even gradient such as 100, 110, 120 gives 0, while a thin line such as 100, 160, 100
        // gives 120, so soft shading still counts as calm.
        const most = Math.max(...steps.map((off) => Math.abs(2 * light(at) - light(at + off) - light(at - off))));
        count++;
        sum += clamp(most - 6, 0, 40);
      }
    // With no pixel to measure the mean is 0, which counts as fully calm.
    return smooth(8, 5.5, sum / Math.max(1, count));
  };
  const steps = [step, step * w];
  return { head: calmIn(body.head - tall * 0.3, line, steps), trunk: calmIn(line, hips, steps) };
}

import { edgesOf } from './bend-person.ts';
import type { Body } from './body.ts';
import type { Figure } from './figure.ts';

/** How much broader a body can get before it reaches a side of what the app has cut out around it. */
function roomIn(body: Body): number {
  const { photo, outline, shoulders, hips, middle } = body;
  const { width: w, height: h } = photo;
  const edges = edgesOf(body);
  let room = 1;
  for (let y = Math.max(0, Math.round(shoulders)); y < Math.min(h, hips); y += 4) {
    const row = outline.subarray(y * w, (y + 1) * w);
    const [left, right, mid] = [
      row.findIndex((value) => value > 0.5),
      row.findLastIndex((value) => value > 0.5),
      middle(y),
    ];
    if (left < 0) continue;
    if (edges.left === 'closed' && mid > left) room = Math.min(room, left / (mid - left));
    if (edges.right === 'closed' && right > mid) room = Math.min(room, (w - 1 - right) / (right - mid));
  }
  return room;
}

/** The same figure where there is no room for broader shoulders: then all below them gets slimmer instead. */
export function fitted(body: Body, figure: Figure, amount: number): Figure {
  const { shoulders = 0, chest = 0, waist = 0, hips = 0, legs = 0 } = figure;
  const less = Math.max(0, shoulders - (0.7 * roomIn(body)) / amount) * 0.75;
  if (!less) return figure;
  return {
    ...figure,
    ...{ shoulders: shoulders - less, chest: chest - less, waist: waist - less, hips: hips - less, legs: legs - less },
  };
}

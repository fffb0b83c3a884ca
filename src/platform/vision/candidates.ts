import { areaOf, commonArea } from '../rects';
import type { Rect } from '../window';

export interface Candidate extends Rect {
  score: number;
  classId: number;
}

/** The part of the smaller box that lies within the other one. */
const overlap = (a: Rect, b: Rect): number => commonArea(a, b) / Math.min(areaOf(a), areaOf(b));

/** Models answer several times for one thing: this keeps the surest answer for each, the surest of all first. */
export function withoutDoubles<Found extends Candidate>(found: readonly Found[], mostOverlap: number): Found[] {
  const kept: Found[] = [];
  for (const one of found.toSorted((a, b) => b.score - a.score)) {
    const isDouble = kept.some((other) => other.classId === one.classId && overlap(other, one) > mostOverlap);
    if (!isDouble) kept.push(one);
  }
  return kept;
}

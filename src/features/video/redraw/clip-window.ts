import { clamp } from '../../../common/numbers';

/** The part of a clip that is drawn anew, in milliseconds. */
export interface ClipWindow {
  readonly start: number;
  readonly length: number;
}

const [shortest, longest] = [2000, 10_000];

export const firstWindow = (duration: number): ClipWindow => ({ start: 0, length: clamp(duration, shortest, longest) });

/** Moves the end. What would become too short or too long takes its start along. */
export function withEndAt(to: number, { start }: ClipWindow, duration: number): ClipWindow {
  const end = clamp(to, shortest, duration);
  const length = clamp(end - start, shortest, longest);
  return { start: clamp(end - length, 0, duration - length), length };
}

/** Moves the start; the end stays unless the part would become too short or too long. */
export function withStartAt(to: number, { start: before, length }: ClipWindow, duration: number): ClipWindow {
  const start = clamp(to, 0, duration - shortest);
  return { start, length: clamp(before + length - start, shortest, longest) };
}

/** Moves the whole part, as far as the clip goes. */
export const movedTo = (to: number, { length }: ClipWindow, duration: number): ClipWindow => ({
  start: clamp(to, 0, duration - length),
  length,
});

export const isSameWindow = (a: ClipWindow, b: ClipWindow): boolean => a.start === b.start && a.length === b.length;

/** How a strip shows a clip; what can't change while it does. All but the counts are milliseconds. */
export interface StripScale {
  duration: number;
  /** What fits into the strip when nothing is enlarged. */
  span: number;
  /** The empty strip before the clip and after it, so that a short part at either end can stand in the middle. */
  lead: number;
  maxZoom: number;
  tiles: number;
  tile: number;
}

export function stripScale(duration: number): StripScale {
  const span = Math.min(Math.round(duration * 1.25), 37_500);
  const tilesPerSpan = clamp(Math.floor(span / 1500), 8, 12);
  const tiles = Math.ceil(duration / (span / tilesPerSpan));
  return {
    ...{ duration, span, tiles },
    lead: (span - shortest) / 2,
    maxZoom: Math.max(span / shortest / 8, 1),
    tile: duration / tiles,
  };
}

/** What a strip shows of its clip. */
export interface StripView {
  readonly zoom: number;
  /** The strip's left edge, in milliseconds from the beginning of the empty strip. */
  readonly scroll: number;
}

/** Shows a part in the middle, and not too small. */
export function viewOf({ start, length }: ClipWindow, { span, lead, maxZoom }: StripScale): StripView {
  const zoom = clamp(span / length / 5, 1, maxZoom);
  return { zoom, scroll: lead - (span / zoom - length) / 2 + start };
}

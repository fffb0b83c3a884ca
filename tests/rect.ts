import type { Rect } from '../src/platform/window.ts';

/** Short enough for tables of cases. */
export const rect = (left: number, top: number, right: number, bottom: number): Rect => ({ left, top, right, bottom });

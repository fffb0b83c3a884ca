import { clamp } from '../../common/numbers';
import type { Size } from '../../platform/window';

/** The shapes, width divided by height, that a crop window may take. Some pairs have a meaning of their own. */
export interface CropRatioRange {
  readonly min: number;
  readonly max: number;
}

export const anyRatio: CropRatioRange = { min: -2, max: 0 };
export const photosRatio: CropRatioRange = { min: -1, max: 0 };
/** The photo's longer side divided by the shorter one. */
export const lyingRatio: CropRatioRange = { min: -1, max: -2 };
/** The photo's shorter side divided by the longer one. */
export const standingRatio: CropRatioRange = { min: -1, max: -3 };

export const fixedRatio = (ratio: number): CropRatioRange => ({ min: ratio, max: ratio });

export const isSameRange = (a: CropRatioRange, b: CropRatioRange): boolean => a.min === b.min && a.max === b.max;

/** What a range means for this photo: numbers from 0 up. */
export function resolveRatioRange(range: CropRatioRange, { width, height }: Size): CropRatioRange {
  const [long, short] = [Math.max(width, height), Math.min(width, height)];
  if (isSameRange(range, anyRatio)) return { min: 0, max: Number.POSITIVE_INFINITY };
  if (isSameRange(range, photosRatio)) return fixedRatio(width / height);
  if (isSameRange(range, lyingRatio)) return fixedRatio(long / short);
  if (isSameRange(range, standingRatio)) return fixedRatio(short / long);
  return range;
}

/** The ratio of a resolved range that comes nearest. */
export const clampRatio = (ratio: number, { min, max }: CropRatioRange): number => clamp(ratio, min, max);

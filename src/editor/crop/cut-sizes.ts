import type { Size } from '../../platform/window';
import { freeRatio } from './ratio-pairs';
import { type CropRatioRange, fixedRatio } from './ratio-range';

/** Stands for a cut of any shape. */
export const anySize: Size = { width: Number.POSITIVE_INFINITY, height: Number.POSITIVE_INFINITY };

export const isAnySize = ({ width, height }: Size): boolean => !Number.isFinite(width) || !Number.isFinite(height);

/** Those in which pictures and clips are drawn. */
export const usualSizes: readonly Size[] = [
  { width: 768, height: 768 },
  { width: 768, height: 960 },
  { width: 960, height: 768 },
  { width: 768, height: 1024 },
  { width: 1024, height: 768 },
  { width: 720, height: 1280 },
  { width: 1280, height: 720 },
];

/** The shapes that a cut may have which is to become as large as this. */
export const rangeOfSize = (size: Size): CropRatioRange =>
  isAnySize(size) ? freeRatio : fixedRatio(size.width / size.height);

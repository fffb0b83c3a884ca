import { parseAspectRatio } from '../../data/draw-model';
import { type CropRatioRange, fixedRatio } from './ratio-range';

/** A shape to cut photos to, by its label while it stands and while it lies. */
export type RatioPair = readonly [standing: string, lying: string];

export const freeRatio: CropRatioRange = { min: 0.5, max: 2 };

/** All that the crop tool usually offers. */
export const cropRatios: readonly RatioPair[] = [
  ['FREEFORM', 'FREEFORM'],
  ['SQUARE', 'SQUARE'],
  ['9:16', '16:9'],
  ['4:5', '5:4'],
  ['3:4', '4:3'],
  ['2:3', '3:2'],
];

export const canTurn = ([standing, lying]: RatioPair): boolean => standing !== lying;

const named: Record<string, CropRatioRange> = { FREEFORM: freeRatio, SQUARE: fixedRatio(1) };

export const rangeOfLabel = (label: string): CropRatioRange => named[label] ?? fixedRatio(parseAspectRatio(label));

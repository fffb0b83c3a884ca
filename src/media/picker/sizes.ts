import { floorTo } from '../../common/numbers';
import type { Rect, Size } from '../../platform/window';

/** The models want sides that can be divided by this. */
const step = 8;
const isInSteps = ({ width, height }: Size): boolean => width % step === 0 && height % step === 0;

/** How a photo is cut and scaled: a part from its middle, drawn at a size. Nothing when it can stay as it is. */
export type Fitting = { source: Rect; size: Size } | undefined;

function middleOf(picture: Size, width: number, height: number): Rect {
  const [left, top] = [(picture.width - width) / 2, (picture.height - height) / 2];
  return { left, top, right: left + width, bottom: top + height };
}

/** Keeps the photo's size but for the few pixels at its edges that are too many. */
export function fitToSteps(picture: Size): Fitting {
  if (isInSteps(picture)) return undefined;
  const size = { width: floorTo(step, picture.width), height: floorTo(step, picture.height) };
  const left = Math.floor((picture.width - size.width) / 2);
  const top = Math.floor((picture.height - size.height) / 2);
  return { source: { left, top, right: left + size.width, bottom: top + size.height }, size };
}

/** Brings the longer side to a length, also that of a smaller photo. */
export function fitToSide(picture: Size, side: number): Fitting {
  const long = Math.max(picture.width, picture.height);
  if (long === side && isInSteps(picture)) return undefined;
  // Multiplied first: a factor such as 1280 / 1077 would lose a step to rounding.
  const scaled = (length: number) => floorTo(step, (length * side) / long);
  const size = { width: scaled(picture.width), height: scaled(picture.height) };
  const toSource = (length: number) => (length * long) / side;
  return { source: middleOf(picture, toSource(size.width), toSource(size.height)), size };
}

/** For restoring old photos: neither tiny nor huge, and as little scaled as possible. */
export function restorationSide({ width, height }: Size): number {
  const long = Math.max(width, height);
  if (long <= 960) return 960;
  return long >= 2048 ? 2048 : floorTo(step, long);
}

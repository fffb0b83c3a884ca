import { floorTo } from '../../common/numbers';
import type { Size } from '../../platform/window';

/**
 * Brings the longer side to a limit, where it goes beyond, and both to steps of 16, in which clips are made. The pair is
 * taken whose shape comes closest.
 */
export function gridSize({ width, height }: Size, maxSide: number): Size {
  const long = Math.max(width, height);
  const limit = Math.min(long, maxSide);
  // Multiplied first, or rounding would lose whole steps.
  const fittedWidth = floorTo(16, (width * limit) / long);
  const fittedHeight = floorTo(16, (height * limit) / long);
  const nextHeight = floorTo(16, (fittedWidth * height) / width);
  const nextWidth = floorTo(16, (fittedHeight * width) / height);
  const candidates = [
    { width: fittedWidth, height: nextHeight },
    { width: fittedWidth, height: Math.min(nextHeight + 16, maxSide) },
    { width: nextWidth, height: fittedHeight },
    { width: Math.min(nextWidth + 16, maxSide), height: fittedHeight },
  ];
  const distance = (size: Size) => Math.abs(size.width / size.height - width / height);
  return candidates.reduce((best, next) => (distance(next) < distance(best) ? next : best));
}

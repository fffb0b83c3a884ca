import { clamp } from '../../../art/kit/color.ts';
import type { Photo } from '../../base/photo.ts';
import { levels } from '../../base/tone.ts';

/** How many times as bright a photo would be by day; 1 for most. */
export function dimnessOf(photo: Photo): number {
  const [light = 255] = levels(photo, [0.95]);
  return clamp(200 / Math.max(1, light), 1, 4);
}

export const brighter = (photo: Photo, gain: number): Photo =>
  gain === 1 ? photo : { ...photo, data: photo.data.map((value) => value * gain) };

/** Gives what was painted onto a brighter copy the photo's own light. All else is as it was, to the byte. */
export function dimmed(made: Photo, copy: Photo, photo: Photo, gain: number): Photo {
  if (gain === 1) return made;
  const data = made.data.map((value, at) => (value === copy.data[at] ? (photo.data[at] as number) : value / gain));
  return { ...made, data };
}

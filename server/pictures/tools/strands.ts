import { along, flowOf } from '../base/flow.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';

interface Strands {
  /** Lighter ones among darker ones, which bleached hair has and black hair only hints at: from -1 to 1. */
  streaks: Mask;
  /** The light of hair without the grain of a photo, which would be seen in a lighter colour. */
  lights: Mask;
}

/** `grain`: how much of the photo's grain has to go, from 0 to 1. */
export function strandsOf(photo: Photo, light: Mask, tall: number, grain: number): Strands {
  const { width: w, height: h } = photo;
  const flow = flowOf(photo, Math.max(3, tall / 14));
  let state = 1;
  const noise = light.map(() => {
    state = (state * 16807) % 2147483647;
    return state / 1073741824 - 1;
  });
  const long = along(soften(noise, w, h, Math.max(0.8, tall / 160)), flow, w, h, tall / 6);
  let sum = 0;
  for (const value of long) sum += value * value;
  const usual = 1.5 * Math.sqrt(sum / long.length) || 1;
  // Curls run every way.
  const straight = flow.sure.map((value) => Math.min(1, 1.6 * value));
  const calm = along(light, flow, w, h, Math.max(1, tall / 70));
  return {
    streaks: long.map((value, at) => Math.tanh(value / usual) * (straight[at] as number)),
    lights: light.map((value, at) => value + ((calm[at] as number) - value) * (straight[at] as number) * grain),
  };
}

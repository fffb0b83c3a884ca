import { along, flowOf } from '../base/flow.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';

interface Strands {
  /** Lighter ones among darker ones, which bleached hair has and black hair only hints at: from -1 to 1. */
  streaks: Mask;
  /** The light of hair without the grain of a photo, which would be seen in a lighter colour. */
  lights: Mask;
}

/** How tall a face has to be for every strand to be seen. */
const enough = 200;

/** Strands that run as hair does, whatever its own light is. */
async function longStrands(photo: Photo, hair: Mask, tall: number): Promise<Mask> {
  const scale = Math.min(1, enough / tall);
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const small = scale < 1 ? await resize(photo, w, h) : photo;
  let state = 1;
  const noise = new Float32Array(w * h);
  for (let at = 0; at < noise.length; at++) {
    state = (Math.imul(state, 1664525) + 1013904223) | 0;
    noise[at] = state / 2147483648;
  }
  const size = tall * scale;
  const flow = flowOf(small, Math.max(3, size / 14));
  const within = scale < 1 ? await resizeMask(hair, photo, w, h) : hair;
  const long = along(soften(noise, w, h, Math.max(0.8, size / 160)), flow, w, h, size / 6, { within });
  let [sum, count] = [0, 1];
  for (const value of long) {
    sum += value * value;
    count += Number(value !== 0);
  }
  const usual = 1.5 * Math.sqrt(sum / count) || 1;
  // Masks know nothing below 0.
  const shares = long.map((value) => 0.5 + 0.5 * Math.tanh(value / usual));
  return (await resizeMask(shares, small, photo.width, photo.height)).map((share) => 2 * share - 1);
}

/** Those of `hair`, whose light is `light`; `grain`: how much of the photo's grain has to go, from 0 to 1. */
export async function strandsOf(photo: Photo, light: Mask, hair: Mask, tall: number, grain: number): Promise<Strands> {
  const { width: w, height: h } = photo;
  const flow = flowOf(photo, Math.max(3, tall / 14));
  const long = await longStrands(photo, hair, tall);
  // Curls run every way.
  const straight = flow.sure.map((value) => Math.min(1, 1.6 * value));
  const calm = along(light, flow, w, h, Math.max(1, tall / 70), { within: hair });
  return {
    streaks: long.map((value, at) => value * (straight[at] as number)),
    lights: light.map((value, at) => value + ((calm[at] as number) - value) * (straight[at] as number) * grain),
  };
}

import { clamp } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Photo } from '../base/photo.ts';
import { type Seen, seen, shown } from '../base/seen.ts';

/** A photo as the eye tells its colours apart, one plane for each part of them: good to paint on. */
export interface Colours {
  light: Float32Array;
  red: Float32Array;
  yellow: Float32Array;
}

export function coloursOf({ data }: Photo): Colours {
  const count = data.length / 3;
  const [light, red, yellow] = [new Float32Array(count), new Float32Array(count), new Float32Array(count)];
  for (let at = 0; at < count; at++) [light[at], red[at], yellow[at]] = seen(data, at * 3);
  return { light, red, yellow };
}

export function toPhoto({ light, red, yellow }: Colours, { width, height }: Size): Photo {
  const data = new Uint8ClampedArray(width * height * 3);
  for (let at = 0; at < light.length; at++)
    data.set(shown([light[at] as number, red[at] as number, yellow[at] as number]), at * 3);
  return { data, width, height };
}

/** Reads "#ff8800". */
export const ofHex = (hex: string): Seen =>
  seen(
    [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)),
    0,
  );

/** The colour of the darkest parts of a photo. Where that isn't black, haze lies over them, or light has fallen in. */
export function hazeOf({ light, red, yellow }: Colours): Seen {
  const some = [...light.keys()].filter((at) => at % 23 === 0);
  some.sort((one, other) => (light[one] as number) - (light[other] as number));
  const dark = some.slice(0, Math.ceil(some.length * 0.01));
  const usual = (plane: Float32Array) => dark.reduce((sum, at) => sum + (plane[at] as number), 0) / dark.length;
  return [usual(light), usual(red), usual(yellow)];
}

/** How paint looks under the same haze. */
export function inHaze([light, red, yellow]: Seen, [dark, hazeRed, hazeYellow]: Seen): Seen {
  const veil = clamp(dark - 0.18, 0, 0.35);
  const pale = 1 - 1.5 * veil;
  return [veil + light * (1 - veil), red * pale + hazeRed * 3 * veil, yellow * pale + hazeYellow * 3 * veil];
}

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
  for (let at = 0; at < count; at++) {
    const own = seen(data, at * 3);
    light[at] = own[0];
    red[at] = own[1];
    yellow[at] = own[2];
  }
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

/** Some colours from all over a photo, the darkest first. */
function someOf({ data }: Photo): Seen[] {
  const step = 3 * Math.max(23, Math.floor(data.length / 3 / 8000));
  return Array.from({ length: Math.ceil(data.length / step) }, (_, at) => seen(data, at * step)).sort(
    (a, b) => a[0] - b[0],
  );
}

/** The colour of the darkest parts of a photo. Where that isn't black, haze lies over them, or light has fallen in. */
export function hazeOf(photo: Photo): Seen {
  const some = someOf(photo);
  const dark = some.slice(0, Math.ceil(some.length * 0.01));
  const usual = (part: number) => dark.reduce((sum, colour) => sum + (colour[part] as number), 0) / dark.length;
  return [usual(0), usual(1), usual(2)];
}

/** The haze on clothes: there is more of it than on the darkest things, which may be close to the camera. */
export function veilOn(photo: Photo): Seen {
  const [dark, red, yellow] = hazeOf(photo);
  return [dark + Math.max(0, dark - 0.2), red, yellow];
}

/** How light the lights of a photo are: white cloth in the dark isn't white. */
export function brightest(photo: Photo): number {
  const some = someOf(photo);
  return (some[Math.floor((some.length - 1) * 0.96)] as Seen)[0];
}

/** How paint looks under the same haze. */
export function inHaze([light, red, yellow]: Seen, [dark, hazeRed, hazeYellow]: Seen): Seen {
  const veil = clamp(dark - 0.18, 0, 0.35);
  const pale = 1 - 1.5 * veil;
  return [veil + light * (1 - veil), red * pale + hazeRed * 3 * veil, yellow * pale + hazeYellow * 3 * veil];
}

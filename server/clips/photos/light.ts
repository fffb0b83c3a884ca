import type { Size } from '../frame.ts';

/** A broad beam of light. */
interface Beam {
  /** Its middle, across the frame from 0 to 1, and how broad it is. */
  place: number;
  wide: number;
  strength: number;
  tint: readonly [red: number, green: number, blue: number];
}

/** Adds light to a part of a colour; it shows most on what is bright already. */
function lit(value: number, light: number): number {
  const found = value + (((255 - value) * (40 + value) * light) >> 16);
  return Math.min(found, 255);
}

/** A slanting beam wanders over everything. */
export function shineOver({ place, wide, strength, tint }: Beam, { width, height }: Size, into: Int32Array): void {
  // The beam leans, so that a row's light is that of the row above, moved a little.
  const lean = 0.35 * (height / width);
  const lights = new Int32Array(width * 4);
  for (let at = 0; at < lights.length; at++)
    lights[at] = Math.round(256 * strength * Math.exp(-(((at / width - 1.5 - place) / wide) ** 2)));
  const [r, g, b] = tint;
  for (let row = 0, to = 0; row < height; row++) {
    const start = Math.round((1.5 + lean * (row / height - 0.5)) * width);
    for (let column = 0; column < width; column++, to++) {
      const light = lights[start + column] as number;
      if (light === 0) continue;
      const old = into[to] as number;
      into[to] =
        0xff000000 |
        (lit((old >> 16) & 255, light * b) << 16) |
        (lit((old >> 8) & 255, light * g) << 8) |
        lit(old & 255, light * r);
    }
  }
}

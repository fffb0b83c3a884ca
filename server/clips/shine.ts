import { frame } from './frame.ts';

interface Beam {
  /** Its middle, across the frame from 0 to 1. */
  place: number;
  strength: number;
  /** Moonlight or water rather than sun. */
  isCool: boolean;
}

const wide = 0.3;
const lean = 0.6;
const tints = { warm: [1, 0.82, 0.55], cool: [0.6, 0.8, 1] } as const;

/** Adds light to a part of a color, from 0 to 255; it shows most on what is bright already. */
const lit = (value: number, light: number) => Math.min(255, value + (((255 - value) * (40 + value) * light) >> 16));

/** A broad, slanting beam of light lies over the picture. */
export function shine({ place, strength, isCool }: Beam, into: Int32Array): void {
  const { width, height } = frame;
  // The beam leans, so that a row's light is that of the row above, moved a little.
  const lights = Int32Array.from({ length: width * 3 }, (_, at) =>
    Math.round(256 * strength * Math.exp(-(((at / width - 1 - place) / wide) ** 2))),
  );
  const [r, g, b] = tints[isCool ? 'cool' : 'warm'];
  for (let row = 0, to = 0; row < height; row++) {
    const start = Math.round((1 + lean * (row / height - 0.5)) * width);
    for (let column = 0; column < width; column++, to++) {
      const light = lights[start + column] as number;
      if (light === 0) continue;
      const old = into[to] as number;
      const red = lit(old & 255, light * r);
      const green = lit((old >> 8) & 255, light * g);
      const blue = lit((old >> 16) & 255, light * b);
      into[to] = 0xff000000 | (blue << 16) | (green << 8) | red;
    }
  }
}

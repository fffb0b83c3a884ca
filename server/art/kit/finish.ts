import { blurPlane } from './blur.ts';
import { type Color, clamp, smooth } from './color.ts';
import type { Picture } from './picture.ts';
import { seeded } from './random.ts';

export interface Finish {
  /** How far bright places glow. */
  bloom?: number;
  exposure?: number;
  /** How much darker the corners are. */
  vignette?: number;
  grain?: number;
  saturation?: number;
  /** Tints of the dark and of the bright parts. */
  shadows?: Color;
  lights?: Color;
  contrast?: number;
}

/** Rolls bright values off like film does, so that light keeps its color. */
const film = (value: number) => (value * (2.51 * value + 0.03)) / (value * (2.43 * value + 0.59) + 0.14);

/** The light that `film` turns into this one: without it, dark hair and coats of a photo lose their forms and colours. */
export function beforeFilm(value: number): number {
  if (value <= 0) return 0;
  const [a, b, c] = [2.51 - 2.43 * value, 0.03 - 0.59 * value, -0.14 * value];
  return (Math.sqrt(b * b - 4 * a * c) - b) / (2 * a) / 0.72;
}

/** The brightest that a photo becomes on film: its white doesn't glow. */
export const onFilm = (value: number): number => Math.min(value, film(value * 0.72));

/** Adds the glow around bright places. */
export function glow({ width, height, data }: Picture, strength: number): void {
  if (strength <= 0) return;
  const shares = new Float32Array(width * height);
  for (let at = 0, from = 0; at < shares.length; at++, from += 4) {
    const light = Math.max(data[from] as number, data[from + 1] as number, data[from + 2] as number);
    shares[at] = smooth(0.7, 1.6, light);
  }
  const bright = new Float32Array(shares.length);
  for (let part = 0; part < 3; part++) {
    for (let at = 0; at < bright.length; at++) bright[at] = (shares[at] as number) * (data[at * 4 + part] as number);
    const near = blurPlane(bright, width, height, width * 0.012);
    const far = blurPlane(bright, width, height, width * 0.06);
    for (let at = 0, to = part; at < near.length; at++, to += 4) {
      const light = (near[at] as number) + 0.8 * (far[at] as number);
      data[to] = (data[to] as number) + strength * light;
    }
  }
}

/** The last steps of every picture: glow, exposure, color, corners and grain. It gives the set one look. */
export function finish(picture: Picture, options: Finish = {}): Picture {
  const { bloom = 0.35, exposure = 1, vignette = 0.25, grain = 0.022, saturation = 1.05, contrast = 1 } = options;
  const { shadows = [0, 0, 0], lights = [1, 1, 1] } = options;
  const { width, height, data } = picture;
  glow(picture, bloom);
  const random = seeded(width * 31 + height);
  for (let y = 0, at = 0; y < height; y++)
    for (let x = 0; x < width; x++, at += 4) {
      const cover = data[at + 3] as number;
      if (cover === 0) continue;
      const fromCenter = Math.sqrt(((x / width - 0.5) * 1.1) ** 2 + (y / height - 0.5) ** 2);
      const light = ((1 - vignette * smooth(0.35, 0.85, fromCenter)) * exposure * 0.72) / cover;
      const speck = (random() + random() - 1) * grain;
      const [red, green, blue] = [data[at] as number, data[at + 1] as number, data[at + 2] as number];
      const [r, g, b] = [
        film(Math.max(0, red) * light),
        film(Math.max(0, green) * light),
        film(Math.max(0, blue) * light),
      ];
      const grey = r * 0.25 + g * 0.65 + b * 0.1;
      for (let part = 0; part < 3; part++) {
        const rich = grey + ((part === 0 ? r : part === 1 ? g : b) - grey) * saturation;
        const bent = contrast === 1 ? rich : 0.18 * (Math.max(0, rich) / 0.18) ** contrast;
        const tinted = bent * (lights[part] as number) + (shadows[part] as number) * (1 - bent);
        data[at + part] = clamp(tinted * (1 + speck * 3) + speck * 0.08) * cover;
      }
    }
  return picture;
}

import { blur } from './blur.ts';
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

/** Adds the glow around bright places, or as much of it as `open` lets through. */
export function glow(picture: Picture, strength: number, open?: Float32Array): void {
  if (strength <= 0) return;
  const bright = picture.copy().map((at) => {
    const light = Math.max(at[0], at[1], at[2]);
    const share = smooth(0.7, 1.6, light);
    return [at[0] * share, at[1] * share, at[2] * share];
  });
  const [near, far] = [blur(bright, picture.width * 0.012), blur(bright, picture.width * 0.06)];
  picture.add(open ? near.mask(open) : near, strength).add(open ? far.mask(open) : far, strength * 0.8);
}

/** The last steps of every picture: glow, exposure, color, corners and grain. It gives the set one look. */
export function finish(picture: Picture, options: Finish = {}): Picture {
  const { bloom = 0.35, exposure = 1, vignette = 0.25, grain = 0.022, saturation = 1.05, contrast = 1 } = options;
  const { shadows = [0, 0, 0], lights = [1, 1, 1] } = options;
  const { width, height } = picture;
  glow(picture, bloom);
  const random = seeded(width * 31 + height);
  return picture.map((at, x, y, cover) => {
    if (cover === 0) return at;
    const fromCenter = Math.hypot((x / width - 0.5) * 1.1, y / height - 0.5);
    const corner = 1 - vignette * smooth(0.35, 0.85, fromCenter);
    const speck = (random() + random() - 1) * grain;
    const exposed = at.map((value) => film((Math.max(0, value) / cover) * exposure * corner * 0.72));
    const grey = (exposed[0] as number) * 0.25 + (exposed[1] as number) * 0.65 + (exposed[2] as number) * 0.1;
    const out = exposed.map((value, part) => {
      const rich = grey + (value - grey) * saturation;
      const bent = contrast === 1 ? rich : 0.18 * (Math.max(0, rich) / 0.18) ** contrast;
      const tinted = bent * (lights[part] as number) + (shadows[part] as number) * (1 - bent);
      return clamp(tinted * (1 + speck * 3) + speck * 0.08) * cover;
    });
    return out as unknown as Color;
  });
}

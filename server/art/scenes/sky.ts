import { type Color, clamp, gradient, mix, plus, scale, smooth } from '../kit/color.ts';
import { clouds, noise } from '../kit/random.ts';

/**
 * The color of the sky: across from the middle, up from the horizon, both in heights of the picture. `bare` leaves out
 * stars and all that shines by itself.
 */
export type Sky = (across: number, up: number, bare?: boolean) => Color;

export interface Sun {
  across: number;
  up: number;
  color: Color;
  /** Radius of the disc. */
  size: number;
  /** How far its light spreads in the air. */
  halo?: number;
}

export interface CloudCover {
  /** 0 is a clear sky, 1 a closed one. */
  amount: number;
  lit: Color;
  shade: Color;
  seed?: number;
  size?: number;
  /** How far they have drifted. */
  drift?: number;
  /** Long streaks, high up. */
  streaks?: boolean;
}

export interface SkyOptions {
  /** Colors from the horizon, 0, upwards. */
  colors: readonly (readonly [up: number, color: Color])[];
  sun?: Sun;
  clouds?: CloudCover[];
  /** How many stars there are. */
  stars?: number;
  extra?: (across: number, up: number, color: Color) => Color;
}

function starlight(across: number, up: number, amount: number): number {
  const grid = 90;
  const [x, y] = [across * grid, up * grid];
  const [left, top] = [Math.floor(x), Math.floor(y)];
  const chance = noise(left, top, 91);
  if (chance > amount * 0.35) return 0;
  const far = Math.hypot(x - left - 0.2 - 0.6 * noise(left, top, 92), y - top - 0.2 - 0.6 * noise(left, top, 93));
  const bright = noise(left, top, 94) ** 5;
  return Math.exp(-((far / (0.05 + 0.09 * bright)) ** 2)) * (0.25 + 3 * bright);
}

export function makeSky({ colors, sun, clouds: covers = [], stars = 0, extra }: SkyOptions): Sky {
  return (across, up, bare) => {
    let found = gradient(colors, up);
    if (stars > 0 && !bare) found = plus(found, scale([0.85, 0.92, 1.05], starlight(across, up, stars)));
    let halo = 0;
    if (sun) {
      const far = Math.hypot(across - sun.across, up - sun.up);
      const spread = sun.halo ?? 0.25;
      halo = Math.exp(-far / spread) * 0.55 + Math.exp(-far / (spread * 0.28)) * 0.7;
      found = plus(found, scale(sun.color, halo * 0.35 + 6 * smooth(sun.size * 1.08, sun.size * 0.94, far)));
    }
    if (extra && !bare) found = extra(across, up, found);
    for (const cover of covers) {
      const { amount, lit, shade, seed = 0, size = 1, drift = 0 } = cover;
      // Seen from below, clouds lie closer together towards the horizon.
      const depth = 1 / (up + 0.12);
      const x = (across * depth * (cover.streaks ? 0.55 : 1.1)) / size + drift + seed * 13.7;
      const y = (depth * (cover.streaks ? 2.6 : 1.5)) / size;
      const thick = clouds(x, y, seed + drift * 0.3, 6);
      const dense = smooth(1 - amount - 0.1, 1 - amount + 0.22, thick + 0.12);
      if (dense <= 0) continue;
      const towardsSun = sun ? 0.12 * Math.tanh((sun.across - across) * 4) : 0.1;
      const behind = clouds(x + towardsSun, y - 0.16, seed + drift * 0.3, 4);
      const light = clamp(0.5 + (thick - behind) * 3.2 + halo * 0.7);
      const body = plus(mix(shade, lit, light), scale(sun?.color ?? lit, halo * 0.5 * (1 - dense)));
      found = mix(found, body, dense * smooth(0, 0.06, up) * 0.94);
    }
    return found;
  };
}

/** Curtains of northern light. */
export function aurora(
  time = 0,
  strength = 1,
  low = '#3dffb0',
  high = '#8a4bff',
  read = (_: string): Color => [0, 0, 0],
) {
  const [green, violet] = [read(low), read(high)];
  return (across: number, up: number, color: Color): Color => {
    let found = color;
    for (let curtain = 0; curtain < 3; curtain++) {
      const sway = clouds(across * 1.3 + curtain * 5, time * 0.25 + curtain, 40, 3) - 0.5;
      const foot = 0.24 + curtain * 0.13 + sway * 0.62;
      const above = up - foot;
      if (above < -0.05) continue;
      const rays = 0.3 + 0.7 * noise(across * 34 + sway * 22, time * 0.8 + curtain * 9, 5);
      const fall = above < 0 ? smooth(-0.05, 0, above) : Math.exp(-above / (0.1 + 0.12 * rays));
      const tint = mix(green, violet, smooth(0.02, 0.3, above));
      found = plus(found, scale(tint, fall * rays * strength * (0.8 - curtain * 0.18)));
    }
    return found;
  };
}

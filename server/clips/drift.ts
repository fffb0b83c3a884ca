import { seeded } from '../art/kit/random.ts';
import { frame } from './frame.ts';

/** Points of light that drift through the air before the camera. */
export interface Drift {
  count: number;
  color: readonly [red: number, green: number, blue: number];
  /** Radius of the nearest, in pixels. */
  size: number;
  /** Heights and widths of the frame that the nearest travel in a second. */
  fall: number;
  drift: number;
  /** Drops of rain are longer than wide. */
  long?: number;
}

const wrap = (value: number) => value - Math.floor(value);

/** A part of the frame, in pixels. */
export interface Edges {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
const whole: Edges = { left: 0, top: 0, right: frame.width, bottom: frame.height };

export const drifts = {
  snow: { count: 300, color: [1, 1, 1], size: 17, fall: 0.2, drift: 0.05 },
  rain: { count: 300, color: [0.75, 0.85, 1], size: 3.6, fall: 1.7, drift: 0.03, long: 24 },
  bubbles: { count: 70, color: [0.8, 1, 1], size: 14, fall: -0.12, drift: 0.01 },
  dust: { count: 60, color: [1, 0.92, 0.66], size: 9, fall: -0.02, drift: 0.03 },
} as const satisfies Record<string, Drift>;

/** Draws the drifting lights of a moment, in seconds, over a frame. */
export function drawDrift(
  { count, color, size, fall, drift, long = 1 }: Drift,
  time: number,
  into: Int32Array,
  within: Edges = whole,
): void {
  const random = seeded(count);
  for (let index = 0; index < count; index++) {
    const near = random() ** 2.5;
    const speed = 0.25 + 0.75 * near;
    const sway = 0.008 * Math.sin(time * (1 + random()) + index);
    const x = (wrap(random() + time * drift * speed + sway) * 1.1 - 0.05) * frame.width;
    const y = (wrap(random() + time * fall * speed) * 1.1 - 0.05) * frame.height;
    // The nearest are out of focus: larger, but no brighter.
    drawLight(x, y, size * (0.15 + 0.85 * near), long, color, 0.75 - 0.5 * near, into, within);
  }
}

function drawLight(
  x: number,
  y: number,
  radius: number,
  long: number,
  color: Drift['color'],
  strength: number,
  into: Int32Array,
  { left, top, right, bottom }: Edges,
): void {
  const tall = radius * long;
  for (let row = Math.max(top, Math.ceil(y - tall)); row < Math.min(bottom, y + tall); row++) {
    for (let column = Math.max(left, Math.ceil(x - radius)); column < Math.min(right, x + radius); column++) {
      const far = ((column - x) / radius) ** 2 + ((row - y) / tall) ** 2;
      if (far >= 1) continue;
      const light = (1 - far) ** 1.5 * strength;
      const at = row * frame.width + column;
      const old = into[at] as number;
      let lit = 0xff;
      for (const part of [2, 1, 0] as const) {
        const value = (old >>> (8 * part)) & 255;
        lit = (lit << 8) | Math.round(value + (255 - value) * light * color[part]);
      }
      into[at] = lit;
    }
  }
}

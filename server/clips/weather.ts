import { seeded } from '../art/kit/random.ts';
import { frame } from './frame.ts';

/** What drifts through the air before the camera. */
export interface Weather {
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

/** Draws the drifting lights of a moment, in seconds, over a frame. */
export function drawWeather({ count, color, size, fall, drift, long = 1 }: Weather, time: number, into: Int32Array) {
  const random = seeded(count);
  for (let index = 0; index < count; index++) {
    const near = random() ** 2.5;
    const speed = 0.25 + 0.75 * near;
    const sway = 0.008 * Math.sin(time * (1 + random()) + index);
    const x = (wrap(random() + time * drift * speed + sway) * 1.1 - 0.05) * frame.width;
    const y = (wrap(random() + time * fall * speed) * 1.1 - 0.05) * frame.height;
    // The nearest are out of focus: larger, but no brighter.
    drawLight(x, y, size * (0.15 + 0.85 * near), long, color, 0.75 - 0.5 * near, into);
  }
}

function drawLight(
  x: number,
  y: number,
  radius: number,
  long: number,
  color: Weather['color'],
  strength: number,
  into: Int32Array,
): void {
  const tall = radius * long;
  for (let row = Math.max(0, Math.ceil(y - tall)); row < Math.min(frame.height, y + tall); row++) {
    for (let column = Math.max(0, Math.ceil(x - radius)); column < Math.min(frame.width, x + radius); column++) {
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

/*
 * Paints each pixel on its own, in one of two ways. Below the fixed horizon it draws a grid in
 * perspective; above it, sky, sun, ridge and stars are laid on in that order, each over the last.
 */
import { color, gradient, mix, plus, scale, smooth } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { clouds, noise } from '../kit/random.ts';

const horizon = 0.64;

const sky = [
  [0, color('#0d0630')],
  [0.35, color('#3a0f6a')],
  [0.55, color('#b02a8a')],
  [0.64, color('#ff7a6a')],
] as const;
const sun = [
  [0.14, color('#fff07a')],
  [0.42, color('#ff9a3d')],
  [0.62, color('#ff2f8a')],
] as const;

/** A striped sun over a grid that runs to the horizon. */
export function gridSunset(size: Size): Picture {
  const { width, height } = size;
  const [line, halo] = [color('#ff3dd0'), color('#ff2f8a')];
  return Picture.paint(size, (x, y) => {
    const [u, v] = [x / width - 0.5, y / height];
    if (v > horizon) {
      // Depth runs from about 2.7 at the bottom edge to 83 at the horizon, where 0.012 prevents a
      // division by zero.
      const depth = 1 / (v - horizon + 0.012);
      const near = (value: number, wide: number) => smooth(wide, 0, Math.abs(value - Math.round(value)));
      // Lines widen with depth because neighboring pixels lie further apart there.
      const grid = Math.max(near(u * depth * 0.55, 0.006 * depth ** 0.75), near(depth * 0.34, 0.0045 * depth ** 1.15));
      return plus(
        mix(color('#2a0a4a'), color('#0c0420'), (v - horizon) * 3),
        scale(line, grid * 2.2 * smooth(70, 8, depth)),
      );
    }
    let found = gradient(sky, v);
    const [sx, sy] = [u * width, (v - 0.4) * height];
    const far = Math.hypot(sx, sy) / (width * 0.4);
    const band = (v - 0.36) / 0.27;
    // Seven stripes cross the band; the gap in each grows downwards, from 12 to 54 percent.
    const gap = band > 0 && (band * 7) % 1 < 0.12 + 0.42 * band;
    if (far < 1 && !gap) found = scale(gradient(sun, v), 1.35 * smooth(1, 0.985, far) + 0.2);
    else found = plus(found, scale(halo, 0.55 * Math.exp(-Math.max(0, far - 1) * 5)));
    // The ridge is flat near the middle, which leaves the sun free.
    const ridge = horizon - 0.1 * clouds(u * 9 + 4, 1, 3, 4) * smooth(0.12, 0.5, Math.abs(u)) * 1.7;
    if (v > ridge)
      found = mix(
        color('#1a0838'),
        color('#4a1a8a'),
        smooth(0, 0.012, 0.012 - (v - ridge)) + 0.3 * ((v - ridge) / 0.1),
      );
    const star = noise(Math.floor(x / 3), Math.floor(y / 3), 9);
    return star > 0.994 && v < 0.4 ? plus(found, [0.8, 0.8, 1]) : found;
  });
}

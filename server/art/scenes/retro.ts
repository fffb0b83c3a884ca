import { color, gradient, mix, plus, scale, smooth } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { clouds, noise } from '../kit/random.ts';

const horizon = 0.64;

interface Tints {
  /** From the top down to the horizon. */
  sky: readonly [string, string, string, string];
  sun: readonly [string, string, string];
  grid: string;
}
const pink: Tints = {
  sky: ['#0d0630', '#3a0f6a', '#b02a8a', '#ff7a6a'],
  sun: ['#fff07a', '#ff9a3d', '#ff2f8a'],
  grid: '#ff3dd0',
};

/** A striped sun over a grid that runs to the horizon. */
export function gridSunset(size: Size, tints = pink): Picture {
  const { width, height } = size;
  const at = (places: readonly number[], hexes: readonly string[]) =>
    hexes.map((hex, index) => [places[index] as number, color(hex)] as const);
  const [sky, sun, line] = [at([0, 0.35, 0.55, 0.64], tints.sky), at([0.14, 0.42, 0.62], tints.sun), color(tints.grid)];
  const halo = color(tints.sun[2]);
  return Picture.paint(size, (x, y) => {
    const [u, v] = [x / width - 0.5, y / height];
    if (v > horizon) {
      const depth = 1 / (v - horizon + 0.012);
      const near = (value: number, wide: number) => smooth(wide, 0, Math.abs(value - Math.round(value)));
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
    const gap = band > 0 && (band * 7) % 1 < 0.12 + 0.42 * band;
    if (far < 1 && !gap) found = scale(gradient(sun, v), 1.35 * smooth(1, 0.985, far) + 0.2);
    else found = plus(found, scale(halo, 0.55 * Math.exp(-Math.max(0, far - 1) * 5)));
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

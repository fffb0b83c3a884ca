import { type Color, color, gradient, plus, scale, smooth } from '../kit/color.ts';
import { clouds, noise } from '../kit/random.ts';

/** The net of light that waves throw on what is under water. */
export function caustic(x: number, y: number, time = 0): number {
  const [u, v] = [x / 46 + 1.5 * noise(x / 70 + time, y / 70, 3), y / 46 + 1.5 * noise(x / 70, y / 70 + time, 4)];
  return smooth(0.1, 0, Math.abs(noise(u, v, 5) - 0.5)) * 0.8;
}

/** The color of the sea at a place, in shares of the picture, with shafts of light. */
export function water(u: number, v: number, time = 0, aspect = 1.5): Color {
  const base = gradient(
    [
      [0, color('#5fe0e0', 0.95)],
      [0.22, color('#1f9cc0', 0.8)],
      [0.6, color('#0b4a8a', 0.6)],
      [1, color('#05183e', 0.6)],
    ],
    v,
  );
  const turn = Math.atan2(u - 0.62, (v + 0.35) * aspect);
  const shaft = noise(turn * 15 + time * 0.5, time * 0.4, 2) * noise(turn * 34 - time * 0.35, 1 + time * 0.3, 3);
  const surface = smooth(0.12, 0, v) * smooth(0.4, 0.7, clouds(u * 8, v * 40 + time, 4 + time * 0.5, 4));
  return plus(
    plus(base, scale(color('#9ff5f0'), 1.5 * shaft * smooth(0.95, 0, v) ** 1.4)),
    scale([0.8, 1, 1], surface * 0.8),
  );
}

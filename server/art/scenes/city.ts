/*
 * Paints a night street by sending one ray per pixel from the viewer's eye. `look` walks the
 * blocks from near to far and returns the color and distance of the first sign or wall it meets,
 * or the sky. If the ground is nearer, the ray is mirrored and looked up again, then added to the
 * asphalt. `air` finally fades everything into haze by distance. All detail comes from noise at
 * fixed places, so nothing is stored between pixels.
 */
import { type Color, color, gradient, mix, plus, scale, smooth } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { clouds, noise } from '../kit/random.ts';

export interface City {
  seed: number;
  /** Colors of the signs. */
  signs: readonly string[];
  haze: Color;
  sky: readonly (readonly [up: number, color: Color])[];
  /** How far one has walked down the street. */
  walked?: number;
  horizon?: number;
  /** How much the street shines, from 0 to 1. */
  wet?: number;
  time?: number;
}

const blockLength = 2.6;

/** A street between towers at night, with lit windows and signs, mirrored on the wet ground. */
export function paintCity(size: Size, city: City): Picture {
  const { width, height } = size;
  const { seed, haze, walked = 0, horizon = 0.52, wet = 1, time = 0 } = city;
  const signs = city.signs.map((hex) => color(hex, 2.6));
  const eye = 0.62;
  // Gives one value per block, side and purpose. The last number separates the purposes, so a new
  // feature needs an unused one or it will vary in step with another.
  const pick = (...place: [number, number, number]) => noise(place[0] * 3 + seed, place[1] * 7, place[2]);

  const facade = (block: number, side: number, along: number, up: number, far: number): Color => {
    const storey = 0.34;
    const bay = 0.3 + 0.12 * pick(block, side, 31);
    const [column, row] = [Math.floor(along / bay), Math.floor(up / storey)];
    const [u, v] = [along / bay - column, up / storey - row];
    const wall = scale(haze, 0.05 + 0.07 * pick(block, side, 32));
    if (up < storey * 1.15) {
      // Shops on the ground floor light the pavement.
      const glow = signs[Math.floor(pick(block, column >> 2, 33) * signs.length)] ?? haze;
      const pane = smooth(0, 0.06, u) * smooth(1, 0.94, u) * smooth(0.1, 0.2, v) * smooth(1.1, 0.9, v);
      return plus(
        wall,
        scale(mix(glow, color('#ffd9a0', 1.4), 0.6), 0.55 * pane * (0.5 + 0.5 * noise(along * 9, up * 9, 5))),
      );
    }
    const chance = noise(column * 1.7 + block * 31, row * 2.3 + side * 17, 34);
    const frame = smooth(0.14, 0.2, u) * smooth(0.86, 0.8, u) * smooth(0.16, 0.22, v) * smooth(0.84, 0.78, v);
    // Only the first component matters here. From distance 9 to 30 the window frame fades to an
    // even 0.45, since such small windows would otherwise break into noise.
    const sharp = mix([frame, 0, 0], [0.45, 0, 0], smooth(9, 30, far))[0];
    if (chance < 0.56) return plus(wall, scale(haze, 0.1 * sharp));
    const warm = noise(column + block * 5, row, 35) > 0.35 ? color('#ffc783') : color('#9fd2ff');
    return plus(wall, scale(warm, sharp * (0.25 + 1.1 * (chance - 0.5))));
  };

  const look = (dx: number, dy: number, up: number): { color: Color; far: number } => {
    // Starts with the block beside the viewer: with `walked` at 6 that is block 2, which begins at
    // -0.8. The first hit returns at once, so the blocks must run from near to far.
    const first = Math.floor(walked / blockLength);
    for (let block = first; block < first + 22; block++) {
      const from = block * blockLength - walked;
      for (const side of dx < 0 ? [0] : [1]) {
        const sign = side === 0 ? -1 : 1;
        const edge = 1.35 + 0.5 * pick(block, side, 11);
        const top = 2.4 + 7 * pick(block, side, 12) ** 1.6;
        // A sign that stands out from the wall.
        const at = from + blockLength * (0.25 + 0.5 * pick(block, side, 13));
        if (at > 0.5) {
          const [x, y] = [dx * at * sign, up + dy * at];
          const [reach, low, tall] = [
            0.34 + 0.2 * pick(block, side, 14),
            0.75 + 0.9 * pick(block, side, 15),
            0.7 + 1.3 * pick(block, side, 16),
          ];
          // `u` runs from the wall, 0, out towards the street, 1. `x` is positive on either side
          // thanks to `sign`.
          const [u, v] = [(edge - x) / reach, (y - low) / tall];
          if (u > 0 && u < 1 && v > 0 && v < 1) {
            const tint = signs[Math.floor(pick(block, side, 17) * signs.length * 0.999)] ?? haze;
            const rows = Math.max(2, Math.round(tall / reach));
            const cell = v * rows - Math.floor(v * rows);
            const stroke =
              noise(Math.floor(u * 5) + block * 9, Math.floor(v * rows * 5) + side * 5, 18) > 0.5 ? 1 : 0.12;
            const glyph = cell > 0.14 && cell < 0.86 && u > 0.18 && u < 0.82 ? stroke : 0.1;
            const border = u < 0.07 || u > 0.93 || v < 0.025 || v > 0.975 ? 1.2 : 0;
            // A flickering sign jumps between full brightness and 0.2 of it.
            const flicker = pick(block, side, 19) > 0.85 ? 0.6 + 0.4 * Math.sign(Math.sin(time * 40) + 0.6) : 1;
            return { color: scale(tint, (0.16 + Math.max(glyph, border)) * flicker), far: at };
          }
        }
        const front = Math.max(0.01, from);
        // At the depth where the block begins, the ray is already beyond its wall line, so it
        // meets the front face. This needs `from` above 0, as the block beside the viewer has its
        // front behind them.
        if (Math.abs(dx) * front > edge && from > 0 && up + dy * from < top) {
          return { color: facade(block, side, Math.abs(dx) * from - edge, up + dy * from, from), far: from };
        }
        // Depth at which the ray reaches the side wall: an edge at 1.5 and a slope of 0.5 meet at
        // 3. The lower limit avoids dividing by zero straight ahead.
        const hit = edge / Math.max(1e-4, Math.abs(dx));
        if (hit > front && hit < from + blockLength && up + dy * hit < top) {
          return { color: facade(block, side, hit - from, up + dy * hit, hit), far: hit };
        }
      }
    }
    return { color: gradient(city.sky, Math.max(0, dy)), far: 60 };
  };

  // Haze never hides a thing fully; at distance 20 it takes about 58 percent.
  const air = ({ color: seen, far }: { color: Color; far: number }) =>
    mix(seen, haze, 0.92 * (1 - Math.exp(-far / 20)));
  return Picture.paint(size, (x, y) => {
    const dx = (x + 0.5 - width / 2) / height / 0.8;
    const dy = (horizon - (y + 0.5) / height) / 0.8;
    // With the eye at 0.62, a slope of -0.1 meets the ground at 6.2. At or above the horizon the
    // distance is infinite, so the ground code below is never reached.
    const toGround = dy < 0 ? eye / -dy : Number.POSITIVE_INFINITY;
    const above = look(dx, dy, eye);
    if (above.far < toGround) return air(above);
    // Adding `walked` fixes puddles and grain to the street instead of to the viewer.
    const [gx, gz] = [dx * toGround, toGround + walked];
    const puddle = smooth(0.42, 0.6, clouds(gx * 1.3, gz * 0.9, 3, 4));
    const rough = (1 - puddle) * 0.09 + 0.012;
    const ripple = noise(gx * 16, gz * 9 + time * 4, 4) - 0.5;
    const spread = noise(x * 0.9, y * 3.1, 6) - 0.5;
    // The reflection looks up from height 0 with the slope reversed. Dry ground is rougher, 0.102
    // against 0.012 in a puddle, and so blurs it more.
    const mirrored = look(
      dx + ripple * rough * 0.5 + spread * rough * 0.4,
      -dy * (1 + spread * rough * 8) + ripple * rough,
      0,
    );
    const asphalt = scale(haze, 0.05 + 0.05 * noise(gx * 30, gz * 30, 9));
    const shine = wet * (0.3 + 0.55 * puddle) * (0.45 + 0.55 * smooth(0.9, 0, -dy));
    return air({ color: plus(asphalt, scale(air(mirrored), shine)), far: toGround });
  });
}

/*
 * Paints a bank of clouds by stamping many ragged balls into three buffers: depth, light and
 * cover. `puff` keeps the surface nearest the viewer at each pixel, and a last pass turns the
 * buffers into colors and fills the area under the heaps. Random numbers are drawn in a fixed
 * order, so a bank keeps its shape while `shift` moves it.
 */
import { type Color, mix, scale, smooth } from '../kit/color.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { noise, seeded } from '../kit/random.ts';

export interface Bank {
  seed: number;
  /** The upper edge of the bank, in heights of the picture. */
  top: number;
  /** Size of its largest heaps, in widths of the picture. */
  heap: number;
  lit: Color;
  shade: Color;
  sun: readonly [x: number, y: number, z: number];
  /** How far it has drifted, in widths. */
  shift?: number;
  /** How much its edge rises and falls. */
  swell?: number;
}

/** A bank of heaped clouds: round heaps on round heaps, each with its own light and shade. */
export function cloudBank(size: Size, bank: Bank): Picture {
  const { width, height } = size;
  const { seed, top, heap, sun, shift = 0, swell = 0.12 } = bank;
  const random = seeded(seed);
  const picture = new Picture(width, height);
  const depth = new Float32Array(width * height).fill(-1e9);
  const facing = new Float32Array(width * height);
  const cover = new Float32Array(width * height);
  // The sun is brought to length 1 so that only its direction counts; it must not be all zeros.
  const length = Math.hypot(...sun);
  const [sx, sy, sz] = sun.map((value) => value / length) as [number, number, number];

  const puff = (cx: number, cy: number, cz: number, r: number) => {
    for (let y = Math.max(0, Math.floor(cy - r)); y < Math.min(height, cy + r); y++) {
      for (let x = Math.max(0, Math.floor(cx - r)); x < Math.min(width, cx + r); x++) {
        // Ragged rather than round.
        const rough =
          r *
          (0.8 +
            0.3 * noise(((x - cx) / r) * 3.1 + cx, ((y - cy) / r) * 3.1, seed) +
            0.12 * noise(((x - cx) / r) * 9 + cx, ((y - cy) / r) * 9, seed + 1));
        const [u, v] = [(x - cx) / rough, (y - cy) / rough];
        // What is left of the unit circle, 0 at the rim and 1 in the middle; its root is the
        // height of the ball there.
        const rest = 1 - u * u - v * v;
        if (rest <= 0) continue;
        const rise = Math.sqrt(rest);
        const at = y * width + x;
        cover[at] = Math.max(cover[at] as number, smooth(0, 0.22, rest));
        const z = cz + rise * r;
        if (z <= (depth[at] as number)) continue;
        // A surface that is only a little nearer is blended over 12 units of depth, which softens
        // the creases between balls.
        const share = smooth(0, 12, z - (depth[at] as number));
        depth[at] = z;
        facing[at] = (facing[at] as number) * (1 - share) + (u * sx + v * sy + rise * sz) * share;
      }
    }
  };

  const r = heap * width;
  const count = Math.ceil(1.9 / heap) + 4;
  for (let tower = 0; tower < count; tower++) {
    // The double remainder also wraps a negative shift. Places run from -0.5 to 1.5 widths, so
    // towers wrap around outside the picture: tower 0 at shift -0.2 lands at 1.3.
    const place = ((((tower / count + shift * 0.5) % 1) + 1) % 1) * 2 - 0.5;
    const tall = random();
    const [cx, cy] = [place * width, (top + swell * (1 - tall)) * height + r];
    puff(cx, cy, 0, r * (0.9 + 0.3 * tall));
    for (let small = 0; small < 16; small++) {
      // Angles cover nearly the upper half circle, as y grows downwards, so the small heaps sit on
      // top.
      const turn = -Math.PI * (0.04 + 0.92 * random());
      const far = 0.7 + 0.45 * random();
      puff(
        cx + Math.cos(turn) * r * far,
        cy + Math.sin(turn) * r * far,
        r * 0.3 * random(),
        r * (0.2 + 0.32 * random()),
      );
    }
    for (let low = 0; low < 9; low++)
      puff(
        cx + (random() - 0.5) * r * 2.4,
        cy + r * (0.3 + 0.9 * random()),
        r * 0.5 * random(),
        r * (0.3 + 0.35 * random()),
      );
  }

  for (let at = 0; at < cover.length; at++) {
    const y = Math.floor(at / width) / height;
    const below = smooth(top + swell + heap * 0.9, top + swell + heap * 1.6, y);
    const solid = Math.max(cover[at] as number, below);
    if (solid <= 0) continue;
    const light = smooth(-0.15, 1, facing[at] as number) * (1 - 0.5 * smooth(top, top + 0.4, y));
    const found = scale(mix(bank.shade, bank.lit, light), 0.96 + 0.08 * noise((at % width) / 30, y * 30, 4));
    // Colors are stored already multiplied by the cover.
    picture.data.set([found[0] * solid, found[1] * solid, found[2] * solid, solid], at * 4);
  }
  return picture;
}

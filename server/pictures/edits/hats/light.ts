import { clamp, linearOfByte } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { levels } from '../../base/tone.ts';
import { unit, type Vector } from './head.ts';

/** The light on a face, as the head sees it. */
export interface HeadLight {
  /** Where most of it comes from. */
  from: Vector;
  /** What of it comes from there, and what from everywhere. */
  key: number;
  around: number;
  colour: readonly [number, number, number];
  /** 0 for the light of a cloudy sky, 1 for that of a lamp. */
  harsh: number;
}

/** Points of the mesh on calm skin, and which way the skin looks there: aside and up. */
const skin: readonly (readonly [at: number, aside: number, up: number])[] = [
  [50, -0.6, 0],
  [280, 0.6, 0],
  [205, -0.5, -0.25],
  [425, 0.5, -0.25],
  [101, -0.4, 0.05],
  [330, 0.4, 0.05],
  [117, -0.6, 0.1],
  [346, 0.6, 0.1],
  [187, -0.7, -0.25],
  [411, 0.7, -0.25],
  [123, -0.8, 0],
  [352, 0.8, 0],
  [151, 0, 0.4],
  [108, -0.2, 0.4],
  [337, 0.2, 0.4],
  [69, -0.4, 0.4],
  [299, 0.4, 0.4],
  [199, 0, -0.5],
  [195, 0, 0.3],
];

/** Skin in plain light, whatever its tone: how much more red than green, and green than blue it has. */
const usualSkin = [1.42, 1.36] as const;

export function lightOn(photo: Photo, { points, left, right }: Face): HeadLight {
  const { data, width, height } = photo;
  const radius = Math.max(1, Math.round((right - left) / 50));
  const found = skin.map(([at, aside, up]) => {
    const [px, py] = points[at] as Point;
    const sum: [number, number, number] = [0, 0, 0];
    let count = 1e-6;
    for (let y = Math.round(py) - radius; y <= py + radius; y++)
      for (let x = Math.round(px) - radius; x <= px + radius; x++) {
        if (x < 0 || y < 0 || x >= width || y >= height) continue;
        for (let part = 0; part < 3; part++)
          sum[part] = (sum[part] as number) + (linearOfByte[data[(y * width + x) * 3 + part] as number] as number);
        count++;
      }
    const colour = sum.map((value) => value / count) as [number, number, number];
    return { colour, aside, up, light: 0.25 * colour[0] + 0.65 * colour[1] + 0.1 * colour[2] };
  });
  const sorted = found.map(({ light }) => light).sort((a, b) => a - b);
  const middle = (sorted[sorted.length >> 1] as number) + 1e-3;
  let [side, weight] = [0, 0];
  for (const { aside, light } of found) {
    side += aside * clamp(light / middle, 0.2, 2.2);
    weight += aside * aside;
  }
  const slope = side / weight;
  const bright = found.filter(({ light }) => light >= (sorted[Math.floor(sorted.length * 0.6)] as number));
  const mean = [0, 1, 2].map(
    (part) => bright.reduce((sum, { colour }) => sum + (colour[part] as number), 0) / bright.length,
  ) as [number, number, number];
  // How bright a face seems goes half by its tone.
  const level = 0.25 * mean[0] + 0.65 * mean[1] + 0.1 * mean[2];
  const [white] = levels(photo, [0.97]) as [number];
  const dim = clamp(((linearOfByte[Math.round(white)] as number) / 0.65) ** 0.4, 0.6, 1);
  const strength = clamp(1.15 * (level / 0.42) ** 0.45, 0.25, 1.25) * dim;
  const red = clamp((mean[0] / (mean[1] + 1e-3) / usualSkin[0]) ** 0.5, 0.7, 1.35);
  const blue = clamp(((mean[2] / (mean[1] + 1e-3)) * usualSkin[1]) ** 0.5, 0.6, 1.5);
  const harsh = clamp(Math.abs(slope) * 1.1, 0.25, 0.8);
  return {
    // Even soft light has a side.
    from: unit([(slope < 0 ? -1 : 1) * clamp(Math.abs(slope) * 1.8, 0.4, 1.3), 0.8, 0.9]),
    key: strength * (0.78 + 0.45 * harsh),
    around: strength * (0.38 - 0.2 * harsh),
    colour: [red, 1, blue],
    harsh: (harsh - 0.25) / 0.55,
  };
}

import { clamp, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import type { Face } from '../base/faces.ts';
import type { People } from '../places/frame.ts';
import { handsOf } from '../places/hands.ts';

export interface Candle {
  /** Where the wick is, in shares of the picture. */
  x: number;
  y: number;
  /** 1 is as large as a finger is wide, near the lens. */
  size: number;
}

/** So many candles along the lower edge, the nearest at the sides. */
export function candlesAcross(count: number, seed: number): Candle[] {
  const random = seeded(seed);
  return Array.from({ length: count }, (_, at) => {
    const x = (at + 0.5) / count;
    const aside = Math.abs(x - 0.5) * 2;
    const size = clamp(7 / count, 0.3, 1) * (0.7 + 0.45 * aside + 0.15 * random());
    return { x: x + ((random() - 0.5) * 0.4) / count, y: 0.93 - 0.1 * aside - 0.06 * random(), size };
  });
}

/** Those that burn below people's chins, and before no hand. */
export async function clearOf(people: People | undefined, candles: readonly Candle[]): Promise<readonly Candle[]> {
  if (!people?.faces.length) return candles;
  const { width, height } = people.photo;
  const hands = await handsOf(people);
  return candles.filter(({ x, y, size }) => {
    const [middle, flame] = [x * width, (y - 0.08 * size) * height];
    const isNear = ({ left, right, top, bottom }: Face) => {
      const tall = bottom - top;
      return middle > left - tall * 0.2 && middle < right + tall * 0.2 && flame < bottom + tall * 0.3;
    };
    if (people.faces.some(isNear)) return false;
    const half = 0.04 * size * height;
    for (let v = Math.max(0, Math.round(flame)); v < height; v += 6)
      for (let u = Math.max(0, Math.round(middle - half)); u < Math.min(width, middle + half); u += 6)
        if ((hands[v * width + u] as number) > 0.3) return false;
    return true;
  });
}

const stick = ({ x, y, size }: Candle) => {
  const [cx, cy, wide] = [x * 640, y * 960, 48 * size];
  return `<rect x="${cx - wide / 2}" y="${cy}" width="${wide}" height="400" rx="7" fill="#f0cfa0"/>
    <rect x="${cx + wide / 12}" y="${cy}" width="${wide * 0.42}" height="400" rx="7" fill="#a86a3c"/>
    <ellipse cx="${cx}" cy="${cy + 3}" rx="${wide / 2}" ry="${wide / 6}" fill="#ffe7ba"/>`;
};

/** Burning candles before the people, with the light around their flames. */
export async function burning(size: Size, candles: readonly Candle[]): Promise<Picture> {
  const { width, height } = size;
  const picture = await Picture.fromSvg(candles.map(stick).join(''), size, '0 0 640 960');
  const unit = height / 960;
  for (const { x, y, size: k } of candles) {
    const [cx, cy, reach] = [x * width, y * height, 260 * k * unit];
    for (let row = Math.max(0, Math.floor(cy - reach)); row < Math.min(height, cy + reach); row++) {
      for (let column = Math.max(0, Math.floor(cx - reach)); column < Math.min(width, cx + reach); column++) {
        const [across, up] = [(column - cx) / unit, (cy - row) / unit];
        const tall = 74 * k;
        const wide = 13 * k * Math.sin(Math.PI * clamp(up / tall) ** 0.62);
        const core = up > 0 && up < tall ? smooth(wide, wide * 0.4, Math.abs(across)) : 0;
        const glow = k * Math.exp(-Math.hypot(across, up - tall * 0.4) / (52 * k));
        const at = (row * width + column) * 4;
        picture.data[at] = (picture.data[at] as number) + 3.4 * core + 1.1 * glow;
        picture.data[at + 1] = (picture.data[at + 1] as number) + 2.3 * core + 0.5 * glow;
        picture.data[at + 2] = (picture.data[at + 2] as number) + 0.9 * core + 0.13 * glow;
      }
    }
  }
  return picture;
}

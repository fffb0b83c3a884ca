import { clamp, color, smooth } from '../../art/kit/color.ts';
import { beforeFilm } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';

/** How far from the nearest bar of a window, in panes. */
const fromBar = (at: number) => Math.abs(at - Math.round(at));

/** A painted wall, in the light of a lamp on one side or of a window with bars. */
export function wallOf(hex: string, size: Size, side: number, hasBars: boolean): Picture {
  const paint = color(hex);
  const { width, height } = size;
  return Picture.paint(size, (across, down) => {
    const [x, y] = [side > 0 ? across / width : 1 - across / width, down / height];
    const sun =
      smooth(0.03, 0.1, fromBar((x + 0.3 * y) * 2.2)) * smooth(0.03, 0.1, fromBar((y - 0.25 * x + 0.2) * 1.7));
    const shade = hasBars ? 0.66 + 0.42 * sun : 1.04 - 0.42 * smooth(0.1, 1.15, Math.hypot(x - 0.8, (y - 0.3) * 0.9));
    const [red, green, blue] = paint.map((part) => beforeFilm(clamp(part * shade, 0, 0.97))) as [
      number,
      number,
      number,
    ];
    return [red, green, blue];
  });
}

/** Throws somebody's shadow on the wall behind them, away from the light. */
export function shadeWall({ width, height, data }: Picture, mask: Mask, side: number): void {
  const shade = soften(mask, width, height, width / 24);
  const aside = Math.round(side * width * 0.035);
  for (let at = 0; at < mask.length; at++) {
    const x = clamp((at % width) + aside, 0, width - 1);
    const y = Math.max(0, Math.floor(at / width) - Math.round(width * 0.02));
    const light = 1 - 0.55 * (shade[y * width + x] as number);
    for (let part = at * 4; part < at * 4 + 3; part++) data[part] = (data[part] as number) * light;
  }
}

import { clamp, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';

export interface Candle {
  /** Where the wick is, in shares of the picture. */
  x: number;
  y: number;
  /** 1 is as large as a finger is wide, near the lens. */
  size: number;
}

/** It only glows near the flame. */
const wax =
  '<linearGradient id="wax" x2="0" y2="1"><stop stop-color="#ffdcae"/><stop offset=".12" stop-color="#e0a468"/><stop offset=".42" stop-color="#3a1a0c"/></linearGradient>';
const stick = ({ x, y, size }: Candle) => {
  const [cx, cy, wide] = [x * 640, y * 960, 48 * size];
  return `<rect x="${cx - wide / 2}" y="${cy}" width="${wide}" height="700" rx="7" fill="url(#wax)"/>
    <rect x="${cx + wide / 12}" y="${cy}" width="${wide * 0.42}" height="700" rx="7" fill="#5a2a12" fill-opacity=".55"/>
    <ellipse cx="${cx}" cy="${cy + 3}" rx="${wide / 2}" ry="${wide / 6}" fill="#ffe7ba"/>`;
};

/** Burning candles, with the light around their flames. */
export async function burning(size: Size, candles: readonly Candle[]): Promise<Picture> {
  const { width, height } = size;
  const picture = await Picture.fromSvg(wax + candles.map(stick).join(''), size, '0 0 640 960');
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

/*
 * Sets a picture on a page through inPanel, then paints a carved gilt frame over the margins,
 * pixel by pixel. One height function describes the relief: differences between its neighbouring
 * values give slopes, slopes give light, and light picks a tone from dark through gold to shine.
 * Pixels within the picture stay as inPanel left them.
 */
import { clamp, smooth } from '../../art/kit/color.ts';
import { noise } from '../../art/kit/random.ts';
import type { Photo } from '../base/photo.ts';
import { ink } from './inks.ts';
import { inPanel } from './panel.ts';

/** How high the wood stands, from the picture (0) to the wall (1). */
function profile(far: number, run: number): number {
  const bead =
    far < 0.12 ? 0.35 * Math.sqrt(Math.max(0, 1 - ((far - 0.06) / 0.06) ** 2)) * (0.6 + 0.4 * Math.cos(run * 0.42)) : 0;
  const hollow = 0.55 * smooth(0.14, 0.72, far) ** 1.6;
  const leaves =
    smooth(0.2, 0.4, far) *
    smooth(0.74, 0.5, far) *
    0.16 *
    Math.cos(run * 0.13 + Math.cos(run * 0.065) * 1.6 + far * 14);
  // A half ellipse from 0.69 to 0.99; the maximum with 0 keeps the root from NaN beyond it.
  const edge = 0.42 * Math.sqrt(Math.max(0, 1 - ((far - 0.84) / 0.15) ** 2));
  return bead + hollow + leaves + edge;
}

/** A picture in a carved and gilded frame, as it hangs in a gallery. */
export async function gilded(picture: Photo, share = 0.8): Promise<Photo> {
  const { width: w, height: h } = picture;
  const unit = Math.sqrt(w * h) / 1000;
  const page = await inPanel(picture, picture, share, []);
  const [left, top] = [(w - Math.round(w * share)) / 2, (h - Math.round(h * share)) / 2];
  const wide = Math.min(left, top);
  const [dark, gold, shine] = [ink('#3d2408'), ink('#c08a2c'), ink('#ffeaa8')];
  for (let y = 0; y < h; y++) {
    for (let x = 0; x < w; x++) {
      const [dx, dy] = [Math.max(left - x, x - (w - 1 - left)), Math.max(top - y, y - (h - 1 - top))];
      // Both margins are scaled to the narrower one, so the sides meet in corner mitres. At 1000
      // by 500 and a share of 0.8 they are 100 and 50: 50 pixels into the left one count as 25. A
      // share must stay below 1, since the margins are divisors.
      const far = Math.max((dx * wide) / left, (dy * wide) / top);
      if (far <= 0) continue;
      const isUpright = (dx * wide) / left > (dy * wide) / top;
      const run = (isUpright ? y - h / 2 : x - w / 2) / unit;
      const place = far / wide;
      const slope = (profile(place + 0.01, run) - profile(place - 0.01, run)) * 30;
      const along = (profile(place, run + 1.5) - profile(place, run - 1.5)) * 16;
      const [nx, ny] = isUpright ? [Math.sign(x - w / 2) * slope, along] : [along, Math.sign(y - h / 2) * slope];
      const lit = clamp(
        0.46 -
          (0.3 * (nx + ny * 1.15)) / Math.hypot(nx, ny, 1.3) +
          0.12 * (noise(x / unit / 14, y / unit / 14, 3) - 0.5),
      );
      const worn = 0.92 + 0.12 * noise(x / unit / 2, y / unit / 2, 7);
      const under = smooth(0.02, 0.1, place);
      const at = (y * w + x) * 3;
      for (let part = 0; part < 3; part++) {
        const low = dark[part] as number;
        const middle = gold[part] as number;
        // Half light is pure gold; 0.25 lies midway between dark and gold.
        const tone =
          lit < 0.5 ? low + (middle - low) * lit * 2 : middle + ((shine[part] as number) - middle) * (lit * 2 - 1);
        page.data[at + part] = tone * worn * (0.45 + 0.55 * under);
      }
    }
  }
  return page;
}

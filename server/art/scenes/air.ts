/*
 * Draws 150 slanted streaks from a seed as SVG and blurs them together; `shift` moves the same
 * drops down.
 */
import { Picture, type Size } from '../kit/picture.ts';
import { seeded } from '../kit/random.ts';

/** Rain as a camera sees it: fine short streaks, none of them sharp. */
export async function rain(size: Size, seed: number, shift = 0): Promise<Picture> {
  const random = seeded(seed);
  let drops = '';
  for (let drop = 0; drop < 150; drop++) {
    const near = random() ** 2;
    // Near drops fall faster, and the remainder brings them back at the top. Heights run from -70
    // to 1030, so the jump stays outside the 960 high view.
    const [x, y] = [random() * 700 - 20, ((random() * 1100 + shift * (900 + 700 * near)) % 1100) - 70];
    drops += `<path d="M${x} ${y}l${-1.5 - 3 * near} ${12 + 26 * near}" stroke="#dbe6f5" stroke-opacity="${0.12 + 0.14 * near}" stroke-width="${0.8 + 1.3 * near}" stroke-linecap="round"/>`;
  }
  const soft = '<filter id="soft"><feGaussianBlur stdDeviation="0.8"/></filter>';
  return Picture.fromSvg(`${soft}<g filter="url(#soft)">${drops}</g>`, size, '0 0 640 960');
}

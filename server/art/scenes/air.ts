import { type Color, color, mix } from '../kit/color.ts';
import { lights } from '../kit/effects.ts';
import { Picture, type Size } from '../kit/picture.ts';
import { seeded } from '../kit/random.ts';

/** Rain as a camera sees it: fine short streaks, none of them sharp. */
export async function rain(size: Size, seed: number, shift = 0): Promise<Picture> {
  const random = seeded(seed);
  let drops = '';
  for (let drop = 0; drop < 150; drop++) {
    const near = random() ** 2;
    const [x, y] = [random() * 700 - 20, ((random() * 1100 + shift * (900 + 700 * near)) % 1100) - 70];
    drops += `<path d="M${x} ${y}l${-1.5 - 3 * near} ${12 + 26 * near}" stroke="#dbe6f5" stroke-opacity="${0.12 + 0.14 * near}" stroke-width="${0.8 + 1.3 * near}" stroke-linecap="round"/>`;
  }
  const soft = '<filter id="soft"><feGaussianBlur stdDeviation="0.8"/></filter>';
  return Picture.fromSvg(`${soft}<g filter="url(#soft)">${drops}</g>`, size, '0 0 640 960');
}

/** Blossoming twigs that reach in from the upper corners. */
function branches(seed: number): string {
  const random = seeded(seed);
  let out = '';
  const twig = (x: number, y: number, angle: number, length: number, width: number): void => {
    const [toX, toY] = [x + Math.cos(angle) * length, y + Math.sin(angle) * length];
    out += `<path d="M${x} ${y}L${toX} ${toY}" stroke="#5a3038" stroke-width="${width}" stroke-linecap="round"/>`;
    const flowers = width < 6 ? 7 : 2;
    for (let flower = 0; flower < flowers; flower++) {
      const [fx, fy] = [toX + (random() - 0.5) * 80, toY + (random() - 0.5) * 70];
      const r = 9 + random() * 13;
      const tint = ['#ffc4d6', '#ffe1ea', '#ff9fbf'][Math.floor(random() * 3)];
      for (let leaf = 0; leaf < 5; leaf++) {
        const turn = (leaf / 5) * 2 * Math.PI + random();
        out += `<circle cx="${fx + Math.cos(turn) * r * 0.8}" cy="${fy + Math.sin(turn) * r * 0.8}" r="${r * 0.72}" fill="${tint}"/>`;
      }
      out += `<circle cx="${fx}" cy="${fy}" r="${r * 0.35}" fill="#d8436e"/>`;
    }
    if (width < 3) return;
    twig(toX, toY, angle - 0.2 - random() * 0.5, length * 0.8, width * 0.66);
    twig(toX, toY, angle + 0.15 + random() * 0.5, length * 0.76, width * 0.6);
  };
  twig(-20, 60, 0.25, 120, 16);
  twig(660, 20, 2.6, 110, 14);
  return out;
}

const pinkSky = [
  [0.95, 0.66, 0.72],
  [0.7, 0.46, 0.6],
] as const;

/** Cherry blossom, the sky behind it out of focus. */
export async function blossoms(
  size: Size,
  seed = 31,
  [high, low]: readonly [Color, Color] = pinkSky,
): Promise<Picture> {
  const sky = Picture.paint(size, (_x, y) => mix(high, low, y / size.height));
  sky.add(
    lights(
      size,
      seed - 25,
      120,
      [color('#ff9cc0', 0.8), color('#ffd9e6', 0.9), color('#e86a9a', 0.7)],
      0.09,
      [0, 0.75],
    ),
    0.6,
  );
  sky.over(await Picture.fromSvg(branches(seed), size, '0 0 640 960'));
  return sky;
}

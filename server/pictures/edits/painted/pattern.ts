import sharp from 'sharp';
import type { Size } from '../../../art/kit/picture.ts';
import { seeded } from '../../../art/kit/random.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import type { Added } from './added.ts';
import type { Tints } from './motifs.ts';
import { inkedSprite, laidSprite, type Sprite } from './sprites.ts';

/** How the prints of one wish differ: how large they are, and on which pale ground they lie. */
const prints = [
  { step: 1, ground: '#fbf6ea', loose: 0.12 },
  { step: 0.72, ground: '#e6edf3', loose: 0 },
  { step: 1.5, ground: '#fbf6ea', loose: 0.3 },
  { step: 1.05, ground: '#f6e9e4', loose: 0.2 },
] as const;

/**
 * Things printed all over, as large as the photo, and where they lie. `step` is how far they lie apart, in pixels. Between them is
 * a pale ground, but clothes keep their own.
 */
export async function printed(
  size: Size,
  added: readonly Added[],
  step: number,
  turn: number,
  pen: number,
  isOnCloth: boolean,
): Promise<{ print: Photo; cover: Mask }> {
  const { width: w, height: h } = size;
  const print = prints[turn % 4] as (typeof prints)[number];
  // Cloth is printed evenly.
  const loose = isOnCloth ? 0.05 : print.loose;
  const random = seeded(turn * 5 + 1);
  const sprites = await Promise.all(
    Array.from({ length: Math.max(3, added.length) }, (_, kind) => {
      const { motif, tints } = added[kind % added.length] as Added;
      const [plain, light, deep] = tints[kind % tints.length] as Tints;
      // Printed ink doesn't shine by itself.
      return inkedSprite(motif, [plain, isOnCloth ? plain : light, deep], kind + turn, step * print.step, pen);
    }),
  );
  const [across, down] = [step * print.step * 1.12, step * print.step * 0.94];
  const drawn: string[] = [];
  for (let row = 0; row * down < h + down; row++)
    for (let column = 0; column * across < w + across; column++) {
      const [dx, dy] = [(random() - 0.5) * loose * across, (random() - 0.5) * loose * down];
      const sprite = sprites[(column + row * 2) % sprites.length] as Sprite;
      const tall = step * print.step * (0.78 + 0.16 * random());
      drawn.push(
        laidSprite(
          sprite,
          (column + (row % 2) / 2) * across + dx,
          row * down + dy,
          tall / Math.max(1, sprite.wide),
          (random() - 0.5) * 40,
        ),
      );
    }
  const ground = isOnCloth ? '' : `<rect width="${w}" height="${h}" fill="${print.ground}"/>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}">${ground}${drawn.join('')}</svg>`;
  const layer = await sharp(Buffer.from(svg), { unlimited: true }).ensureAlpha().raw().toBuffer();
  const [data, cover] = [new Uint8ClampedArray(w * h * 3), new Float32Array(w * h)];
  for (let at = 0; at < w * h; at++) {
    data.set(layer.subarray(at * 4, at * 4 + 3), at * 3);
    cover[at] = (layer[at * 4 + 3] as number) / 255;
  }
  return { print: { width: w, height: h, data }, cover };
}

import type { Size } from '../../../art/kit/picture.ts';
import { seeded } from '../../../art/kit/random.ts';
import { type Photo, readPhoto } from '../../base/photo.ts';
import type { Added } from './added.ts';
import type { Tints } from './motifs.ts';
import { inkedSprite, laidSprite, type Sprite } from './sprites.ts';

/** How the prints of one wish differ: how large they are, and whether the ground is pale or has the colour itself. */
const prints = [
  { step: 1, ground: 'pale', loose: 0.12 },
  { step: 0.72, ground: 'own', loose: 0 },
  { step: 1.5, ground: 'pale', loose: 0.3 },
  { step: 1.05, ground: 'deep', loose: 0.2 },
] as const;

/** A cloth printed with things, as large as the photo. `step` is how far they lie apart, in pixels. */
export async function printed(
  size: Size,
  added: readonly Added[],
  step: number,
  turn: number,
  pen: number,
): Promise<Photo> {
  const { width: w, height: h } = size;
  const print = prints[turn % 4] as (typeof prints)[number];
  const random = seeded(turn * 5 + 1);
  const [plain, light, deep] = (added[0] as Added).tints[0] as Tints;
  // What always has its own colours lies on a pale ground.
  const ground = plain ? print.ground : 'pale';
  const fill = { pale: '#fbf6ea', own: plain, deep }[ground];
  const sprites = await Promise.all(
    Array.from({ length: Math.max(3, added.length) }, (_, kind) => {
      const { motif, tints } = added[kind % added.length] as Added;
      const own = tints[kind % tints.length] as Tints;
      // On a ground of their own colour they are pale.
      const shades: Tints = ground === 'pale' ? own : ['#fff8ea', kind % 2 ? light : '#ffffff', own[2]];
      return inkedSprite(motif, shades, kind + turn, step * print.step, pen);
    }),
  );
  const [across, down] = [step * print.step * 1.12, step * print.step * 0.94];
  const drawn: string[] = [];
  for (let row = 0; row * down < h + down; row++)
    for (let column = 0; column * across < w + across; column++) {
      const [dx, dy] = [(random() - 0.5) * print.loose * across, (random() - 0.5) * print.loose * down];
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
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}"><rect width="${w}" height="${h}" fill="${fill}"/>${drawn.join('')}</svg>`;
  return readPhoto(Buffer.from(svg), Math.max(w, h));
}

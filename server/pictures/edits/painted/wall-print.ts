import sharp from 'sharp';
import type { Size } from '../../../art/kit/picture.ts';
import { seeded } from '../../../art/kit/random.ts';
import { hours } from '../../../clips/scene/light.ts';
import { type Photo, resize } from '../../base/photo.ts';
import type { Added } from './added.ts';
import type { Plant } from './blossoms.ts';
import { motifOf, type Tints } from './motifs.ts';
import { mixed } from './shades.ts';
import { grownSprite, laidSprite, litSprite, type Sprite } from './sprites.ts';

/** Walls that suit what hangs on them: its colours are drawn a little towards the wall's own. */
const walls = [
  { colour: '#e3b9b0', near: 0.36, step: 1 },
  { colour: '#6b2b3d', near: 0.3, step: 0.8 },
  { colour: '#efe3d6', near: 0.4, step: 1.35 },
  { colour: '#d48f94', near: 0.34, step: 1.1 },
] as const;

export const colourOfWall = (turn: number): string => (walls[turn % 4] as (typeof walls)[number]).colour;

const blossoms: readonly Plant[] = ['rose', 'anemone', 'daisy'];

/** A wall on which small things hang in their own soft shadows: large ones before small ones, none in rows. */
export async function decorated(size: Size, added: readonly Added[], turn: number): Promise<Photo> {
  // Out of focus, half the size shows as much.
  const [w, h] = [Math.ceil(size.width / 2), Math.ceil(size.height / 2)];
  const { colour, near, step } = walls[turn % 4] as (typeof walls)[number];
  const random = seeded(turn * 5 + 1);
  const tall = (Math.max(w, h) / 8.5) * step;
  const sprites = await Promise.all(
    Array.from({ length: Math.max(4, added.length * 3) }, (_, kind): Promise<Sprite> => {
      const { motif, tints } = added[kind % added.length] as Added;
      const own = (tints[kind % tints.length] as Tints).map((tint) => tint && mixed(tint, colour, near));
      if (motif === motifOf('flower')) return grownSprite(blossoms[kind % 3] as Plant, own[0] as string, kind, tall);
      return litSprite(motif, own as unknown as Tints, kind, tall, hours.day);
    }),
  );
  const layer = (high: number, share: number) => {
    const drawn: string[] = [];
    const [across, down] = [high * 1.5, high * 1.2];
    for (let row = -1; row * down < h + down; row++)
      for (let column = -1; column * across < w + across; column++) {
        const [dx, dy, own, angle] = [random() - 0.5, random() - 0.5, random(), random() - 0.5];
        if (random() > share) continue;
        const [x, y] = [(column + (row % 2) / 2 + dx * 0.35) * across, (row + dy * 0.35) * down];
        const sprite = sprites[Math.floor(own * sprites.length)] as Sprite;
        drawn.push(laidSprite(sprite, x, y, high * (0.75 + 0.4 * random()), angle * 50));
      }
    const far = high * 0.09;
    return `<filter id="s${Math.round(high)}" filterUnits="userSpaceOnUse" x="0" y="0" width="${w}" height="${h}"><feDropShadow dx="${far}" dy="${far * 1.5}" stdDeviation="${far}" flood-color="#2a1014" flood-opacity=".42"/></filter><g filter="url(#s${Math.round(high)})">${drawn.join('')}</g>`;
  };
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}"><rect width="${w}" height="${h}" fill="${colour}"/>${layer(tall * 0.45, 0.4)}${layer(tall, 0.6)}</svg>`;
  const data = await sharp(Buffer.from(svg), { unlimited: true }).removeAlpha().raw().toBuffer();
  return resize({ width: w, height: h, data: new Uint8ClampedArray(data) }, size.width, size.height);
}

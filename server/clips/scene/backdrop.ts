import { existsSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import type { Size } from '../../art/kit/picture.ts';
import { scenesFolder } from '../../storage.ts';
import { writeWhole } from '../../whole-file.ts';
import { frame } from '../frame.ts';
import type { Mood, Place } from './setting.ts';
import type { Backdrop } from './stage.ts';

/** Places are soft anyway, so they are painted at little more than half the size. */
const rows = 717;

/** Raise it when places are painted anew: the old ones are still in the folder. */
const edition = 2;

/** Painting takes seconds, so every place is kept. */
async function paintedOnce(name: string, place: Place, mood: Mood, size: Size): Promise<string> {
  const file = join(await scenesFolder(), `${name}-${size.width}-${edition}.jpg`);
  if (existsSync(file)) return file;
  const picture = place.paint(size, mood).toSharp().removeAlpha();
  await writeWhole(file, (to) => picture.jpeg({ quality: 94, chromaSubsampling: '4:4:4' }).toFile(to));
  return file;
}

/** The place behind all things, so many times as wide as the frame. */
export async function paintBackdrop(name: string, place: Place, mood: Mood, wide: number): Promise<Backdrop> {
  const size = { width: Math.round(rows * (frame.width / frame.height) * wide), height: rows };
  const file = await paintedOnce(name, place, mood, size);
  const width = Math.round((size.width * frame.height) / rows);
  const large = sharp(file).resize(width, frame.height, { kernel: 'cubic' });
  const bytes = await large.ensureAlpha().raw().toBuffer();
  const pixels = new Int32Array(Uint8Array.from(bytes).buffer);
  return { pixels, width, height: frame.height, horizon: place.horizon, isWater: place.is === 'water' };
}

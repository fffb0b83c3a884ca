import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { finish } from '../../art/kit/finish.ts';
import { fromArt } from '../../pictures/base/photo.ts';
import { afar } from '../../pictures/places/afar.ts';
import { backdrop } from '../../pictures/places/backdrop.ts';
import type { Light } from '../../pictures/places/light.ts';
import { lay } from '../../pictures/places/set-before.ts';
import { mediaFolder, scenesFolder } from '../../storage.ts';
import { frameRate, type Size } from '../frame.ts';
import { tell } from '../scene/story.ts';
import { unroll } from '../unroll.ts';
import { type Sheet, sheetOf } from './sheet.ts';

/** A place behind people, as it is at a second. */
export type Ground = (second: number) => Sheet;

const placeFile = (name: string) => join(mediaFolder, 'places', name);
/** In which they were painted. */
const size = { width: 576, height: 720 };

/** A picture that may be clear in places. */
export async function readSheet(name: string): Promise<Sheet> {
  const { data, info } = await sharp(placeFile(`${name}.webp`))
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  for (let at = 0; at < data.length; at += 4)
    for (let part = at; part < at + 3; part++) data[part] = ((data[part] as number) * (data[at + 3] as number)) / 255;
  return { width: info.width, height: info.height, pixels: new Int32Array(Uint8Array.from(data).buffer) };
}

/** A film that goes round. */
export async function filmedGround(name: string): Promise<Ground> {
  const folder = mkdtempSync(join(await scenesFolder(), 'making-'));
  try {
    copyFileSync(placeFile(`${name}.mp4`), join(folder, 'film.mp4'));
    const { count, draw } = await unroll(folder, ['-i', 'film.mp4', '-pix_fmt', 'rgba'], size.width * size.height * 4);
    return (second) => ({ ...size, pixels: new Int32Array(draw(Math.floor(second * frameRate) % count).buffer) });
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/** The place that a sentence names, as a camera sees it behind people, and its light. Animals would be toys beside them. */
export async function saidGround(sentence: string, frame: Size): Promise<{ ground: Ground; light: Light }> {
  const script = tell(sentence);
  const cast = script.cast.filter(({ thing }) => thing.stands === 'behind');
  const { light, finish: film, ...place } = afar({ ...script, cast }, 1);
  const picture = await backdrop(place, frame);
  for (const layer of place.behind ?? []) await lay(picture, layer);
  const sheet = sheetOf(await fromArt(finish(picture, film)));
  return { ground: () => sheet, light };
}

import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { finish } from '../../art/kit/finish.ts';
import { fromArt } from '../../pictures/base/photo.ts';
import { afar } from '../../pictures/places/afar.ts';
import { backdrop } from '../../pictures/places/backdrop.ts';
import type { Light } from '../../pictures/places/light.ts';
import { lay, type Scene } from '../../pictures/places/set-before.ts';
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

/** A place that stands still, and its light. */
export async function stillGround(scene: Scene, frame: Size): Promise<{ ground: Ground; light: Light }> {
  const { light, finish: film, ...place } = scene;
  const picture = await backdrop(place, frame);
  for (const layer of place.behind ?? []) await lay(picture, layer);
  const sheet = sheetOf(await fromArt(finish(picture, film)));
  return { ground: () => sheet, light };
}

/** The place that a sentence names, as a camera sees it behind people. Animals would be toys beside them. */
export function saidGround(sentence: string, frame: Size): Promise<{ ground: Ground; light: Light }> {
  const script = tell(sentence);
  const cast = script.cast.filter(({ thing }) => thing.stands === 'behind');
  return stillGround(afar({ ...script, cast }, 1), frame);
}

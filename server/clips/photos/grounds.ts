import { copyFileSync, mkdtempSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import type { Light } from '../../pictures/places/light.ts';
import { placeOf } from '../../pictures/places/said.ts';
import { mediaFolder, scenesFolder } from '../../storage.ts';
import { frame, frameRate } from '../frame.ts';
import { rehearse } from '../scene/film.ts';
import { tell } from '../scene/story.ts';
import { unroll } from '../unroll.ts';
import type { Sheet } from './sheet.ts';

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

/** So many pixels a side of a drawn place become one: behind people it is out of focus. */
const coarse = 4;

function outOfFocus({ pixels, width: from }: Sheet, { pixels: into, width, height }: Sheet): void {
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      let [red, green, blue] = [0, 0, 0];
      // Every second one will do.
      for (let row = 0; row < coarse; row += 2) {
        const start = (y * coarse + row) * from + x * coarse;
        for (let at = start; at < start + coarse; at += 2) {
          const pixel = pixels[at] as number;
          red += pixel & 255;
          green += (pixel >> 8) & 255;
          blue += (pixel >> 16) & 255;
        }
      }
      const all = coarse ** 2 / 4;
      into[y * width + x] = 0xff000000 | ((blue / all) << 16) | ((green / all) << 8) | (red / all);
    }
}

const sheetFor = (width: number, height: number): Sheet => ({ width, height, pixels: new Int32Array(width * height) });

/** The place that a sentence names, with all that belongs there but people, and its light. */
export async function saidGround(sentence: string): Promise<{ ground: Ground; light: Light }> {
  const script = tell(sentence);
  const cast = script.cast.filter(({ thing }) => !thing.isPerson);
  const draw = await rehearse({ ...script, cast });
  const sharp = sheetFor(frame.width, frame.height);
  const sheet = sheetFor(frame.width / coarse, frame.height / coarse);
  const ground: Ground = (second) => {
    draw(second, sharp.pixels);
    outOfFocus(sharp, sheet);
    return sheet;
  };
  return { ground, light: placeOf(script).light };
}

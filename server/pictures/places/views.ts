import { readdirSync } from 'node:fs';
import sharp from 'sharp';
import { clamp, linearOfByte } from '../../art/kit/color.ts';
import { beforeFilm } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Script } from '../../clips/scene/story.ts';
import type { People } from './frame.ts';

const folder = new URL('views/', import.meta.url).pathname;
const files = readdirSync(folder);

/** The names of the rendered views of a place, as far as there are some: `lake-dusk-1`, `lake-night-aurora-2`. */
function viewsOf({ place, hour, season, hasAurora }: Script): string[] {
  const named = (...parts: string[]) => {
    const start = `${parts.join('-')}-`;
    return files.filter((file) => file.startsWith(start) && /^\d+\.webp$/.test(file.slice(start.length)));
  };
  const special = named(place, hour, hasAurora ? 'aurora' : season);
  return special.length ? special : named(place, hour);
}

export function viewOf(script: Script, seed: number): string | undefined {
  const views = viewsOf(script);
  return views[seed % views.length]?.slice(0, -'.webp'.length);
}

const light = linearOfByte.map(beforeFilm);

/** Where the camera's eyes are: at the height of those whom it looks at. A horizon above or below them tells a montage. */
function horizonOf({ faces, photo: { height } }: People): number {
  const eyes = faces.map(({ top, bottom }) => top * 0.6 + bottom * 0.4);
  return eyes.length ? clamp(eyes.reduce((sum, row) => sum + row, 0) / eyes.length / height, 0.4, 0.6) : 0.5;
}

/** From here on, as a share of the height, a face is so close that all behind it is out of focus. */
const closeFace = 0.15;

/** A rendered view as it is behind people; its horizon lies in its middle. */
export async function viewed(name: string, size: Size, isMirrored: boolean, people?: People): Promise<Picture> {
  const { width, height } = size;
  const faces = people?.faces ?? [];
  const isNear = faces.some(({ top, bottom }) => bottom - top > closeFace * height);
  const image = sharp(`${folder}${name}${isNear ? '-near' : ''}.webp`).flop(isMirrored);
  const { width: side } = await image.metadata();
  const horizon = people ? horizonOf(people) : 0.5;
  const scale = Math.min(side / 2 / (Math.max(horizon, 1 - horizon) * height), side / width);
  const piece = { width: Math.floor(width * scale), height: Math.floor(height * scale) };
  const top = clamp(Math.round(side / 2 - horizon * piece.height), 0, side - piece.height);
  const bytes = await image
    .extract({ left: (side - piece.width) >> 1, top, ...piece })
    .resize(width, height, { fit: 'fill', kernel: 'cubic' })
    .raw()
    .toBuffer();
  const picture = new Picture(width, height);
  for (let from = 0, to = 0; from < bytes.length; from += 3, to += 4) {
    for (let part = 0; part < 3; part++) picture.data[to + part] = light[bytes[from + part] as number] as number;
    picture.data[to + 3] = 1;
  }
  return picture;
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { clamp, linearOfByte } from '../../art/kit/color.ts';
import { beforeFilm, type Finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Script } from '../../clips/scene/story.ts';
import { cutSides, type People } from './frame.ts';
import type { Light } from './light.ts';

const folder = join(import.meta.dirname, 'views');
/** All views, and how people are lit in them. */
const lights: Readonly<Record<string, Light>> = JSON.parse(readFileSync(join(folder, 'lights.json'), 'utf8'));

/** Places that look like others from behind people. */
const alike: Readonly<Record<string, string>> = {
  field: 'meadow',
  garden: 'flowers',
  sea: 'beach',
  lakeside: 'lake',
  river: 'lake',
  riverside: 'lake',
};

/** In rooms, on the moon and in space it is day or night. */
const next: Readonly<Record<Script['hour'], readonly Script['hour'][]>> = {
  dawn: ['dawn', 'dusk', 'day', 'night'],
  day: ['day', 'dusk', 'night'],
  dusk: ['dusk', 'night', 'day'],
  night: ['night', 'day'],
};

/** A camera adds little to what is there. */
const asTaken: Finish = { bloom: 0.15, vignette: 0.15, grain: 0.01, saturation: 1 };

/** A rendered place by its name. */
export interface Viewed {
  view: string;
  /** How much higher than a group's eyes its horizon lies, in heights: else shoulders hide all that is on the ground. */
  rise?: number;
  /** Only its sky is shown. */
  isSky?: boolean;
  /** In focus also behind a close face, for those who draw after it. */
  isSharp?: boolean;
}

/** A rendered view as a scene of its own. */
export const inView = (view: string) => ({ view, light: lights[view] as Light, finish: asTaken });

type Wanted = Pick<Script, 'hour' | 'season' | 'hasAurora'> & { place: string };

/** A view of a place, as far as there is one: `lake-dusk-1`, `lake-day-winter-1`, `lake-night-aurora-2`. */
export function viewOf({ place, hour, season, hasAurora }: Wanted, seed: number): string {
  const named = (...parts: string[]) => {
    const start = `${parts.join('-')}-`;
    return Object.keys(lights).filter((name) => name.startsWith(start) && /^\d+$/.test(name.slice(start.length)));
  };
  const own = alike[place] ?? place;
  for (const near of next[hour]) {
    const special = named(own, near, hasAurora ? 'aurora' : season);
    const views = special.length ? special : named(own, near);
    const view = views[seed % views.length];
    if (view) return view;
  }
  throw new Error(`There is no view of "${place}".`);
}

const light = linearOfByte.map(beforeFilm);

/** Where the camera's eyes are: at the height of those whom it looks at. A horizon above or below them tells a montage. */
export function horizonOf({ faces, photo: { height } }: People): number {
  const eyes = faces.map(({ top, bottom }) => top * 0.6 + bottom * 0.4);
  return eyes.length ? clamp(eyes.reduce((sum, row) => sum + row, 0) / eyes.length / height, 0.4, 0.6) : 0.5;
}

/** From here on, as a share of the height, a face is so close that all behind it is out of focus. */
const closeFace = 0.15;

/** A rendered view as it is behind people; its horizon lies in its middle. */
export async function viewed(
  { view, rise = 0, isSky = false, isSharp = false }: Viewed,
  size: Size,
  isMirrored: boolean,
  people?: People,
): Promise<Picture> {
  const { width, height } = size;
  const faces = people?.faces ?? [];
  const isNear = faces.length
    ? faces.some(({ top, bottom }) => bottom - top > closeFace * height)
    : people !== undefined && cutSides(people.mask, people.photo).bottom;
  const image = sharp(join(folder, `${view}${isNear && !isSharp ? '-near' : ''}.webp`)).flop(isMirrored);
  const { width: side } = await image.metadata();
  const horizon = isSky ? 1 : people ? horizonOf(people) - (faces.length > 1 ? rise : 0) : 0.5;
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

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { clamp, linearOfByte, smooth } from '../../art/kit/color.ts';
import { beforeFilm, type Finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Script } from '../../clips/scene/story.ts';
import type { Photo } from '../base/photo.ts';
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
  /** Its floor is only seen at its lower edge: there somebody stands who is seen whole. */
  isRoom?: boolean;
  /** How far from its middle something stands that frames people, in widths of the view. It is made so large that they don't hide it. */
  frame?: number;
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

/** As a share of the height, how large a face is when what is behind it begins to be out of focus, and when it's softest. */
const close = [0.1, 0.5] as const;
/** How soft that is, in longer sides: more is a blur that may be anywhere. */
const softest = 0.005;

/** How far people's heads reach from a picture's middle to its sides, in widths. */
function reachOf({ mask, faces, photo: { width } }: People): number {
  const [from, to] = [Math.min(...faces.map(({ top }) => top)), Math.max(...faces.map(({ bottom }) => bottom))];
  let far = 0;
  for (let y = Math.max(0, Math.round(from)); y < Math.min(mask.length / width, to); y += 4)
    for (let x = 0; x < width; x += 4)
      if ((mask[y * width + x] as number) > 0.5) far = Math.max(far, Math.abs(x - width / 2));
  return far / width;
}

/** A rendered view as a photo of it, behind people if there are any; its horizon lies in its middle. */
export async function photographed(
  { view, rise = 0, isSky = false, isSharp = false, isRoom = false, frame }: Viewed,
  { width, height }: Size,
  isMirrored: boolean,
  people?: People,
): Promise<Photo> {
  const faces = people?.faces ?? [];
  const nearest = faces.length
    ? Math.max(...faces.map(({ top, bottom }) => (bottom - top) / height))
    : Number(people !== undefined && cutSides(people.mask, people.photo).bottom) * 0.2;
  const blur = isSharp ? 0 : softest * Math.max(width, height) * smooth(...close, nearest);
  const image = sharp(join(folder, `${view}.webp`)).flop(isMirrored);
  const { width: side } = await image.metadata();
  const horizon = isSky ? 1 : people ? horizonOf(people) - (faces.length > 1 ? rise : 0) : 0.5;
  const widest = Math.min(side / 2 / (Math.max(horizon, 1 - horizon) * height), side / width);
  // Whoever stands there needs its floor, others what is around their heads.
  const isStanding =
    (isRoom || frame !== undefined) && people !== undefined && !cutSides(people.mask, people.photo).bottom;
  const closer =
    frame && people && faces.length && !isStanding ? ((reachOf(people) + 0.05) * width * widest) / (frame * side) : 1;
  const scale = widest / clamp(closer, 1, 1.5);
  const piece = { width: Math.floor(width * scale), height: Math.floor(height * scale) };
  const lowest = side - piece.height;
  const top = isStanding ? lowest : clamp(Math.round(side / 2 - horizon * piece.height), 0, lowest);
  const bytes = await image
    .extract({ left: (side - piece.width) >> 1, top, ...piece })
    .resize(width, height, { fit: 'fill', kernel: 'cubic' })
    .blur(blur > 0.3 && { sigma: blur })
    .raw()
    .toBuffer();
  return { data: new Uint8ClampedArray(bytes), width, height };
}

/** The same in light, as it is before a finish puts it on film. */
export async function viewed(view: Viewed, size: Size, isMirrored: boolean, people?: People): Promise<Picture> {
  const { data, width, height } = await photographed(view, size, isMirrored, people);
  const picture = new Picture(width, height);
  for (let from = 0, to = 0; from < data.length; from += 3, to += 4) {
    for (let part = 0; part < 3; part++) picture.data[to + part] = light[data[from + part] as number] as number;
    picture.data[to + 3] = 1;
  }
  return picture;
}

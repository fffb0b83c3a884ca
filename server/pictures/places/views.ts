import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { clamp, linearOfByte } from '../../art/kit/color.ts';
import { beforeFilm, type Finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Script } from '../../clips/scene/story.ts';
import type { Photo } from '../base/photo.ts';
import { cutSides, type People } from './frame.ts';
import { outOfFocus } from './lens.ts';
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
const asTaken: Finish = { bloom: 0.15, vignette: 0.25, grain: 0.01, saturation: 1 };

/** A rendered place by its name. */
export interface Viewed {
  view: string;
  /**
   * How much higher than a group's eyes its horizon lies, in heights: else shoulders hide all that is on the ground. Below 0 it lies lower,
   * also behind somebody alone: there the sky is what tells the place.
   */
  rise?: number;
  /** Only its sky is shown. */
  isSky?: boolean;
  /** In focus also behind a close face, for those who draw after it. */
  isSharp?: boolean;
  /** How much of its light it keeps: before a pale place, people are pasted in, and the ground of a dark one isn't seen. */
  exposure?: number;
  /** How far it is out of focus, beside what is usual. */
  soft?: number;
  /** Its floor is only seen at its lower edge: there somebody stands who is seen whole. */
  isRoom?: boolean;
  /** Where in its width something lies that tells the place: it comes beside people's heads. */
  sight?: number;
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

/** How large the discs of a lens are behind a face, in heights of that, and at most in longer sides of the picture. */
const [disc, largest] = [0.035, 0.013];

/** How far a place is out of focus behind people: the closer they are, the more. */
function softnessBehind({ faces, mask, photo }: People): number {
  const { width, height } = photo;
  const most = largest * Math.max(width, height);
  if (faces.length) return Math.min(most, disc * Math.max(...faces.map(({ top, bottom }) => bottom - top)));
  // Nobody is there: a print is held up before it.
  if (!mask.some((cover) => cover > 0.5)) return most / 2;
  return cutSides(mask, photo).bottom ? disc * 0.2 * height : 0;
}

/** From here on, a head hides all that frames it on its side. */
const hidden = 0.44;

/** How far people's heads reach from a picture's middle to its sides, in widths. */
function reachOf({ mask, faces, photo: { width } }: People): number {
  const [from, to] = [Math.min(...faces.map(({ top }) => top)), Math.max(...faces.map(({ bottom }) => bottom))];
  let [first, last] = [0.5, 0.5];
  for (let y = Math.max(0, Math.round(from)); y < Math.min(mask.length / width, to); y += 4)
    for (let x = 0; x < width; x += 4)
      if ((mask[y * width + x] as number) > 0.5)
        [first, last] = [Math.min(first, x / width), Math.max(last, x / width)];
  // Where a head fills one side, nothing is seen there anyway.
  const [left, right] = [0.5 - first, last - 0.5];
  return Math.max(left, right) > hidden ? Math.min(left, right) : Math.max(left, right);
}

/** What is free beside people's heads: where the wider side begins and ends, in widths of the picture. */
export function freeSide({ mask, faces, photo: { width } }: People): readonly [from: number, to: number] {
  const [from, to] = [Math.min(...faces.map(({ top }) => top)), Math.max(...faces.map(({ bottom }) => bottom))];
  let [first, last] = [width, 0];
  for (let y = Math.max(0, Math.round(from)); y < Math.min(mask.length / width, to); y += 4)
    for (let x = 0; x < width; x += 4)
      if ((mask[y * width + x] as number) > 0.5) [first, last] = [Math.min(first, x), Math.max(last, x)];
  return first > width - last ? [0, first / width] : [last / width, 1];
}

/** A rendered view as a photo of it, behind people if there are any; its horizon lies in its middle. */
export async function photographed(
  { view, rise = 0, isSky = false, isRoom = false, frame, sight }: Viewed,
  { width, height }: Size,
  isMirrored: boolean,
  people?: People,
): Promise<Photo> {
  const faces = people?.faces ?? [];
  const image = sharp(join(folder, `${view}.webp`)).flop(isMirrored);
  const { width: side } = await image.metadata();
  const horizon = isSky ? 1 : people ? horizonOf(people) - (faces.length > 1 || rise < 0 ? rise : 0) : 0.5;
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
  let left = (side - piece.width) >> 1;
  if (sight !== undefined && people && faces.length) {
    const [from, to] = freeSide(people);
    left = clamp(Math.round((isMirrored ? 1 - sight : sight) * side - ((from + to) / 2) * piece.width), 0, 2 * left);
  }
  const bytes = await image
    .extract({ left, top, ...piece })
    .resize(width, height, { fit: 'fill', kernel: 'cubic' })
    .raw()
    .toBuffer();
  return { data: new Uint8ClampedArray(bytes), width, height };
}

/** How much of its light stays to each brightness, in thousandths, so that dark places are darker. */
const depths = Float32Array.from({ length: 1400 }, (_, light) => clamp((light / 600) ** 0.22, 0.8, 1.2));

/** Deeper and richer colours: a place that is out of focus has lost some of them, and people stand out from it. */
export function enriched(picture: Picture): Picture {
  const { data } = picture;
  for (let at = 0; at < data.length; at += 4) {
    const [red, green, blue] = [data[at] as number, data[at + 1] as number, data[at + 2] as number];
    const grey = 0.25 * red + 0.65 * green + 0.1 * blue;
    const deep = depths[Math.round(grey * 1000)] ?? 1.2;
    // What is rich already would glare.
    const rich = 1 + (0.3 * Math.min(red, green, blue)) / Math.max(red, green, blue, 1e-6);
    data[at] = deep * Math.max(0, grey + (red - grey) * rich);
    data[at + 1] = deep * Math.max(0, grey + (green - grey) * rich);
    data[at + 2] = deep * Math.max(0, grey + (blue - grey) * rich);
  }
  return picture;
}

/** The same in light, as it is before a finish puts it on film. */
export async function viewed(view: Viewed, size: Size, isMirrored: boolean, people?: People): Promise<Picture> {
  const { data, width, height } = await photographed(view, size, isMirrored, people);
  const picture = new Picture(width, height);
  const { exposure = 1, soft = 1 } = view;
  for (let from = 0, to = 0; from < data.length; from += 3, to += 4) {
    for (let part = 0; part < 3; part++)
      picture.data[to + part] = exposure * (light[data[from + part] as number] as number);
    picture.data[to + 3] = 1;
  }
  return people && !view.isSharp ? enriched(outOfFocus(picture, soft * softnessBehind(people))) : picture;
}

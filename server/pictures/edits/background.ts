import { color, scale, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { tell } from '../../clips/scene/story.ts';
import { things } from '../../clips/things/things.ts';
import { colorOf } from '../../words/colors.ts';
import { type EditReading, readEdit } from '../../words/edits.ts';
import type { SaidThing } from '../../words/read.ts';
import type { Color } from '../../words/table.ts';
import { closely, ownColours } from '../base/clean-cut.ts';
import { isColourless } from '../base/colourless.ts';
import { placedFace } from '../base/faces.ts';
import { layOver } from '../base/people.ts';
import { fromArt, type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { subjectOf } from '../base/subject.ts';
import { areaOf, thingsIn } from '../base/things.ts';
import { balanced, freshen, wellLit } from '../base/tone.ts';
import { arcticNight, seaOfClouds } from '../looks/open-air.ts';
import { afar } from '../places/afar.ts';
import { belongsThere, headAndShoulders } from '../places/at-home.ts';
import { cutSides, framed, laid, type People } from '../places/frame.ts';
import { cutOut } from '../places/in-place.ts';
import { inMainTone } from '../places/light.ts';
import { type Scene, setBefore } from '../places/set-before.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';

/** A plain wall, brighter where the lamp stands. */
export const wall = (size: Size, name: Color): Promise<Photo> => {
  const tint = color(colorOf[name]);
  const far = Math.hypot(size.width, size.height);
  return fromArt(
    Picture.paint(size, (x, y) =>
      scale(tint, 1.05 - 0.5 * (Math.hypot(x - size.width * 0.5, y - size.height * 0.35) / far) ** 1.5),
    ),
  );
};

/** A photo out of focus, without a trace of what is left out. */
export function blurredAround(photo: Photo, left?: Mask): Photo {
  const { width: w, height: h } = photo;
  const open = left ? left.map((value) => 1 - smooth(0, 0.3, value)) : new Float32Array(w * h).fill(1);
  const data = new Uint8ClampedArray(photo.data.length);
  // Wider blurs only count where the narrow one knows nothing: deep inside of what is left out.
  const blurs = [1, 4, 16].map((wider, at) => ({ radius: (Math.max(w, h) / 45) * wider, weight: 0.01 ** at }));
  const spread = (plane: Mask) => {
    const sum = new Float32Array(w * h);
    for (const { radius, weight } of blurs)
      for (const [at, value] of soften(plane, w, h, radius).entries()) sum[at] = (sum[at] as number) + value * weight;
    return sum;
  };
  const around = spread(open);
  for (let part = 0; part < 3; part++) {
    const seen = spread(open.map((value, at) => value * (photo.data[at * 3 + part] as number)));
    for (let at = 0; at < w * h; at++)
      data[at * 3 + part] = (seen[at] as number) / Math.max(1e-9, around[at] as number);
  }
  return { ...photo, data };
}

/** Whether a photo's outlines are good enough to be seen before something else. */
async function isCutWell(user: UserPhoto, { faces }: People): Promise<boolean> {
  const people = faces.length ? await cutOut(user) : undefined;
  if (people?.faces.length) return !(await belongsThere(user, people));
  // Somebody whom only the detector of things knows has the outline of a thing.
  const [main] = (await thingsIn(user)).toSorted((a, b) => areaOf(b) - areaOf(a));
  return (await user.people()) !== undefined || main?.kind !== 0;
}

/** People without those who only passed by. */
async function withoutPassers(user: UserPhoto, people: People): Promise<People> {
  const near = people.faces.length > 1 ? await cutOut(user) : undefined;
  if (!near || near.faces.length === people.faces.length) return people;
  const { width, height } = people.photo;
  const kept = await resizeMask(near.mask, near.photo, width, height);
  const scale = width / near.photo.width;
  const mask = people.mask.map((cover, at) => Math.min(cover, kept[at] as number));
  return { ...people, mask, faces: near.faces.map((face) => placedFace(face, scale)) };
}

/** Who can be set before something else: those whom a photo is of, or else somebody's head and shoulders. */
async function cutFree(user: UserPhoto, all: People): Promise<People> {
  const people = await withoutPassers(user, all);
  if (await isCutWell(user, people)) return people;
  const near = await headAndShoulders(user, people, people.photo);
  if (!near) throw new Refusal('Choose a closer photo that shows the face.');
  return near;
}

/** The background out of focus, but not what people sit on or hold where their outlines leave that out. */
export async function outOfFocus(user: UserPhoto, people: People): Promise<Photo> {
  const { photo, mask } = people;
  if (await isCutWell(user, people)) return blurredBehind(photo, mask);
  const { width: w, height: h } = photo;
  const far = Math.max(w, h);
  const near = soften(grow(mask, w, h, far / 16), w, h, far / 20);
  return layOver(blurredAround(photo), photo, near);
}

/** The background out of focus; where nobody is, the middle of the photo stays sharp. */
export function blurredBehind(photo: Photo, people?: Mask): Photo {
  const { width: w, height: h } = photo;
  if (people) return layOver(blurredAround(photo, people), ownColours(photo, people), people);
  const middle = new Float32Array(w * h).map((_, at) => {
    const far = Math.hypot((at % w) / w - 0.5, Math.floor(at / w) / h - 0.5);
    return Math.min(1, Math.max(0, 2.4 - far * 6));
  });
  return layOver(blurredAround(photo), photo, middle);
}

/** What is seen far away, or in the sky: who names it wants to be where it is. */
export const isSight = ({ name }: SaidThing): boolean =>
  name === 'aurora' || things[name]?.stands === 'behind' || things[name]?.lives === 'sky';

/** Where something lies in its photo, but for its outermost pixels. */
function boxOf({ mask, photo: { width, height } }: People) {
  const [across, down] = [new Float32Array(width), new Float32Array(height)];
  for (const [at, cover] of mask.entries()) {
    const [x, y] = [at % width, Math.floor(at / width)];
    across[x] = (across[x] as number) + cover;
    down[y] = (down[y] as number) + cover;
  }
  const ends = (sums: Mask): [number, number] => {
    const least = Math.max(...sums) * 0.06;
    return [sums.findIndex((sum) => sum > least), sums.findLastIndex((sum) => sum > least)];
  };
  const [[left, right], [top, bottom]] = [ends(across), ends(down)];
  return { left, right, top, bottom };
}

/** A thing that is whole stands on the ground, in the middle. What the photo's edge cuts off stays where it is. */
async function setDown(thing: People): Promise<People> {
  const { width, height } = thing.photo;
  if (Object.values(cutSides(thing.mask, thing.photo)).some(Boolean)) return thing;
  const { left, right, top, bottom } = boxOf(thing);
  const scale = Math.min(1.8, (height * 0.6) / (bottom - top), (width * 0.8) / (right - left));
  const spot = { scale, x: width / 2 - ((left + right) / 2) * scale, y: height * 0.92 - bottom * scale };
  return laid(thing, { width, height }, spot);
}

/** What a sentence speaks of, as a place. Of a pet's photo it tells no second one: the animal that it names is the pet. */
export function sceneOf(
  words: string,
  { place, edits, hour, things: said }: EditReading,
  view: number,
  isPeople = true,
): Scene {
  const turn = { turn: view % 4, round: Math.floor(view / 4) };
  if (edits.includes('aloft')) return seaOfClouds(turn);
  if (!place && said.some(({ name }) => name === 'aurora')) return arcticNight(turn);
  const script = { ...tell(words), hour: hour ?? 'day' };
  // Whatever the words name comes behind: before people it would be a sticker on their clothes.
  return afar({ ...script, cast: script.cast.filter(({ thing }) => isPeople || !thing.isAlive) }, view);
}

/** Sets people or things before what the words name: a place, a colour, or their own background out of focus. */
export async function before(
  user: UserPhoto,
  all: People,
  words: string,
  reading: EditReading,
  view = 0,
): Promise<People> {
  if (reading.edits.includes('blur') && !reading.place) return { ...all, photo: await outOfFocus(user, all) };
  const people = await cutFree(user, all);
  const { photo } = people;
  const mask = people.faces.length ? closely(photo, people.mask, people.faces) : people.mask;
  const { place, things: said, paints } = reading;
  const paint = place || said.length ? undefined : paints[0];
  if (paint) return { ...people, photo: layOver(await wall(photo, paint.color), ownColours(photo, mask), mask) };
  const isPeople = people.faces.length > 0;
  const lit = isPeople ? balanced(wellLit(photo, mask, people.faces), mask, people.faces) : freshen(photo, 0.4, 1);
  const cut = { ...people, mask, photo: ownColours(lit, mask) };
  const moved = isPeople ? await framed(cut, photo, { zoom: 1 }) : await setDown(cut);
  const picture = await setBefore(moved, sceneOf(words, reading, view, isPeople));
  return { ...moved, photo: isColourless(await user.at()) ? inMainTone(picture, moved.mask) : picture };
}

/** As large as the app sends photos. */
export const longest = 2048;

/** Puts another place behind the people of a photo, or behind what else it is of. */
export const background: Recipe = async ({ photo: user, prompt, variant }) => {
  const subject = await subjectOf(user, longest);
  if (!subject) throw new Refusal('Choose a photo of a person or a thing.');
  if (!subject.mask.some((value) => value < 0.5)) throw new Refusal('Choose a photo that shows more background.');
  const people = { photo: await user.at(longest), ...subject };
  return (await before(user, people, prompt, readEdit(prompt), variant)).photo;
};

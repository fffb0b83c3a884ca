import { blur } from '../../art/kit/blur.ts';
import { type Color, clamp, scale, smooth } from '../../art/kit/color.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { fromArt, type Mask, type Photo } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import { strangeIn } from '../base/seen-people.ts';
import { findThings, type Thing, thingsIn } from '../base/things.ts';
import { wellLit } from '../base/tone.ts';
import type { UserPhoto } from '../user-photo.ts';
import { backdrop, skyward } from './backdrop.ts';
import { begin, closest, cutSides, laid, type People } from './frame.ts';
import { type Light, tinted } from './light.ts';
import { asPrint } from './print.ts';
import { isBetterMirrored, lay, type Scene } from './set-before.ts';
import { skyOf } from './sky.ts';

/** Below this share of a photo's height, a face belongs to a body of which the nets lose hands, heels and hems. */
const smallestToCut = 0.125;

/** Whether somebody ends within the photo, such as behind a table. */
function endsInAir({ mask, photo: { width, height } }: People, { left, right, top, bottom }: Face): boolean {
  const tall = bottom - top;
  const from = Math.max(0, Math.round((left + right) / 2 - tall * 0.6));
  const to = Math.min(width, Math.round((left + right) / 2 + tall * 0.6));
  for (let row = Math.max(0, Math.round(bottom)); row < height - 2; row++) {
    let seen = 0;
    for (let x = from; x < to; x++) seen += Number((mask[row * width + x] as number) > 0.5);
    if (seen < (to - from) * 0.12) return true;
  }
  return false;
}

const isIn = ({ left, top, right, bottom }: Thing, x: number, y: number, room = 0) =>
  x > left - room && x < right + room && y > top - room && y < bottom + room;

/** Whether an outline holds people who have no face of their own in it, such as a passer-by at the photo's edge. */
function hasStrangers({ mask, faces, photo: { width, height } }: People, things: readonly Thing[]): boolean {
  const isOwn = (thing: Thing) =>
    faces.some(({ left, right, top, bottom }) => isIn(thing, (left + right) / 2, (top + bottom) / 2));
  const people = things.filter(({ kind }) => kind === 0);
  const [own, others] = [people.filter(isOwn), people.filter((thing) => !isOwn(thing))];
  const room = Math.max(width, height) * 0.03;
  let [all, beside, strange] = [1, 0, 0];
  for (let at = 0; at < mask.length; at += 7) {
    if ((mask[at] as number) < 0.5) continue;
    all++;
    const [x, y] = [at % width, Math.floor(at / width)];
    if (own.some((thing) => isIn(thing, x, y, room))) continue;
    beside++;
    if (others.some((thing) => isIn(thing, x, y))) strange++;
  }
  // What is carried lies beside them too, but in nobody else's frame.
  return beside > all * 0.04 && strange > beside * 0.1;
}

/** Whether too much comes along in an outline that is nobody's, such as trails of light all around. */
const isMixed = async (user: UserPhoto, { mask, faces }: People): Promise<boolean> =>
  user.find('mixed', async () => (await strangeIn(await user.at(), mask, faces))?.isTooMuch === true);

/**
 * Somebody's head and shoulders, without what a body leans on, holds or stands on. Nothing for groups, and where it would be
 * blurred.
 */
export async function headAndShoulders(user: UserPhoto, people: People, size: Size): Promise<People | undefined> {
  const { faces, photo, mask } = people;
  const [face] = faces;
  if (!face || faces.length > 1 || user.isUncut || (await isMixed(user, people))) return undefined;
  const [middle, tall] = [(face.left + face.right) / 2, face.bottom - face.top];
  const scale = Math.min(size.height / 4.2, size.width / 2.6) / tall;
  if (scale > closest * Math.max(size.width / photo.width, size.height / photo.height)) return undefined;
  const cut = cutSides(mask, photo);
  const near = await laid(people, size, {
    scale,
    x: begin(size.width / 2 - middle * scale, size.width - photo.width * scale, cut.left, cut.right),
    y: begin(size.height * 0.26 - face.top * scale, size.height - photo.height * scale, cut.top, true),
  });
  const [first] = near.faces;
  const solid = pieces(
    Uint8Array.from(near.mask, (cover) => Number(cover > 0.5)),
    size.width,
  );
  const isAlone = solid.filter((piece) => piece.length > near.mask.length * 0.01).length === 1;
  return first && isAlone && !endsInAir(near, first) ? near : undefined;
}

/** Whether people can't be taken out of their photo without harm. */
export const belongsThere = async (user: UserPhoto, people: People): Promise<boolean> =>
  user.isUncut ||
  user.find('belongs-4', async () => {
    const { faces, photo } = people;
    const isSmall = faces.some(({ top, bottom }) => bottom - top < photo.height * smallestToCut);
    if (isSmall || faces.some((face) => endsInAir(people, face))) return true;
    return hasStrangers(people, await thingsIn(user)) || isMixed(user, people);
  });

/** The place as it would shine on what is behind people: brighter on bright walls. */
function shoneOn(picture: Picture, place: Picture, behind: Mask): void {
  const { width, height, data } = picture;
  const open = soften(behind, width, height, width / 60);
  // A sun or a moon would be a disc on the wall.
  const shine = blur(
    place.map((at) => at.map((value) => Math.min(value, 1.1)) as unknown as Color),
    width * 0.035,
  );
  for (let at = 0; at < open.length; at++) {
    const share = 0.75 * (open[at] as number) * smooth(1.15, 0.2, Math.floor(at / width) / height);
    const from = at * 4;
    const own = 0.14 + 1.4 * clamp(((data[from] as number) + 2 * (data[from + 1] as number)) / 3);
    for (let part = from; part < from + 3; part++)
      data[part] = (data[part] as number) * (1 - share) + (shine.data[part] as number) * share * own;
  }
}

/** Light that falls in from the side of a sun, a moon or a lamp, weaker on faces. */
function beam({ width, height }: Size, { key, from, level = 1 }: Light, isMirrored: boolean): Picture {
  const [x, y] = [from[0] * (isMirrored ? -1 : 1) > 0 ? 1.05 : -0.05, from[1] > 0 ? 0.9 : 0.05];
  const deep = key.map((value) => value ** 2.5) as unknown as Color;
  return Picture.paint({ width, height }, (u, v) =>
    scale(deep, 0.3 * level * Math.exp(-(Math.hypot(u / width - x, (v / height - y) * 0.8) ** 2) / 0.12)),
  );
}

/** Chairs, couches, beds and tables, screens, and what stands in kitchens and baths. */
const isOfRoom = ({ kind }: Thing) => [56, 57, 59, 60, 61, 62, 63, 66, 68, 69, 71, 72].includes(kind);

/** People where they are, in the light, the weather and below the sky of another place. */
export async function atHome(people: People, { home, ...away }: Scene, turn: number): Promise<Photo> {
  const { mask, faces } = people;
  const photo = faces.length ? wellLit(people.photo, mask, faces) : people.photo;
  if (home === 'print') return asPrint(await atHome(people, { ...away, behind: [], front: [] }, turn), away, turn);
  const scene = { ...away, ...home };
  const isMirrored = faces.length > 0 && isBetterMirrored(people, scene);
  const picture = tinted(photo, scene.light);
  const found = await skyOf(people.photo);
  // A pale wall goes on down to the floor.
  const sky = found?.subarray(-photo.width).some((cover) => cover > 0.5) ? undefined : found;
  const behind = mask.map((cover) => 1 - cover);
  if (sky)
    picture.over(
      (await backdrop(skyward(scene), photo, isMirrored)).mask(sky.map((cover, at) => cover * (behind[at] as number))),
    );
  else shoneOn(picture, await backdrop(scene, photo, isMirrored), behind);
  await lay(picture, { draw: async (size) => beam(size, scene.light, isMirrored), isLight: true }, people);
  // It snows in no room, and no flowers grow there: only light comes in.
  const isInside = !sky && (await findThings(people.photo)).some(isOfRoom);
  for (const layer of [...(scene.behind ?? []), ...(scene.front ?? [])])
    if (layer.isLight || !isInside) await lay(picture, layer, people, isMirrored);
  return fromArt(finish(picture, scene.finish));
}

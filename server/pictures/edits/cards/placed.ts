import type { Size } from '../../../art/kit/picture.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import type { Box } from '../../base/things.ts';
import { wellLit } from '../../base/tone.ts';
import { belongsThere, withoutSeat } from '../../places/at-home.ts';
import { begin, closest, cutSides, framed, laid, type People } from '../../places/frame.ts';
import { cutFaceless, cutOut } from '../../places/in-place.ts';
import { type Scene, setBefore } from '../../places/set-before.ts';
import type { Brief } from '../../recipe.ts';
import { Refusal } from '../../refusal.ts';
import { withClearFaces } from '../../techniques/clear-faces.ts';
import { drawable } from '../../techniques/sitters.ts';
import { marked } from '../../techniques/study.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { areInLampLight, inLampLight } from '../lamp-light.ts';

/** What a card makes its picture from. */
export interface CardBrief extends Brief {
  /** The size of the picture, in the form of the first photo. */
  size: Size;
}
export type Card = (brief: CardBrief) => Promise<Photo>;

/** Those whom a photo is of. Who can't be taken out of it brings all of it along. */
export async function outlined(user: UserPhoto): Promise<People> {
  const people = await cutOut(user);
  const faceless = people?.faces.length ? undefined : await cutFaceless(user);
  const found = faceless ?? people;
  if (!found?.faces.length && (!faceless || faceless.isPet)) throw new Refusal('Choose a photo with a person in it.');
  const { faces, mask } = found as People;
  const photo = await user.at();
  const lit = inLampLight({ photo, mask, faces }, found as People);
  if (lit && !(await belongsThere(user, found as People))) return lit;
  const isGroup = faces.length > 1 && faces.some(({ top, bottom }) => bottom - top > photo.height * 0.1);
  if (isGroup || !(await belongsThere(user, found as People))) return found as People;
  const near = await withoutSeat(user, found as People, photo);
  return near ?? { photo, faces, mask: new Float32Array(mask.length).fill(1) };
}

/** Whether somebody has brought all of their photo along. */
export const isAtHome = ({ mask }: People): boolean => mask.every((cover) => cover > 0.99);

/** Sets people before something, unless they have brought their own place. */
export const before = async (people: People, scene: Scene): Promise<Photo> =>
  isAtHome(people)
    ? people.photo
    : setBefore(
        people,
        areInLampLight(people) && !scene.isSignLit ? { ...scene, isSignLit: true, isFlashed: true } : scene,
      );

/** The largest face and the lowest row, in pixels of their photo. */
export function extentOf({ mask, faces, photo: { width } }: People) {
  const bottom = Math.floor(mask.findLastIndex((cover) => cover > 0.5) / width);
  const face = faces.reduce((a, b) => (b.bottom - b.top > a.bottom - a.top ? b : a));
  return { bottom, face, tall: face.bottom - face.top };
}

/** How far down somebody is seen below a chin, before whatever was in front of them. */
function endBelow({ mask, photo: { width, height } }: People, { left, right, top, bottom }: Face): number {
  const tall = bottom - top;
  const [from, to] = [Math.max(0, Math.floor(left)), Math.min(width, Math.ceil(right))];
  let [end, gap] = [Math.floor(bottom + tall * 0.5), 0];
  for (let y = end; y < height && gap < tall * 0.15; y++) {
    const covered = mask.subarray(y * width + from, y * width + to).reduce((sum, cover) => sum + cover, 0);
    if (covered > (to - from) * 0.85) [end, gap] = [y, 0];
    else gap++;
  }
  return end;
}

/**
 * The row at which a picture of people has to end. Friends at a table are seen down to it, each a little farther than the next:
 * below the first of them are torn clothes.
 */
function endOf(people: People, lowest: number): number {
  const { faces, photo } = people;
  const tallest = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const near = faces.filter(({ top, bottom }) => bottom - top > tallest * 0.4);
  const isStanding = lowest - Math.min(...near.map(({ top }) => top)) > tallest * 6.5;
  if (near.length < 2 || isStanding) return lowest;
  const first = Math.min(...near.map((face) => endBelow(people, face)));
  const chin = Math.max(...near.map(({ bottom }) => bottom));
  return first < photo.height * 0.97 ? Math.max(first, chin + tallest * 0.4) : lowest;
}

/** How far hair, hats and buns may rise above a face, in its heights. */
const [leastHair, mostHair] = [0.25, 0.95];

/** Where heads are, with their hair and hats: there nothing may be written. */
export const headsOf = ({ faces, mask, photo: { width } }: People): Box[] =>
  faces.map(({ left, right, top, bottom }) => {
    const [wide, tall] = [right - left, bottom - top];
    const [from, to] = [Math.max(0, Math.floor(left)), Math.min(width, Math.ceil(right))];
    const isSeen = (y: number) => mask.subarray(y * width + from, y * width + to).some((cover) => cover > 0.5);
    let crown = Math.max(0, Math.floor(top - tall * leastHair));
    while (crown > Math.max(0, top - tall * mostHair) && isSeen(crown - 1)) crown--;
    return { left: left - wide * 0.16, right: right + wide * 0.16, top: crown, bottom: bottom + tall * 0.04 };
  });

export interface Stand {
  /** How tall a face is, as a share of the picture's height. */
  tall: number;
  /** Where its middle is, in shares of the picture. */
  x: number;
  y: number;
}

/** Puts people into an empty picture. What their photo has cut off ends at the picture's edges, and nobody floats. */
export function placed(people: People, size: Size, { tall, x, y }: Stand): Promise<People> {
  const { photo, mask, faces } = people;
  if (!faces.length) return framed(people, size, { zoom: 1 });
  const { face, bottom: lowest, tall: seen } = extentOf(people);
  const bottom = endOf(people, lowest);
  const middle = (face.top + face.bottom) / 2;
  const wanted = (size.height * tall) / seen;
  const cut = cutSides(mask, photo);
  const [across, down] = [size.width / photo.width, size.height / photo.height];
  // Who is seen down to the chest only is taken a little closer, and lower.
  const near = Math.min(
    Math.max(across, down) * closest,
    wanted * 1.35,
    Math.max(wanted, (size.height * (1 - y)) / (bottom - middle)),
  );
  // No head is cut off at the picture's side, and nobody of a group.
  const group = faces.filter((other) => other.bottom - other.top > seen * 0.4);
  const [from, to] = [Math.min(...group.map((one) => one.left)), Math.max(...group.map((one) => one.right))];
  const [crown, chin] = [
    Math.min(...group.map((one) => one.top)) - seen * 0.45,
    Math.max(...group.map((one) => one.bottom)) + seen * (group.length > 1 ? 0.7 : 0.15),
  ];
  const most =
    group.length > 1
      ? Math.min(size.width / (to - from + 1.4 * seen), size.height / (chin - crown))
      : size.width / (1.9 * seen);
  const centre = (from + to) / 2;
  // Whom the photo cuts off at one side is taken from so close by that they don't stand at the picture's edge.
  const central = cut.left
    ? (size.width * x) / centre
    : cut.right
      ? (size.width * (1 - x)) / (photo.width - centre)
      : 0;
  const scale = Math.max(
    Math.min(most, Math.max(near, Math.min(central, (size.height * 0.46) / seen))),
    cut.left && cut.right ? across : 0,
    cut.top ? size.height / bottom : 0,
  );
  const [aside, room] = [size.width * x - centre * scale, size.width - photo.width * scale];
  // Nobody's chin is lower than the picture.
  const wish = Math.min(size.height * y - middle * scale, size.height - chin * scale);
  const above = Math.max(wish, size.height - bottom * scale, -crown * scale);
  return laid(people, size, {
    scale,
    x: begin(aside, room, cut.left, cut.right),
    y: cut.top ? Math.min(0, above) : above,
  });
}

/**
 * Whoever is drawn several times has to be cut out: a whole room four times over tells no story. Made ready for it once: lit, with
 * clear faces, and with marks for hair and skin.
 */
export async function heroOf(user: UserPhoto): Promise<People> {
  const hero = await outlined(user);
  if (isAtHome(hero)) throw new Refusal('Choose a close photo that shows the face from the front.');
  const known = await marked(hero);
  const { photo, mask, faces } = known;
  const clear = await withClearFaces(wellLit(photo, mask, faces), photo, known);
  return { ...known, photo: await drawable(clear, { ...known, isPet: !faces.length }) };
}

import type { Size } from '../../../art/kit/picture.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { facelessOf } from '../../base/subject.ts';
import { withShoulder } from '../../looks/together.ts';
import { belongsThere, headAndShoulders } from '../../places/at-home.ts';
import { begin, cutSides, laid, type People } from '../../places/frame.ts';
import { cutOut } from '../../places/in-place.ts';
import type { Brief } from '../../recipe.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';

/** What a card makes its picture from. */
export interface CardBrief extends Brief {
  /** The size of the picture, in the form of the first photo. */
  size: Size;
}
export type Card = (brief: CardBrief) => Promise<Photo>;

export async function outlined(photo: UserPhoto): Promise<People> {
  const people = await cutOut(photo);
  if (!people?.faces.length) {
    const isSomebody = (await facelessOf(photo)) !== undefined;
    throw new Refusal(
      isSomebody ? 'Choose a closer photo that shows the face.' : 'Choose a photo with a person in it.',
    );
  }
  const { faces, photo: whole } = people;
  const isGroup = faces.length > 1 && faces.some(({ top, bottom }) => bottom - top > whole.height * 0.1);
  // Of somebody at a table, or far away, only a piece would be left.
  if (!isGroup && (await belongsThere(photo, people)) && !(await headAndShoulders(photo, people, whole)))
    throw new Refusal('Choose a closer photo that shows the face.');
  return people;
}

/** People with round shoulders where the photo cuts them off, so that they can stand anywhere, or at the left. */
export async function freed(photo: UserPhoto, isAtLeft = false): Promise<People> {
  const people = await outlined(photo);
  const cut = cutSides(people.mask, people.photo);
  const ends = people.faces.toSorted((a, b) => a.left - b.left);
  let { mask } = people;
  if (cut.left && !isAtLeft) mask = withShoulder(mask, people.photo, ends[0] as Face, 'left');
  if (cut.right) mask = withShoulder(mask, people.photo, ends.at(-1) as Face, 'right');
  return { ...people, mask };
}

/** The largest face and the outline, in pixels of their photo. */
export function extentOf({ mask, faces, photo: { width } }: People) {
  let [left, right, bottom] = [width, 0, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    const x = at % width;
    if (x < left) left = x;
    if (x > right) right = x;
    bottom = Math.floor(at / width);
  }
  const face = faces.reduce((a, b) => (b.bottom - b.top > a.bottom - a.top ? b : a));
  return { left, right, bottom, face, tall: face.bottom - face.top };
}

interface Stand {
  /** How tall a face is, as a share of the picture's height. */
  tall: number;
  /** Where its middle is, in shares of the picture. */
  x: number;
  y: number;
  /** With nobody beside them: what the photo has cut ends at the picture's sides. */
  isAlone?: boolean;
  /** With somebody to their right only. */
  isAtLeft?: boolean;
}

/** Puts people into an empty picture; nobody floats above its lower edge. */
export function placed(
  people: People,
  size: Size,
  { tall, x, y, isAlone = false, isAtLeft = false }: Stand,
): Promise<People> {
  const { photo, mask } = people;
  const { face, bottom, tall: seen } = extentOf(people);
  const middle = (face.top + face.bottom) / 2;
  const wanted = (size.height * tall) / seen;
  const cut = cutSides(mask, photo);
  const [left, right] = [cut.left && (isAlone || isAtLeft), cut.right && isAlone];
  // Who is seen down to the chest only is taken a little closer, and lower.
  const near = Math.min(wanted * 1.35, Math.max(wanted, (size.height * (1 - y)) / (bottom - middle)));
  const own = size.width / photo.width;
  // Nobody of a group is cut off at the picture's side.
  const group = isAlone ? people.faces.filter((other) => other.bottom - other.top > seen * 0.4) : [face];
  const [from, to] = [Math.min(...group.map((one) => one.left)), Math.max(...group.map((one) => one.right))];
  const widest = group.length > 1 ? size.width / (to - from + 1.4 * seen) : Number.POSITIVE_INFINITY;
  const scale = isAlone ? Math.min(widest, Math.max(near, left && right ? own : own * 0.75)) : near;
  const [aside, room] = [size.width * x - ((from + to) / 2) * scale, size.width - photo.width * scale];
  return laid(people, size, {
    scale,
    x: begin(aside, room, left, right),
    y: Math.max(size.height * y - middle * scale, size.height - bottom * scale),
  });
}

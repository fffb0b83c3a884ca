import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { layOver } from '../base/people.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { cutSides, laid, type People } from '../places/frame.ts';
import { at, awayTo, cutOut, type Turn } from '../places/in-place.ts';
import { type Scene, setBefore } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { isJoined, needCloseness, needCompany } from './company.ts';

/** How tall a face becomes, and where it is, as shares of the picture's height. */
const [tall, middle] = [0.28, 0.42];
/** How wide each photo lies in the picture, as a share. */
const touching = 0.58;

/** How large a photo becomes, so that all faces have one size. */
function scaleOf({ faces: [face], photo: { height } }: People, size: Size): number {
  if (!face) throw new Error('Somebody without a face was cut out.');
  const wanted = Math.min(size.height * tall, size.width * 0.25) / (face.bottom - face.top);
  // The photo has to reach down to the picture's lower edge.
  return Math.min(
    wanted * 1.4,
    Math.max(wanted, (size.height * (1 - middle)) / (height - (face.top + face.bottom) / 2)),
  );
}

/** How much nearer the camera has to come so that two people touch: their photos end close to them. */
function nearerFor(people: readonly People[], size: Size): number {
  const missing = people.map((one) => (touching * size.width) / (one.photo.width * scaleOf(one, size)));
  return clamp(Math.max(...missing), 1, 1.3);
}

/** Puts somebody to the left or to the right. */
async function beside(people: People, size: Size, side: 'left' | 'right', nearer: number): Promise<People> {
  const { photo, mask } = people;
  const [face] = people.faces as [Face];
  const { width, height } = photo;
  const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  const scale = nearer * scaleOf(people, size);
  const [least, most] = [size.width - width * scale, 0];
  const spot = {
    scale,
    x: side === 'left' ? Math.min(most, size.width * 0.34 - x * scale) : Math.max(least, size.width * 0.66 - x * scale),
    y: Math.max(size.height * middle - y * scale, size.height - height * scale),
  };
  const towards = side === 'left' ? 'right' : 'left';
  const rounded = cutSides(mask, photo)[towards] ? withShoulder(mask, photo, face, towards) : mask;
  return laid({ photo, mask: rounded, faces: [face] }, size, spot);
}

/** Gives somebody a round shoulder where the photo ends. Hair and raised arms beside the head stay as they are. */
function withShoulder(mask: Mask, { width }: Size, face: Face, side: 'left' | 'right'): Mask {
  const [middle, tall] = [(face.left + face.right) / 2, face.bottom - face.top];
  const edge = side === 'left' ? middle : width - middle;
  const head = Math.min(tall * 0.8, edge * 0.7);
  const cheek = Math.round(face.bottom - tall * 0.3) * width;
  // Who is seen down to the collar only, or draws the shoulders up, gets round ones all the same.
  const room = clamp((mask.length / width - face.bottom) / tall, 0.1, 1.4) * tall;
  let start = cheek + Math.round(side === 'left' ? middle - head : middle + head);
  while ((mask[start] ?? 1) < 0.5) start += width;
  const [from, to] = [Math.min(face.bottom + room * 0.21, Math.floor(start / width)), face.bottom + room];
  return mask.map((cover, at) => {
    const x = at % width;
    const out = ((side === 'left' ? middle - x : x - middle) - head) / (edge - head);
    if (out <= 0 || edge <= head || (mask[cheek + x] ?? 0) > 0.5) return cover;
    const line = from + (to - from) * (1 - Math.sqrt(Math.max(0, 1 - out * out)));
    return cover * smooth(line - 2, line + 2, Math.floor(at / width));
  });
}

/** Whether somebody stands before another's face. */
function hides({ mask, photo: { width } }: People, { faces }: People): boolean {
  return faces.some(({ left, right, top, bottom }) =>
    [0.2, 0.5, 0.8].some((share) => {
      const at = Math.round((top + bottom) / 2) * width + Math.round(left + (right - left) * share);
      return (mask[at] ?? 0) > 0.5;
    }),
  );
}

/** Whether a photo cuts off hair beside a face: then somebody else has to be before that edge. */
function endsAtHead({ mask, faces, photo: { width } }: People, side: 'left' | 'right'): boolean {
  const [{ top, bottom }] = faces as [Face];
  const x = side === 'left' ? 2 : width - 3;
  let count = 0;
  for (let y = Math.max(0, Math.round(top)); y < bottom; y++) count += Number((mask[y * width + x] as number) > 0.5);
  return count > (bottom - top) * 0.1;
}

/** One before the other, with some shadow between them. */
export function joined(behind: People, before: People): People {
  const { width, height } = before.photo;
  const shade = soften(before.mask, width, height, width / 40);
  const data = behind.photo.data.map((value, index) => value * (1 - 0.45 * (shade[Math.floor(index / 3)] as number)));
  return {
    photo: layOver({ ...behind.photo, data }, before.photo, before.mask),
    mask: behind.mask.map((cover, index) => cover + (1 - cover) * (before.mask[index] as number)),
    faces: [...before.faces, ...behind.faces],
  };
}

const places: readonly [Scene, Scene, Scene, Scene] = [
  inView('beach-dusk-1'),
  inView('flowers-dusk-3'),
  inView('petals-day-1'),
  inView('village-dusk-1'),
];

const sceneOf = (turn: Pick<Turn, 'turn'>): Scene => at(turn, places);

const both = awayTo(sceneOf);

/** Two people in one picture: from two photos, which come side by side, or from one of both. */
export const together: Recipe = async (brief) => {
  const { photo, size, variant } = brief;
  const whole = await photo.at();
  const { width, height } = size ?? whole;
  if (!isJoined(whole)) {
    await needCompany(photo, 'Choose a photo of at least two people, or one photo of each.');
    needCloseness((await cutOut(photo))?.faces ?? []);
    return both(brief);
  }
  const [left, right] = await Promise.all((await photo.halves()).map(cutOut));
  if (!left || !right) throw new Refusal('Choose a photo with a face in it.');
  // Nobody is left out, or comes along without a head.
  if (left.faces.length > 1 || right.faces.length > 1)
    throw new Refusal('Choose a photo of at least two people, or one photo of each.');
  const nearer = nearerFor([left, right], { width, height });
  const [one, other] = await Promise.all([
    beside(left, { width, height }, 'left', nearer),
    beside(right, { width, height }, 'right', nearer),
  ]);
  const isTurnOfLeft = endsAtHead(right, 'left') || (variant % 2 === 1 && !endsAtHead(left, 'right'));
  const isLeftBefore = hides(other, one) || (isTurnOfLeft && !hides(one, other));
  const people = isLeftBefore ? joined(other, one) : joined(one, other);
  return setBefore(people, sceneOf({ turn: variant % 4 }));
};

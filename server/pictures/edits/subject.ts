import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { withoutSpecks } from '../base/people.ts';
import { type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { followEdges } from '../base/planes.ts';
import { ask, look, outputOf } from '../base/vision.ts';
import type { People } from '../places/frame.ts';
import type { UserPhoto } from '../user-photo.ts';
import { outlineIn } from './outline.ts';

/** Pixels a side of what the detector looks at. */
const side = 512;
/** It answers with the hundred things that it is surest of, in six numbers each. */
const answers = 100 * 6;
const leastScore = 0.25;
/** What others lie on: couch, bed and table. */
const grounds = [57, 59, 60];

interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
const areaOf = ({ left, top, right, bottom }: Box) => (right - left) * (bottom - top);

/** From birds to giraffes. */
const isAnimal = (kind: number) => kind >= 14 && kind <= 23;

/** The main things of a photo, in its pixels. */
async function findThings(photo: Photo, isWanted: (kind: number) => boolean = () => true): Promise<Box[]> {
  const { width, height } = photo;
  const square = Math.max(width, height);
  const view = { x: width / 2, y: height / 2, width: square, height: square };
  const rows = outputOf(await ask('centernet', side, look(photo, view, side), [1, 0]), answers);
  const [scale, x, y] = [square / side, (width - square) / 2, (height - square) / 2];
  const found: (Box & { isGround: boolean })[] = [];
  for (let row = 0; row < answers; row += 6) {
    const [left = 0, top = 0, right = 0, bottom = 0, score = 0, kind = 0] = rows.subarray(row, row + 6);
    if (score < leastScore || !isWanted(kind)) continue;
    found.push({
      left: Math.max(0, left * scale + x),
      top: Math.max(0, top * scale + y),
      right: Math.min(width, right * scale + x),
      bottom: Math.min(height, bottom * scale + y),
      isGround: grounds.includes(kind),
    });
  }
  const main = found.some(({ isGround }) => !isGround) ? found.filter(({ isGround }) => !isGround) : found;
  const least = Math.max(width * height * 0.015, ...main.map((box) => areaOf(box) * 0.2));
  return main.filter((box) => areaOf(box) >= least);
}

/** Boxes are a little off. What a photo's edge cuts off goes on beyond it. */
function roomOf({ left, top, right, bottom }: Box, { width, height }: Size): Box {
  const [x, y] = [(right - left) * 0.06, (bottom - top) * 0.06];
  const isCut = { left: left < x, top: top < y, right: right > width - x, bottom: bottom > height - y };
  return {
    left: left - x * (isCut.left ? 5 : 1),
    top: top - y * (isCut.top ? 5 : 1),
    right: right + x * (isCut.right ? 5 : 1),
    bottom: bottom + y * (isCut.bottom ? 5 : 1),
  };
}

/** How far a point lies within a box: 1 in its middle, 0 at its edge and beyond. Corners are farther out. */
function depthIn({ left, top, right, bottom }: Box, x: number, y: number): number {
  const across = Math.abs((2 * x - left - right) / (right - left));
  const down = Math.abs((2 * y - top - bottom) / (bottom - top));
  return across < 1 && down < 1 ? Math.max(0.02, 1 - across ** 3 - down ** 3) : 0;
}

async function outlineOf(photo: Photo, boxes: readonly Box[]): Promise<Mask> {
  const { width, height } = photo;
  const rooms = boxes.map((box) => roomOf(box, photo));
  const near = new Float32Array(width * height).map((_, at) =>
    Math.max(...rooms.map((room) => depthIn(room, (at % width) + 0.5, Math.floor(at / width) + 0.5))),
  );
  const found = await outlineIn(photo, near);
  return followEdges(photo, found, Math.max(width, height) / 90).map((value) => smooth(0.3, 0.7, value));
}

/** What a photo is of: its people, or else its main things, which have no faces. Nothing where neither is found. */
export async function subjectOf(user: UserPhoto, longest: number): Promise<Pick<People, 'mask' | 'faces'> | undefined> {
  const people = await user.people(longest);
  if (people?.some((value) => value > 0.5)) return { mask: people, faces: await user.faces(longest) };
  const found = await user.find('things', async () => {
    const photo = await user.at();
    const boxes = await findThings(photo);
    const mask = boxes.length ? await outlineOf(photo, boxes) : undefined;
    return mask?.some((value) => value > 0.5) ? mask : undefined;
  });
  if (!found) return undefined;
  const [small, { width, height }] = [await user.at(), await user.at(longest)];
  return { mask: small.width === width ? found : await resizeMask(found, small, width, height), faces: [] };
}

/** The animals of a photo without people, if they are large enough to be taken somewhere else. */
export async function animalsOf(user: UserPhoto): Promise<Mask | undefined> {
  return user.find('animals-2', async () => {
    const photo = await user.at();
    const boxes = await findThings(photo, isAnimal);
    const mask = boxes.length ? withoutSpecks(await outlineOf(photo, boxes), photo, []) : undefined;
    const share = (mask?.reduce((sum, value) => sum + value, 0) ?? 0) / photo.width / photo.height;
    return share > 0.08 && share < 0.9 ? mask : undefined;
  });
}

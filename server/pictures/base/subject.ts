import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { People } from '../places/frame.ts';
import type { UserPhoto } from '../user-photo.ts';
import { withFineEdges } from './foreground.ts';
import { outlineIn } from './outline.ts';
import { type Mask, resizeMask } from './photo.ts';
import { followEdges, pieces, soften } from './planes.ts';
import { personIn } from './seen-people.ts';
import { withoutHaze, withoutSpecks } from './specks.ts';
import { withTail } from './tails.ts';
import { areaOf, type Box, type Thing, thingsIn } from './things.ts';

/** What others lie on: couch, bed and table. */
const grounds = [57, 59, 60];

const isPerson = (kind: number) => kind === 0;
/** From birds to giraffes. */
const isAnimal = (kind: number) => kind >= 14 && kind <= 23;

/** The main things of a photo, in its pixels. */
async function mainThings(user: UserPhoto, isWanted: (kind: number) => boolean = () => true): Promise<Thing[]> {
  const { width, height } = await user.at();
  const found = (await thingsIn(user))
    .filter(({ kind }) => isWanted(kind))
    .map((thing) => ({ ...thing, isGround: grounds.includes(thing.kind) }));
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

/** All of the foreground that hangs together with what is in some place: a saucer belongs to its cup. */
function foregroundAt(place: Mask, foreground: Mask, { width, height }: Size): Mask {
  const own = new Float32Array(foreground.length);
  for (const piece of pieces(
    Uint8Array.from(foreground, (value) => Number(value > 0.5)),
    width,
  ))
    if (piece.filter((at) => (place[at] as number) > 0).length > piece.length * 0.35)
      for (const at of piece) own[at] = 1;
  const near = soften(own, width, height, Math.max(width, height) / 150);
  return foreground.map((value, at) => smooth(0.3, 0.95, value) * smooth(0.02, 0.2, near[at] as number));
}

async function outlineOf(user: UserPhoto, boxes: readonly Box[]): Promise<Mask> {
  const [photo, foreground] = [await user.at(), await user.foreground()];
  const { width, height } = photo;
  const rooms = boxes.map((box) => roomOf(box, photo));
  const near = new Float32Array(width * height).map((_, at) =>
    Math.max(...rooms.map((room) => depthIn(room, (at % width) + 0.5, Math.floor(at / width) + 0.5))),
  );
  const seen = foregroundAt(near, foreground, photo);
  const middle = near.map((depth) => Number(depth > 0.6));
  const held = sumOf(middle.map((isMiddle, at) => isMiddle * (seen[at] as number)));
  // A sitting dog fills only half of its frame, but all of the foreground there is the dog.
  const inside = sumOf(seen.map((cover, at) => cover * Number((near[at] as number) > 0)));
  const isWhole = inside > sumOf(near.map((depth) => Number(depth > 0))) * 0.3 && inside > sumOf(seen) * 0.85;
  if (isWhole || held > sumOf(middle) * 0.65) return withoutHaze(seen, photo);
  const found = await outlineIn(photo, near);
  const rough = followEdges(photo, found, Math.max(width, height) / 90).map((value) => smooth(0.3, 0.7, value));
  return withFineEdges(photo, rough, foreground);
}

/** The outline of things, or of animals with their tails. */
async function wholeOutlineOf(user: UserPhoto, things: readonly Thing[]): Promise<Mask> {
  const outline = await outlineOf(user, things);
  if (!things.every(({ kind }) => isAnimal(kind))) return outline;
  return withTail(await user.at(), outline, {
    left: Math.min(...things.map(({ left }) => left)),
    right: Math.max(...things.map(({ right }) => right)),
    top: Math.min(...things.map(({ top }) => top)),
    bottom: Math.max(...things.map(({ bottom }) => bottom)),
  });
}

const sumOf = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);

/** What a photo is of: its people, or else its main things, which have no faces. Nothing where neither is found. */
export async function subjectOf(user: UserPhoto, longest: number): Promise<Pick<People, 'mask' | 'faces'> | undefined> {
  const people = await user.people(longest);
  if (people?.some((value) => value > 0.5)) return { mask: people, faces: await user.faces(longest) };
  const found = await user.find('things-6', async () => {
    const boxes = await mainThings(user);
    const mask = boxes.length ? await wholeOutlineOf(user, boxes) : undefined;
    return mask?.some((value) => value > 0.5) ? mask : undefined;
  });
  if (!found) return undefined;
  const [small, { width, height }] = [await user.at(), await user.at(longest)];
  return { mask: small.width === width ? found : await resizeMask(found, small, width, height), faces: [] };
}

/** The animals of a photo without people, if they are large enough to be taken somewhere else. */
export async function animalsOf(user: UserPhoto): Promise<Mask | undefined> {
  return user.find('animals-10', async () => {
    const photo = await user.at();
    const boxes = await mainThings(user, isAnimal);
    const mask = boxes.length ? withoutSpecks(await wholeOutlineOf(user, boxes), photo, []) : undefined;
    const share = (mask ? sumOf(mask) : 0) / photo.width / photo.height;
    return share > 0.08 && share < 0.9 ? mask : undefined;
  });
}

/** The pets beside people: nobody wants to be taken to a beach without their dog. Who touches them goes along anyway. */
export async function petsIn(user: UserPhoto): Promise<Mask | undefined> {
  return user.find('pets-2', async () => {
    const photo = await user.at();
    const { width, height } = photo;
    const boxes = (await thingsIn(user)).filter(
      (thing) => isAnimal(thing.kind) && areaOf(thing) > width * height * 0.01,
    );
    if (!boxes.length) return undefined;
    const rooms = boxes.map((box) => roomOf(box, photo));
    const isNear = (x: number, y: number) => rooms.some((room) => depthIn(room, x, y) > 0);
    return (await user.foreground()).map((cover, at) =>
      isNear((at % width) + 0.5, Math.floor(at / width) + 0.5) ? smooth(0.3, 0.9, cover) : 0,
    );
  });
}

/** Small heads without the few hairs that blow before them: of those, only a scrap of the sky is left. */
function withoutWisps(outline: Mask, foreground: Mask, { width, height }: Size, boxes: readonly Box[]): Mask {
  const own = outline.slice();
  for (const { left, right, top, bottom } of boxes) {
    const head = Math.max((bottom - top) / 7, (right - left) / 3);
    const small = smooth(110, 80, head);
    if (!small) continue;
    const near = soften(
      foreground.map((value) => smooth(0.85, 0.97, value)),
      width,
      height,
      head / 25,
    );
    for (let y = Math.max(0, Math.floor(top - head / 2)); y < Math.min(height, top + head * 1.2); y++)
      for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x++) {
        const at = y * width + x;
        own[at] = (own[at] as number) * (1 - small * smooth(0.4, 0.1, near[at] as number));
      }
  }
  return own;
}

/** Those whose faces can't be seen: who turns away, or stands too far off. */
export async function facelessOf(user: UserPhoto): Promise<Mask | undefined> {
  return user.find('faceless-11', async () => {
    const photo = await user.at();
    const { width, height } = photo;
    const mask = new Float32Array(width * height);
    const boxes = await mainThings(user, isPerson);
    if (!boxes.length) return undefined;
    const all = { x: width / 2, y: height / 2, width, height };
    const far = await personIn(photo, all);
    for (const box of boxes) {
      const side = Math.max(box.right - box.left, box.bottom - box.top) * 1.25;
      const view = { x: (box.left + box.right) / 2, y: (box.top + box.bottom) / 2, width: side, height: side };
      const near = await personIn(photo, view);
      const { left, right, top, bottom } = roomOf(box, photo);
      for (let y = Math.max(0, Math.ceil(top)); y < Math.min(height, bottom); y++)
        for (let x = Math.max(0, Math.ceil(left)); x < Math.min(width, right); x++) {
          const at = y * width + x;
          // Bags and walls beside somebody are only taken for them from close by.
          const seen = (near[at] as number) * smooth(0.05, 0.3, far[at] as number);
          mask[at] = Math.max(mask[at] as number, seen);
        }
    }
    const fine = followEdges(photo, mask, Math.max(width, height) / 90).map((value) => smooth(0.3, 0.7, value));
    const edged = withFineEdges(photo, withoutSpecks(fine, photo, []), await user.foreground());
    // In a small face, a bright spot is a hole.
    const solid = withoutSpecks(withoutWisps(edged, await user.foreground(), photo, boxes), photo, [], 0.0003);
    const outline = withoutHaze(solid, photo);
    return sumOf(outline) > 0.025 * width * height ? outline : undefined;
  });
}

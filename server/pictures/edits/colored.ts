import { clamp, smooth } from '../../art/kit/color.ts';
import { colorOf } from '../../words/colors.ts';
import type { Color, Part } from '../../words/table.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { grow, pieces } from '../base/planes.ts';
import { type Reason, Refusal } from '../refusal.ts';
import { garmentsOf } from '../tools/bodies/garment-of.ts';
import { partsIn } from '../tools/bodies/worn.ts';
import { ofHex } from '../tools/colours.ts';
import { dyedCloth } from '../tools/dyed-cloth.ts';
import { dyed, tooDark } from '../tools/dyed-hair.ts';
import type { Place } from '../tools/faces/cut.ts';
import { faceIn, isDrawn } from '../tools/faces/face.ts';
import { FaceCanvas } from '../tools/faces/face-canvas.ts';
import { lipstick } from '../tools/makeup.ts';
import type { UserPhoto } from '../user-photo.ts';

/** Golden hair isn't made of gold, and red hair is no fire engine. */
export const hairColours: Partial<Record<Color, string>> = { gold: '#dfbd93', red: '#a03a20' };
/** Dyed cloth is deeper in colour than paint. */
export const clothColours: Partial<Record<Color, string>> = {
  red: '#b32a2b',
  orange: '#d5762f',
  yellow: '#e0b440',
  green: '#2f7449',
  blue: '#2f62ad',
  purple: '#6f4aa6',
  pink: '#e08fb0',
  gold: '#cf9f3c',
};
/** Those that eyes have by themselves. */
const eyeColours: Partial<Record<Color, string>> = {
  blue: '#6c9cc4',
  green: '#7a9a68',
  brown: '#6e4a2e',
  black: '#33241c',
  gold: '#a8803c',
  grey: '#8a99a4',
};

/** The iris lies where an eye is darkest; its size hardly differs from one to another. */
async function irises(photo: Photo, face: Face, colour: string): Promise<Photo> {
  if (await isDrawn(photo, face)) throw new Refusal('Choose a real photo, not a drawing.');
  const canvas = await FaceCanvas.of(photo, face);
  const { light } = canvas.colours;
  const { width } = canvas.photo;
  for (const ring of rings.eyes) {
    const open = await canvas.area(canvas.at(ring));
    const [x, y, sum] = [0, 0, 1e-6];
    const found = { x, y, sum };
    for (const [at, cover] of open.entries()) {
      const weight = cover * clamp(0.75 - (light[at] as number)) ** 2;
      found.x += (at % width) * weight;
      found.y += Math.floor(at / width) * weight;
      found.sum += weight;
    }
    const middle: Place = [found.x / found.sum, found.y / found.sum];
    const iris = canvas.blur(await canvas.spots([{ at: middle, rx: 0.07, ry: 0.07 }]), 0.008);
    // Pupil, lashes and the light in the eye stay.
    const painted = iris.map(
      (value, at) =>
        value * (open[at] as number) * smooth(0.08, 0.25, light[at] as number) * smooth(0.95, 0.8, light[at] as number),
    );
    canvas.lay(painted, { colour, cover: 0.8, shade: 0.2 });
  }
  return canvas.done();
}

/** What gets a colour by itself: what lies behind people is seen to later, skin keeps its own, and teeth are only ever white. */
const others = ['background', 'wall', 'sky', 'skin', 'teeth'] as const;
type Colorable = Exclude<Part, (typeof others)[number]>;
export const isColorable = (part: Part): part is Colorable => !others.some((other) => other === part);

/** What passes for hair below a chin, and hangs together with none above it: a shadow in a collar. */
function withoutStray(hair: Mask, faces: readonly Face[], width: number): Mask {
  const step = 4;
  const [w, h] = [Math.ceil(width / step), Math.ceil(hair.length / width / step)];
  const solid = new Uint8Array(w * h);
  for (let at = 0; at < solid.length; at++)
    solid[at] = Number((hair[Math.floor(at / w) * step * width + (at % w) * step] as number) > 0.1);
  const chin = Math.min(...faces.map(({ top, bottom }) => top + (bottom - top) * 0.85)) / step;
  const found = pieces(solid, w);
  const most = Math.max(0, ...found.map((piece) => piece.length)) * 0.15;
  const stray = new Float32Array(w * h);
  for (const piece of found)
    if (piece.length < most && piece.every((at) => Math.floor(at / w) > chin)) for (const at of piece) stray[at] = 1;
  if (!stray.includes(1)) return hair;
  const near = grow(stray, w, h, 2);
  return hair.map((cover, at) => {
    const [x, y] = [Math.floor((at % width) / step), Math.floor(Math.floor(at / width) / step)];
    return cover && cover * (1 - (near[y * w + x] as number));
  });
}

/** Hair without the stubble of shaved heads, on which a colour would be a stain. */
export function fullHair(found: Mask, faces: readonly Face[], width: number): Mask {
  const hair = withoutStray(found, faces, width);
  const nearest = (at: number) => {
    const far = faces.map(({ left, right, top, bottom }) => {
      const [x, y] = [(left + right) / 2, (top + bottom) / 2];
      return Math.hypot((at % width) - x, Math.floor(at / width) - y) / (bottom - top);
    });
    return far.indexOf(Math.min(...far));
  };
  const sums = new Float32Array(faces.length);
  for (let at = 0; at < hair.length; at += 5)
    if ((hair[at] as number) > 0.5) sums[nearest(at)] = (sums[nearest(at)] as number) + 5;
  const isFull = faces.map(
    ({ left, right, top, bottom }, one) => (sums[one] as number) > 0.3 * (right - left) * (bottom - top),
  );
  return isFull.every(Boolean) ? hair : hair.map((cover, at) => (cover && isFull[nearest(at)] ? cover : 0));
}

const forFaces: readonly Reason[] = [
  'Choose a close photo that shows the face from the front.',
  'Choose a photo that shows the face from the front.',
];
/** Whose clothes or hair should change isn't asked for a face. */
const insteadOfFace =
  (reason: Reason) =>
  (error: unknown): never => {
    throw error instanceof Refusal && forFaces.includes(error.reason) ? new Refusal(reason) : error;
  };
export const unclearClothes = insteadOfFace('Choose a photo that shows the clothes clearly.');
/** Around a face that is hardly seen, hair is in the dark or in coloured light as well. */
export const unclearHair = insteadOfFace(tooDark);

async function colouredHair(user: UserPhoto, photo: Photo, colour: string, longest: number): Promise<Photo> {
  if (isColourless(await user.at())) throw new Refusal('Choose a photo in color.');
  const faces = await user.faces(longest);
  if (!faces.length) throw new Refusal('Choose a photo that shows more hair.');
  const face = await faceIn(user, longest).catch(unclearHair);
  const hair = fullHair((await partsIn(user, longest)).hair, faces, photo.width);
  return dyed(photo, face, hair, { colour });
}

/** A part of the photo in another colour. */
export async function colored(
  user: UserPhoto,
  photo: Photo,
  part: Colorable,
  name: Color,
  longest: number,
): Promise<Photo> {
  const colour = colorOf[name];
  if (part === 'clothes') {
    const isGrey = name === 'white' || name === 'grey' || name === 'black';
    if (!isGrey && isColourless(await user.at())) throw new Refusal('Choose a photo in color.');
    const garments = await garmentsOf(user, longest).catch(unclearClothes);
    const dye = ofHex(clothColours[name] ?? colour);
    return garments.reduce((made, { worn, tall }) => dyedCloth(made, tall, worn, dye), photo);
  }
  if (part === 'hair') return colouredHair(user, photo, hairColours[name] ?? colour, longest);
  const face = await faceIn(user, longest);
  if (part === 'eyes') return irises(photo, face, eyeColours[name] ?? colour);
  return lipstick(photo, face, colour);
}

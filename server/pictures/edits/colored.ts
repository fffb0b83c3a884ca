import { clamp, smooth } from '../../art/kit/color.ts';
import { colorOf } from '../../words/colors.ts';
import type { Color, Part } from '../../words/table.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { Refusal } from '../refusal.ts';
import { partsIn } from '../tools/bodies/worn.ts';
import { ofHex } from '../tools/colours.ts';
import { dyedCloth, garmentIn } from '../tools/dyed-cloth.ts';
import { dyed } from '../tools/dyed-hair.ts';
import type { Place } from '../tools/faces/cut.ts';
import { faceIn, isDrawn, tallOf } from '../tools/faces/face.ts';
import { FaceCanvas } from '../tools/faces/face-canvas.ts';
import { lipstick } from '../tools/makeup.ts';
import type { UserPhoto } from '../user-photo.ts';

/** Golden hair isn't made of gold, and red hair is no fire engine. */
export const hairColours: Partial<Record<Color, string>> = { gold: '#dfbd93', red: '#a03a20' };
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

/** Hair without the stubble of shaved heads, on which a colour would be a stain. */
export function fullHair(hair: Mask, faces: readonly Face[], width: number): Mask {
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

/** A part of the photo in another colour. */
export async function colored(
  user: UserPhoto,
  photo: Photo,
  part: Colorable,
  name: Color,
  longest: number,
): Promise<Photo> {
  const colour = colorOf[name];
  const face = await faceIn(user, longest);
  if (part === 'eyes') return irises(photo, face, eyeColours[name] ?? colour);
  if (part === 'lips') return lipstick(photo, face, colour);
  if (part === 'clothes') return dyedCloth(photo, tallOf(face), await garmentIn(user, longest), ofHex(colour));
  if (isColourless(await user.at())) throw new Refusal('Choose a photo in color.');
  const hair = fullHair((await partsIn(user, longest)).hair, await user.faces(longest), photo.width);
  return dyed(photo, face, hair, { colour: hairColours[name] ?? colour, shine: 0.7 });
}

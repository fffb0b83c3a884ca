import type { Size } from '../../art/kit/picture.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face, Point } from '../base/faces.ts';
import { crop, type Photo, resize } from '../base/photo.ts';
import { sharpSize } from '../base/tone.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { mostTurned, turned } from '../tools/faces/face.ts';
import { UserPhoto } from '../user-photo.ts';
import { headshotOf, longest } from './headshot.ts';
import { portraitTemplates } from './sets.ts';

const usualSize: Size = { width: 900, height: 1080 };
/** Pixels of sharp face across. With fewer, a portrait is a blur. */
const narrowest = 70;
/** Beyond this, sharpness is no question any more. */
const sharpEnough = 400;
/** In sizes of the face. */
const smallestHat = 0.08;

/** Whether a selfie shows all of a face, and that from the front. */
function isWhole(face: Face, { width }: Size): boolean {
  const [, hairline] = face.points[10] as Point;
  const beside = Math.min(face.left, width - face.right);
  const hasRoom = beside > (face.right - face.left) * 0.05 && hairline > (face.bottom - face.top) * 0.03;
  return hasRoom && turned(face) <= mostTurned;
}

/** How many pixels a face would have across if none of them were blurred. */
async function sharpWidth(photo: Photo, { left, right, top, bottom }: Face): Promise<number> {
  const [x, y] = [Math.max(0, Math.floor(left)), Math.max(0, Math.floor(top))];
  const [width, height] = [Math.min(photo.width, right) - x, Math.min(photo.height, bottom) - y].map(Math.floor);
  if (!width || !height || width < narrowest) return width ?? 0;
  const face = await crop(photo, { left: x, top: y, width, height });
  const scale = Math.min(1, sharpEnough / width);
  return width * scale * (await sharpSize(await resize(face, width * scale, height * scale)));
}

/** Those that show a face down from the brows; those that cut some of it off only when there are no others. */
async function usable(selfies: readonly UserPhoto[]): Promise<UserPhoto[]> {
  const [whole, rest]: [UserPhoto[], UserPhoto[]] = [[], []];
  let isBlurred = false;
  for (const selfie of selfies) {
    const [face] = await selfie.faces(longest).catch(() => []);
    if (!face || (face.points[105] as Point)[1] <= 4) continue;
    const photo = await selfie.at(longest);
    if ((await sharpWidth(photo, face)) < narrowest) isBlurred = true;
    else (isWhole(face, photo) ? whole : rest).push(selfie);
  }
  if (whole.length) return whole;
  if (!rest.length)
    throw new Refusal(
      isBlurred ? 'Choose a selfie where the face is sharp and large.' : 'Choose a photo with a face in it.',
    );
  return rest;
}

/** Whether cutting somebody out may leave pieces of a hat behind, or of what is as grey as they are. */
async function isHardToCut(selfie: UserPhoto): Promise<boolean> {
  const [photo, mask, faces] = [await selfie.at(), await selfie.people(), await selfie.faces()];
  const [face] = faces;
  if (!mask || !face) return false;
  if (isColourless(photo)) return true;
  return selfie.find('hat', async () => {
    const { hats } = await partsOf(photo, mask, faces);
    const area = (face.right - face.left) * (face.bottom - face.top);
    return hats.reduce((sum, value) => sum + value, 0) > area * smallestHat;
  });
}

/** Whether head and hair leave hardly anything to be seen behind them. */
async function hidesPlace(photo: UserPhoto): Promise<boolean> {
  const mask = await photo.people();
  if (!mask) return false;
  // Shoulders may fill what is below.
  const upper = mask.subarray(0, mask.length * 0.75);
  return upper.reduce((sum, value) => sum + value, 0) > upper.length * 0.8;
}

/** A picture in which a look finds nobody: it hangs as a print before the place. */
async function printOf(photo: Photo): Promise<UserPhoto> {
  const print = await UserPhoto.of({ photo, mask: new Float32Array(photo.width * photo.height), faces: [] });
  print.isUncut = true;
  return print;
}

/** Somebody known from selfies, in the look of the template. The selfies take turns, so that the smile changes too. */
export const portraitBy =
  (findLook: (name: string) => Promise<Recipe>): Recipe =>
  async (brief) => {
    const sitting = portraitTemplates.find(({ id }) => id === brief.template);
    if (!sitting) throw new Error(`There is no portrait ${brief.template}.`);
    const { look, variant = 0, isAway = false } = sitting;
    const size = brief.size ?? usualSize;
    const selfies = await usable([brief.photo, ...brief.others]);
    const photo = await headshotOf(selfies[brief.variant % selfies.length] as UserPhoto, size);
    const draw = await findLook(String(look));
    const order: Brief = { ...brief, photo, others: [], template: look, variant, size };
    photo.isUncut = await isHardToCut(photo);
    const asPrint = async (picture: Photo) => draw({ ...order, photo: await printOf(picture) });
    if (isAway && photo.isUncut) return asPrint(await photo.at());
    const portrait = await draw(order);
    return isAway && (await hidesPlace(photo)) ? asPrint(portrait) : portrait;
  };

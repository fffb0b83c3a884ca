import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { type Photo, toSharp } from '../base/photo.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { mostTurned, turned } from '../tools/faces/face.ts';
import { UserPhoto } from '../user-photo.ts';
import { headshotOf, longest } from './headshot.ts';
import { portraitTemplates } from './sets.ts';

const usualSize: Size = { width: 900, height: 1080 };
/** Pixels. A narrower face is a blur in a portrait. */
const narrowest = 45;

/** Whether a selfie shows all of a face, and that from the front. */
function isWhole(face: Face, { width }: Size): boolean {
  const [, hairline] = face.points[10] as Point;
  const beside = Math.min(face.left, width - face.right);
  const hasRoom = beside > (face.right - face.left) * 0.05 && hairline > (face.bottom - face.top) * 0.03;
  return hasRoom && turned(face) <= mostTurned;
}

/** Those that show a face down from the brows; those that cut some of it off only when there are no others. */
async function usable(selfies: readonly UserPhoto[]): Promise<UserPhoto[]> {
  const [whole, rest]: [UserPhoto[], UserPhoto[]] = [[], []];
  let isSmall = false;
  for (const selfie of selfies) {
    const [face] = await selfie.faces(longest).catch(() => []);
    if (!face || (face.points[105] as Point)[1] <= 4) continue;
    if (face.right - face.left < narrowest) isSmall = true;
    else (isWhole(face, await selfie.at(longest)) ? whole : rest).push(selfie);
  }
  if (whole.length) return whole;
  if (!rest.length) throw new Refusal(isSmall ? 'The photo is too small.' : 'There is no face in the selfie.');
  return rest;
}

/** Whether head and hair leave hardly anything to be seen behind them. */
async function hidesPlace(photo: UserPhoto): Promise<boolean> {
  const mask = await photo.people();
  if (!mask) return false;
  // Shoulders may fill what is below.
  const upper = mask.subarray(0, mask.length * 0.75);
  return upper.reduce((sum, value) => sum + value, 0) > upper.length * 0.8;
}

/** As film has it, with a dark edge. Without that, a light wall at its upper end would be taken for the sky. */
async function onFilm(photo: Photo): Promise<UserPhoto> {
  const { width, height } = photo;
  const edge = Math.round(width / 100);
  const bytes = await toSharp(photo)
    .extract({ left: edge, top: edge, width: width - 2 * edge, height: height - 2 * edge })
    .extend({ top: edge, left: edge, right: edge, bottom: edge, background: '#16130f' })
    .raw()
    .toBuffer();
  const film = { width, height, data: new Uint8ClampedArray(bytes) };
  return UserPhoto.of({ photo: film, mask: new Float32Array(width * height), faces: [] });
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
    const portrait = await draw(order);
    // A look that gets nobody to cut out shows the photo as a print, with the place around it.
    return isAway && (await hidesPlace(photo)) ? draw({ ...order, photo: await onFilm(portrait) }) : portrait;
  };

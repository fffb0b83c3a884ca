import type { Color } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { crop, type Photo, resize } from '../base/photo.ts';
import { sharpSize } from '../base/tone.ts';
import { awayTo } from '../places/in-place.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { mostTurned, turned } from '../tools/faces/face.ts';
import type { UserPhoto } from '../user-photo.ts';
import { headshotOf, longest } from './headshot.ts';
import { type AtPlace, portraitTemplates } from './sets.ts';

/** Square as the selfies that the app cuts: else what little is to be seen beside a face would be gone. */
const usualSize: Size = { width: 1024, height: 1024 };
/** Pixels of sharp face across. With fewer, a portrait is a blur. */
const narrowest = 90;
/** Beyond this, sharpness is no question any more. */
const sharpEnough = 400;

/** A hat that goes on so far beyond the outline is cut into pieces; in sizes of the face. */
const mostBeyond = 0.025;

/** Whether a selfie shows all of a face. */
function isWhole(face: Face, { width }: Size): boolean {
  const [, hairline] = face.points[10] as Point;
  const beside = Math.min(face.left, width - face.right);
  return beside > (face.right - face.left) * 0.05 && hairline > (face.bottom - face.top) * 0.03;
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

/** Those that show a face from the front, down from the brows; those that cut some of it off only when there are no others. */
async function usable(selfies: readonly UserPhoto[]): Promise<UserPhoto[]> {
  const [whole, rest]: [UserPhoto[], UserPhoto[]] = [[], []];
  let isBlurred = false;
  for (const selfie of selfies) {
    const [face] = await selfie.faces(longest).catch(() => []);
    // Of a profile, the other eye would float beside the nose.
    if (!face || turned(face) > mostTurned || (face.points[105] as Point)[1] <= 4) continue;
    const photo = await selfie.at(longest);
    if ((await sharpWidth(photo, face)) < narrowest) isBlurred = true;
    else (isWhole(face, photo) ? whole : rest).push(selfie);
  }
  if (whole.length) return whole;
  if (!rest.length)
    throw new Refusal(
      isBlurred
        ? 'Choose a selfie where the face is sharp and large.'
        : 'Choose a close photo that shows the face from the front.',
    );
  return rest;
}

/** Whether somebody wears a hat whose brim no outline holds, since the selfie cuts it off. */
const hasTornHat = (headshot: UserPhoto): Promise<boolean> =>
  headshot.find('torn-hat', async () => {
    const [photo, mask, faces] = [await headshot.at(), await headshot.people(), await headshot.faces()];
    const [face] = faces;
    if (!mask || !face) return false;
    const { hats } = await partsOf(photo, new Float32Array(mask.length).fill(1), faces);
    let [worn, beyond] = [0, 0];
    for (let at = 0; at < mask.length; at++) {
      worn += (hats[at] as number) * (mask[at] as number);
      beyond += (hats[at] as number) * (1 - (mask[at] as number));
    }
    const least = mostBeyond * (face.right - face.left) * (face.bottom - face.top);
    return worn > least && beyond > least;
  });

/** The selfies take turns, so that the smile changes too. */
async function headshotAt(turn: number, selfies: readonly UserPhoto[], size: Size): Promise<UserPhoto> {
  for (let later = 0; later < selfies.length; later++) {
    const headshot = await headshotOf(selfies[(turn + later) % selfies.length] as UserPhoto, size);
    if (!(await hasTornHat(headshot))) return headshot;
  }
  throw new Refusal('Choose a photo without a hat.');
}

/** Half of a place's colours: all of a forest's green on a close face would be ill. */
const halfway = ([red, green, blue]: Color): Color => {
  const grey = (red + 2 * green + blue) / 4;
  return [(red + grey) / 2, (green + grey) / 2, (blue + grey) / 2];
};

const before = ({ view, isColourless }: AtPlace): Recipe =>
  awayTo(() => {
    const { light, finish, ...place } = inView(view);
    return {
      ...place,
      light: { ...light, key: halfway(light.key), around: halfway(light.around) },
      finish: isColourless ? { ...finish, saturation: 0 } : finish,
    };
  });

/** Somebody known from selfies, in the look of the template. */
export const portraitBy =
  (findLook: (name: string) => Promise<Recipe>): Recipe =>
  async (brief) => {
    const sitting = portraitTemplates.find(({ id }) => id === brief.template);
    if (!sitting) throw new Error(`There is no portrait ${brief.template}.`);
    const size = brief.size ?? usualSize;
    const selfies = await usable([brief.photo, ...brief.others]);
    const photo = await headshotAt(brief.variant, selfies, size);
    const sitter = { ...brief, photo, others: [], size };
    if ('view' in sitting) return before(sitting)({ ...sitter, variant: 0 });
    const { look, variant = 0 } = sitting;
    const draw = await findLook(String(look));
    return draw({ ...sitter, template: look, variant });
  };

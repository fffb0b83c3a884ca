import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { facelessOf } from '../base/subject.ts';
import { strangeness } from '../places/coloured.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { isClear, mostTurned, turned } from '../tools/faces/face.ts';
import type { UserPhoto } from '../user-photo.ts';
import { atPlace } from './at-place.ts';
import { headshotOf, longest } from './headshot.ts';
import { portraitTemplates } from './sets.ts';
import { sitterIn } from './sitter.ts';

/** Square as the selfies that the app cuts: else what little is to be seen beside a face would be gone. */
const usualSize: Size = { width: 1024, height: 1024 };
/** Signs and stage lights leave nothing of a face's own colours. */
const mostStrange = 0.1;
/** A hat that goes on so far beyond the outline is cut into pieces; in sizes of the face. */
const mostBeyond = 0.025;

/** Whether a selfie shows all of a face. */
function isWhole(face: Face, { width }: Size): boolean {
  const [, hairline] = face.points[10] as Point;
  const beside = Math.min(face.left, width - face.right);
  return beside > (face.right - face.left) * 0.05 && hairline > (face.bottom - face.top) * 0.03;
}

/** Those that show a face from the front, down from the brows; those that cut some of it off only when there are no others. */
async function usable(selfies: readonly UserPhoto[]): Promise<UserPhoto[]> {
  const [whole, rest]: [UserPhoto[], UserPhoto[]] = [[], []];
  let [isAnybody, isBlurred, isInColour] = [false, false, false];
  for (const selfie of selfies) {
    const [face] = await selfie.faces(longest).catch(() => []);
    isAnybody ||= face !== undefined;
    // Of a profile, the other eye would float beside the nose.
    if (!face || turned(face) > mostTurned || (face.points[105] as Point)[1] <= 4) continue;
    const photo = await selfie.at(longest);
    const mask = new Float32Array(photo.width * photo.height).fill(1);
    if (!(await isClear(photo, face))) isBlurred = true;
    else if (strangeness({ photo, mask, faces: [face] }) > mostStrange) isInColour = true;
    else (isWhole(face, photo) ? whole : rest).push(selfie);
  }
  if (whole.length) return whole;
  if (rest.length) return rest;
  if (isInColour) throw new Refusal('Choose a selfie without colored light on the face.');
  if (isBlurred) throw new Refusal('Choose a selfie where the face is sharp and large.');
  for (const selfie of selfies) isAnybody ||= (await facelessOf(selfie).catch(() => undefined)) !== undefined;
  throw new Refusal(
    isAnybody ? 'Choose a close photo that shows the face from the front.' : 'Choose a photo with a person in it.',
  );
}

/** Whether somebody wears a hat whose brim no outline holds, since the selfie cuts it off. */
const hasTornHat = (headshot: UserPhoto): Promise<boolean> =>
  headshot.find('torn-hat-2', async () => {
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

/** Somebody known from selfies, in the look of the template. */
export const portraitBy =
  (findLook: (name: string) => Promise<Recipe>): Recipe =>
  async (brief) => {
    const sitting = portraitTemplates.find(({ id }) => id === brief.template);
    if (!sitting) throw new Error(`There is no portrait ${brief.template}.`);
    // Places are set beside all that a selfie shows.
    const size = 'view' in sitting ? usualSize : (brief.size ?? usualSize);
    const selfies = await usable([brief.photo, ...brief.others]);
    const photo = await sitterIn(await headshotAt(brief.variant, selfies, size));
    if ('view' in sitting) return atPlace(sitting, photo, brief.size);
    const { look, variant = 0 } = sitting;
    const draw = await findLook(String(look));
    return draw({ ...brief, photo, others: [], size, template: look, variant });
  };

import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { facelessOf } from '../base/subject.ts';
import { strangeness } from '../places/coloured.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { isClear, mostTurned, turned } from '../tools/faces/face.ts';
import type { UserPhoto } from '../user-photo.ts';
import { atPlace } from './at-place.ts';
import { longest } from './headshot.ts';
import { profileOf } from './profile.ts';
import { portraitTemplates } from './sets.ts';
import { aloneIn, sitterOf } from './sitter.ts';

/** Square as the selfies that the app cuts: else what little is to be seen beside a face would be gone. */
const usualSize: Size = { width: 1024, height: 1024 };
/** Signs and stage lights leave nothing of a face's own colours. */
const mostStrange = 0.1;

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

/** The selfies take turns, so that the smile changes too. Beside a place, a hat that the selfie cuts off would end in the air. */
async function sitterAt(turn: number, selfies: readonly UserPhoto[], size: Size, takesHats: boolean) {
  for (let later = 0; later < selfies.length; later++) {
    const { photo, hat } = await aloneIn(selfies[(turn + later) % selfies.length] as UserPhoto, size);
    if (!hat || (takesHats && hat === 'whole')) return photo;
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
    const size = 'view' in sitting || 'format' in sitting ? usualSize : (brief.size ?? usualSize);
    const selfies = await usable([brief.photo, ...brief.others]);
    const photo = await sitterAt(brief.variant, selfies, size, !('view' in sitting));
    if ('format' in sitting) return profileOf(sitting, await sitterOf(photo), brief.size);
    if ('view' in sitting) return atPlace(sitting, await sitterOf(photo), brief.size);
    const { look, variant = 0 } = sitting;
    const draw = await findLook(String(look));
    return draw({ ...brief, photo, others: [], size, template: look, variant });
  };

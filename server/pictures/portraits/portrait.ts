import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { crop, type Photo } from '../base/photo.ts';
import { facelessOf } from '../base/subject.ts';
import { levels } from '../base/tone.ts';
import { strangeness } from '../places/coloured.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { isClear, mostTurned, turned, narrowest as usual } from '../tools/faces/face.ts';
import type { UserPhoto } from '../user-photo.ts';
import { atPlace } from './at-place.ts';
import { longest } from './headshot.ts';
import { hungOn, isAtWall, profileOf } from './profile.ts';
import { portraitTemplates } from './sets.ts';
import { type Alone, aloneIn, sitterOf } from './sitter.ts';
import { softlyLit } from './soft-light.ts';

/** Square as the selfies that the app cuts: else what little is to be seen beside a face would be gone. */
const usualSize: Size = { width: 1024, height: 1024 };
/** Pixels of a face across, where hardly any light was: with fewer, hair has no edge that another ground could begin at. */
const leastInDark = 150;
/** Pixels of a face across. Enlarged softly, it still has somebody's eyes and mouth; with fewer, those of anybody. */
const narrowest = 64;
/** Pixels of a face across that is seen from the side. */
const leastAside = 120;
/** Whatever the skin, teeth or the whites of the eyes are that light. */
const leastLight = 155;
/** How sure the mesh is of a face that nothing covers. */
const leastSure = 0.9;
/** Signs and stage lights leave nothing of a face's own colours. */
const mostStrange = 0.06;

async function isLostInDark(photo: Photo, { left, right, top, bottom }: Face): Promise<boolean> {
  if (right - left >= leastInDark) return false;
  const [x, y] = [Math.max(0, Math.floor(left)), Math.max(0, Math.floor(top))];
  const [width, height] = [Math.min(photo.width, right) - x, Math.min(photo.height, bottom) - y].map(Math.floor);
  const near = await crop(photo, { left: x, top: y, width: width as number, height: height as number });
  return (levels(near, [0.97])[0] as number) < leastLight;
}

/** Whether a selfie shows all of a face. */
function isWhole(face: Face, { width }: Size): boolean {
  const [, hairline] = face.points[10] as Point;
  const beside = Math.min(face.left, width - face.right);
  return beside > (face.right - face.left) * 0.05 && hairline > (face.bottom - face.top) * 0.03;
}

/** Those that show a face from the front, down from the brows; those that cut some of it off only when there are no others. */
async function usable(selfies: readonly UserPhoto[]): Promise<UserPhoto[]> {
  const [whole, rest]: [UserPhoto[], UserPhoto[]] = [[], []];
  let [isAnybody, isSmall, isTiny, isBlurred, isInColour] = [false, false, false, false, false];
  for (const selfie of selfies) {
    const [face] = await selfie.faces(longest).catch(() => []);
    isAnybody ||= face !== undefined;
    if (!face || (face.points[105] as Point)[1] <= 4) continue;
    const isProfile = turned(face) > mostTurned;
    const photo = await selfie.at(longest);
    const mask = new Float32Array(photo.width * photo.height).fill(1);
    const isSure = face.score >= leastSure;
    const wide = face.right - face.left;
    // A small file may be soft. Behind hair or hands, the mesh is lost in it.
    const least = isSure && wide < usual ? narrowest : usual;
    // A cheek has no fine lines.
    if (!(isProfile ? wide > leastAside : await isClear(photo, face, least))) {
      if (!isSure) continue;
      // Nobody can come closer to a face that fills its photo.
      if (wide < narrowest && wide > photo.width / 3) isTiny = true;
      else if (wide < narrowest) isSmall = true;
      else isBlurred = true;
    } else if (await isLostInDark(photo, face)) isBlurred = true;
    else if (strangeness({ photo, mask, faces: [face] }) > mostStrange) isInColour = true;
    else (isWhole(face, photo) ? whole : rest).push(selfie);
  }
  if (whole.length) return whole;
  if (rest.length) return rest;
  if (isBlurred) throw new Refusal('Choose a selfie of the face alone, taken from nearer and with more light.');
  if (isInColour) throw new Refusal('Choose a selfie without colored light on the face.');
  if (isTiny) throw new Refusal('Choose a larger photo.');
  if (isSmall) throw new Refusal('Choose a photo in which the face is larger.');
  for (const selfie of selfies) isAnybody ||= (await facelessOf(selfie).catch(() => undefined)) !== undefined;
  throw new Refusal(
    isAnybody ? 'Choose a close photo that shows the face from the front.' : 'Choose a photo with a person in it.',
  );
}

/** The selfies take turns, so that the smile changes too. One with a hat that it cuts off only comes if there is no other. */
async function sitterAt(turn: number, selfies: readonly UserPhoto[], size: Size, endsWithSelfie: boolean) {
  const found: Alone[] = [];
  for (let later = 0; later < selfies.length; later++) {
    const alone = await aloneIn(selfies[(turn + later) % selfies.length] as UserPhoto, size);
    if (!alone.hat || (endsWithSelfie && alone.hat === 'whole')) return alone;
    found.push(alone);
  }
  return found.find(({ hat }) => hat === 'whole') ?? (found[0] as Alone);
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
    const { photo, hat } = await sitterAt(brief.variant, selfies, size, !('view' in sitting));
    if ('format' in sitting) {
      const sitter = await sitterOf(photo);
      return hat === 'torn' && isAtWall(sitting)
        ? hungOn(sitting.ground, sitter, brief.size ?? usualSize)
        : profileOf(sitting, sitter, brief.size);
    }
    if ('view' in sitting) return atPlace(sitting, await sitterOf(photo), hat, brief.size);
    const { look, variant = 0 } = sitting;
    const draw = await findLook(String(look));
    return draw({ ...brief, photo: await softlyLit(photo), others: [], size, template: look, variant });
  };

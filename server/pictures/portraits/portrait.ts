import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { mostTurned, turned } from '../tools/faces/face.ts';
import { UserPhoto } from '../user-photo.ts';
import { dressed } from './dressed.ts';
import { cutAt, type Head, headIn } from './head.ts';
import { portraitTemplates } from './sets.ts';

/** What portraits are composed in, and the size that they get. */
const [sketch, size] = [
  { width: 683, height: 1024 },
  { width: 720, height: 1080 },
];

/** Whether a selfie shows a face from the front, and the hair above it. */
function isWhole(face: Face, size: Size): boolean {
  const [, hairline] = face.points[10] as Point;
  return !cutAt(face, size) && hairline > (face.bottom - face.top) * 0.08 && turned(face) <= mostTurned;
}

/** Those that show a face down from the brows; those that cut some of it off only when there are no others. */
async function usable(selfies: readonly UserPhoto[]): Promise<UserPhoto[]> {
  const [whole, rest]: [UserPhoto[], UserPhoto[]] = [[], []];
  for (const selfie of selfies) {
    const [face] = await selfie.faces().catch(() => []);
    if (face && (face.points[105] as Point)[1] > 4) (isWhole(face, await selfie.at()) ? whole : rest).push(selfie);
  }
  return whole.length ? whole : rest;
}

/** They take turns, so that the smile changes too. */
async function headOf(selfies: readonly UserPhoto[], turn: number): Promise<Head> {
  for (const step of selfies.keys()) {
    try {
      return await headIn(selfies[(turn + step) % selfies.length] as UserPhoto);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
  }
  throw new Refusal('There is no face in the selfie.');
}

/** Somebody known from selfies, in new clothes and in the look of the template. */
export const portraitBy =
  (findLook: (name: string) => Promise<Recipe>): Recipe =>
  async (brief) => {
    const sitting = portraitTemplates.find(({ id }) => id === brief.template);
    if (!sitting) throw new Error(`There is no portrait ${brief.template}.`);
    const head = await headOf(await usable([brief.photo, ...brief.others]), brief.variant);
    const { look, variant = 0, wear, pose } = sitting;
    const photo = await UserPhoto.of(await dressed(head, wear, pose, sketch), true);
    const draw = await findLook(String(look));
    return draw({ ...brief, photo, others: [], template: look, variant, size });
  };

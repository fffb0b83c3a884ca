import { Refusal } from '../order.ts';
import type { Recipe } from '../recipe.ts';
import { UserPhoto } from '../user-photo.ts';
import { dressed } from './dressed.ts';
import { cutAt, headIn } from './head.ts';
import { portraitTemplates } from './sets.ts';

/** What portraits are composed in, and the size that they get. */
const [sketch, size] = [
  { width: 683, height: 1024 },
  { width: 720, height: 1080 },
];

/** Those that show a face; one that is cut at a side only when there are no others. */
async function usable(selfies: readonly UserPhoto[]): Promise<UserPhoto[]> {
  const [whole, cut]: [UserPhoto[], UserPhoto[]] = [[], []];
  for (const selfie of selfies) {
    const [face] = await selfie.faces().catch(() => []);
    if (face) (cutAt(face, await selfie.at()) ? cut : whole).push(selfie);
  }
  return whole.length ? whole : cut;
}

/** Somebody known from selfies, in new clothes and in the look of the template. */
export const portraitBy =
  (findLook: (name: string) => Promise<Recipe>): Recipe =>
  async (brief) => {
    const sitting = portraitTemplates.find(({ id }) => id === brief.template);
    if (!sitting) throw new Refusal('Nobody has made this yet.');
    const selfies = await usable([brief.photo, ...brief.others]);
    // They take turns, so that the smile changes too.
    const selfie = selfies[brief.variant % selfies.length];
    if (!selfie) throw new Refusal('There is no face in the selfies.');
    const { look, variant = 0, wear, pose } = sitting;
    const photo = await UserPhoto.of(await dressed(await headIn(selfie), wear, pose, sketch));
    const draw = await findLook(String(look));
    return draw({ ...brief, photo, others: [], template: look, variant, size });
  };

import { isRemoval, readEdit, wishesIn } from '../../words/edits.ts';
import { writingIn } from '../../words/writing.ts';
import { type Face, findFaces, placedFace } from '../base/faces.ts';
import { type Photo, resize, toSharp } from '../base/photo.ts';
import { subjectOf } from '../base/subject.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { isAlike } from '../tools/changed.ts';
import { UserPhoto } from '../user-photo.ts';
import { isSight, longest } from './background.ts';
import { cardFor } from './cards/cards.ts';
import { Changes } from './changes.ts';
import { inFullSize } from './full-size.ts';
import { withWriting } from './lettering.ts';
import { withoutNamed } from './named.ts';
import { reframed } from './reframed.ts';

/** As large as a photo comes back. */
const largest = 4096;
/** The size at which faces are looked for. */
const viewed = 1024;

async function facesIn(photo: Photo): Promise<Face[]> {
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const found = await findFaces(await resize(photo, photo.width * scale, photo.height * scale));
  return found.map((face) => placedFace(face, 1 / scale));
}

/** Whether something is to go for which there is no name here: a bottle, or a stain on the wall. */
function isTaking(wish: string): boolean {
  const { edits, ornaments, parts } = readEdit(wish);
  return edits.includes('without') && !ornaments.length && parts.every((part) => part === 'wall');
}

/** Follows all wishes of a sentence, one after the other. Where most can't be followed, the first of those is named. */
const follow: Recipe = async (brief) => {
  const { prompt, language } = brief;
  if (!prompt.trim()) throw new Refusal('Say what should change.');
  const { writing, rest } = writingIn(prompt) ?? { rest: prompt };
  if (writing?.text === '') throw new Refusal('Put the words that should be written in quotation marks.');
  const { known, unknown } = wishesIn(rest, isSight);
  const removals = unknown.filter(isRemoval);
  const refusals = unknown
    .filter((wish) => !removals.includes(wish))
    .map((wish) =>
      isTaking(wish)
        ? new Refusal('To take something out, paint over it with “Removal”.')
        : new Refusal('Not possible yet:', wish),
    );
  if (refusals[0] && !known && !writing && !removals.length) throw refusals[0];
  let user = brief.photo;
  for (const wish of removals) {
    const left = await withoutNamed(user, wish, largest);
    if (unknown.length === 1 && !known && !writing) return left;
    user = UserPhoto.from(await toSharp(left).png({ compressionLevel: 1 }).toBuffer());
  }

  const start = await user.at(longest);
  const subject = await subjectOf(user, longest);
  const nobody = { mask: new Float32Array(start.width * start.height), faces: [] };
  const changes = new Changes(
    { ...brief, photo: user },
    known,
    { photo: start, ...(subject ?? nobody) },
    subject !== undefined,
  );
  const people = await changes.follow();
  refusals.push(...changes.refusals);
  if (changes.fulfilled && !changes.done && !removals.length && !writing) throw changes.fulfilled;
  if (refusals[0] && refusals.length >= changes.done + removals.length + Number(writing !== undefined))
    throw refusals[0];

  const whole = await user.at(largest);
  const faces = people.faces.map((face) => placedFace(face, whole.width / start.width));
  const changed = await inFullSize(people.photo, start, whole);
  const reading = readEdit(known);
  const made = await reframed({ photo: changed, faces }, reading);
  // In a look of the studio people may stand elsewhere.
  const isAsBefore = made === changed && !reading.styles.length;
  if (writing) return withWriting(made, isAsBefore ? faces : await facesIn(made), writing, language);
  // Other eyes are a change too.
  if (!removals.length && isAlike(whole, made, 0.0001))
    throw new Refusal(changes.done ? 'Nothing to change here:' : 'Not possible yet:', prompt.trim());
  return made;
};

/** Changes a photo as the user says. */
export const chatEdit: Recipe = (brief) => (cardFor(brief.prompt) ?? follow)(brief);

import { readEdit, wishesIn } from '../../words/edits.ts';
import { placedFace } from '../base/faces.ts';
import type { Recipe } from '../recipe.ts';
import { type Reason, Refusal, reasonIn } from '../refusal.ts';
import { isAlike } from '../tools/changed.ts';
import { isSight, longest } from './background.ts';
import { cardFor } from './cards/cards.ts';
import { Changes } from './changes.ts';
import { inFullSize } from './full-size.ts';
import { withNote } from './note.ts';
import { reframed } from './reframed.ts';
import { subjectOf } from './subject.ts';

/** As large as a photo comes back. */
const largest = 4096;

/** Follows all wishes of a sentence, one after the other. What can't be done is said on the picture. */
const follow: Recipe = async (brief) => {
  const { photo: user, prompt } = brief;
  const say = (reason: Reason) => reasonIn(reason, brief.language);
  const start = await user.at(longest);
  if (!prompt.trim()) return withNote(start, say('Say what should change.'));
  const { known, unknown } = wishesIn(prompt, isSight);
  const subject = await subjectOf(user, longest);
  const nobody = { mask: new Float32Array(start.width * start.height), faces: [] };
  const changes = new Changes(brief, known, { photo: start, ...(subject ?? nobody) }, subject !== undefined);
  const people = await changes.follow();

  const whole = await user.at(largest);
  const faces = people.faces.map((face) => placedFace(face, whole.width / start.width));
  const photo = await reframed({ photo: await inFullSize(people.photo, start, whole), faces }, readEdit(known));
  const missed = [...unknown.map((wish) => `“${wish}”`), ...changes.missed];
  if (missed.length) return withNote(photo, `${say('Not possible yet:')} ${missed.join(', ')}`);
  // Other eyes are a change too.
  return isAlike(whole, photo, 0.0001)
    ? withNote(photo, `${say('Nothing to change here:')} “${prompt.trim()}”`)
    : photo;
};

/** Changes a photo as the user says. It never fails for what is said: the app would take that for a refused photo. */
export const chatEdit: Recipe = async (asked) => {
  const brief = { ...asked, photo: await asked.photo.plainOne() };
  const card = cardFor(brief.prompt);
  if (!card) return follow(brief);
  try {
    return await card(brief);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    const text = `${reasonIn('Not possible yet:', brief.language)} ${error.in(brief.language)}`;
    return withNote(await brief.photo.at(longest), text);
  }
};

import { tell } from '../../clips/scene/story.ts';
import { things } from '../../clips/things/things.ts';
import { skinColors } from '../../words/colors.ts';
import { type EditReading, readEdit, wishesIn } from '../../words/edits.ts';
import type { Part } from '../../words/table.ts';
import { type Face, placedFace } from '../base/faces.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resize } from '../base/photo.ts';
import { inTone } from '../base/skin-tone.ts';
import { balanced, freshen, wellLit } from '../base/tone.ts';
import { Refusal } from '../order.ts';
import type { People } from '../places/frame.ts';
import { openPlace } from '../places/said.ts';
import { takeTo } from '../places/set-before.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { partsIn } from '../tools/bodies/worn.ts';
import { isAlike } from '../tools/changed.ts';
import { expression } from '../tools/expression.ts';
import { faceIn } from '../tools/faces/face.ts';
import { madeUp } from '../tools/makeup.ts';
import { smoothed, withWhiteTeeth } from '../tools/retouch.ts';
import type { UserPhoto } from '../user-photo.ts';
import { adorned } from './adorned.ts';
import { before, blurredBehind, isSight, longest, sceneOf } from './background.ts';
import { cardFor } from './cards/cards.ts';
import { colored, isColorable } from './colored.ts';
import { inFullSize } from './full-size.ts';
import { withNote } from './note.ts';
import { sayIn } from './note-texts.ts';
import { motifOf } from './painted/motifs.ts';
import { reframed } from './reframed.ts';
import { inTime, skyward } from './seasons.ts';
import { styled } from './styled.ts';
import { subjectOf } from './subject.ts';
import { effects, shadesOf, toned, tones } from './tones.ts';

/** As large as a photo comes back. */
const largest = 4096;

/** Good light and clear colours. */
function fresh({ photo, mask, faces }: People): Photo {
  const clear = freshen(photo, 0.8, 1.12);
  return faces.length ? balanced(wellLit(clear, mask, faces), mask, faces) : clear;
}

/** A landscape can't go elsewhere, but another sky can lie over it. */
function underSky(photo: Photo, words: string, reading: EditReading, view: number): Promise<Photo> {
  const { edits, things: said } = reading;
  if (said.some(({ name }) => things[name]?.lives === 'sky'))
    return takeTo(photo, skyward(openPlace({ ...tell(words), place: 'meadow' })), true);
  if (edits.includes('aloft') || said.some(({ name }) => name === 'aurora'))
    return takeTo(photo, skyward(sceneOf(words, reading, view)), true);
  throw new Refusal('Nobody is there to go elsewhere.');
}

/** Where a light or a tone is wanted: "a darker background" leaves people as they are. Nothing where it is for the whole photo. */
async function meantIn(user: UserPhoto, people: Mask, parts: readonly Part[]): Promise<Mask | undefined> {
  if (parts.includes('background')) return people.map((value) => 1 - value);
  const part = parts.find((one) => one === 'hair' || one === 'clothes');
  return part && (await user.faces(longest)).length ? (await partsIn(user, longest))[part] : undefined;
}

/** Neon needs a night to shine in. */
const neonCity = 'a city on a rainy night';

/** Follows all wishes of a sentence, one after the other. What can't be done is said on the picture. */
async function follow(brief: Brief): ReturnType<Recipe> {
  const { photo: user, prompt, variant } = brief;
  const say = sayIn(brief.language);
  const start = await user.at(longest);
  if (!prompt.trim()) return withNote(start, say('Say what should change.'));
  const { known, unknown } = wishesIn(prompt, isSight);
  const missed = unknown.map((wish) => `“${wish}”`);
  const reading = readEdit(known);
  const { paints, place, hour, season, weather, edits, styles, added, parts, things: said } = reading;
  const subject = await subjectOf(user, longest);
  let people: People = {
    photo: start,
    ...(subject ?? { mask: new Float32Array(start.width * start.height), faces: [] }),
  };

  const attempt = async (work: () => Promise<Photo> | Photo) => {
    try {
      people = { ...people, photo: await work() };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      missed.push(say(error.message));
    }
  };

  if (edits.includes('smile')) {
    await attempt(async () => resize(await expression({ ...brief, expression: 'Smile' }), start.width, start.height));
  }
  const onFace = (work: (photo: Photo, face: Face) => Promise<Photo>) =>
    attempt(async () => work(people.photo, await faceIn(user, longest)));
  const skin = paints.find(({ part }) => part === 'skin');
  if (skin) {
    const tone = Math.min(2, skinColors.indexOf(skin.color));
    await attempt(() => inTone(people.photo, people.mask, people.faces, tone));
  } else if (parts.includes('skin')) await onFace(smoothed);
  if (parts.includes('teeth')) await onFace(withWhiteTeeth);
  if (edits.includes('makeup')) await onFace(madeUp);
  const grounds = paints.filter(({ part }) => part === 'background');
  for (const { part, color } of paints) {
    if (part && isColorable(part)) await attempt(() => colored(user, people.photo, part, color, longest));
  }

  const isGround = parts.includes('background');
  if (isGround && edits.includes('without')) grounds.push({ part: 'background', color: 'white' });
  const isTime = Boolean(hour ?? season ?? weather);
  const isElsewhere = place !== undefined || said.some(isSight) || (isGround && said.length > 0);
  if (edits.includes('studio') && people.faces.length && !grounds.length && !isElsewhere)
    grounds.push({ part: 'background', color: 'grey' });
  const isOther = isGround && !isTime && edits.every((edit) => edit === 'better') && !grounds.length;
  const isNeon = edits.includes('neon') && people.faces.length > 0 && !isElsewhere && !isGround;
  if (isNeon) {
    await attempt(async () => {
      people = await before(people, neonCity, readEdit(neonCity), variant);
      return people.photo;
    });
  } else if (isElsewhere || isOther || grounds.length) {
    await attempt(async () => {
      if (subject) {
        people = await before(people, known, { ...reading, paints: grounds }, variant);
        return people.photo;
      }
      return underSky(people.photo, known, reading, variant);
    });
  } else {
    const isSky = parts.includes('sky') && !paints.some(({ part }) => part === 'sky');
    if (isTime || isSky) await attempt(() => inTime(people, { ...reading, hour: hour ?? (isSky ? 'day' : undefined) }));
    if (hour === 'day' || weather === 'clear') edits.push('brighter');
  }

  // In another place flowers grow already.
  const worn = isElsewhere ? added.filter((name) => motifOf(name)?.worn) : added;
  if (worn.length) await attempt(() => adorned(people, known, worn, variant));
  if (edits.includes('better') || edits.includes('studio')) await attempt(() => fresh(people));
  if (edits.includes('blur') && !isElsewhere) await attempt(() => blurredBehind(people.photo, subject && people.mask));
  for (const { part, color } of paints) if (!part) await attempt(() => toned(people.photo, shadesOf(color)));
  const isInPlace = edits.length === 1 && !paints.length && !isElsewhere && !grounds.length;
  const area = subject && isInPlace ? await meantIn(user, people.mask, parts) : undefined;
  for (const edit of edits) {
    const tone = tones[edit];
    const effect = effects[edit] ?? (tone && ((photo: Photo) => toned(photo, tone)));
    if (!effect) continue;
    const made = effect(people.photo);
    people = { ...people, photo: area ? layOver(people.photo, made, area) : made };
  }
  for (const style of styles) await attempt(() => styled(people, style, brief));

  const whole = await user.at(largest);
  const faces = people.faces.map((face) => placedFace(face, whole.width / start.width));
  const photo = await reframed({ photo: await inFullSize(people.photo, start, whole), faces }, reading);
  if (missed.length) return withNote(photo, `${say('Not possible yet:')} ${missed.join(', ')}`);
  // Other eyes are a change too.
  return isAlike(whole, photo, 0.0001)
    ? withNote(photo, `${say('Nothing to change here:')} “${prompt.trim()}”`)
    : photo;
}

/** Changes a photo as the user says. It never fails for what is said: the app would take that for a refused photo. */
export const chatEdit: Recipe = async (asked) => {
  const brief = { ...asked, photo: await asked.photo.plainOne() };
  const card = cardFor(brief.prompt);
  if (!card) return follow(brief);
  try {
    return await card(brief);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    const say = sayIn(brief.language);
    return withNote(await brief.photo.at(longest), `${say('Not possible yet:')} ${say(error.message)}`);
  }
};

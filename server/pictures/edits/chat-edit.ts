import { tell } from '../../clips/scene/story.ts';
import { things } from '../../clips/things/things.ts';
import { type EditReading, readEdit, wishesIn } from '../../words/edits.ts';
import { placedFace } from '../base/faces.ts';
import { crop, type Photo, resize, toSharp } from '../base/photo.ts';
import { Refusal } from '../order.ts';
import type { People } from '../places/frame.ts';
import { openPlace } from '../places/said.ts';
import { takeTo } from '../places/set-before.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { isAlike } from '../tools/changed.ts';
import { expression } from '../tools/expression.ts';
import { before, blurredBehind, isSight, longest, sceneOf } from './background.ts';
import { cardFor } from './cards/cards.ts';
import { colored } from './colored.ts';
import { inFullSize } from './full-size.ts';
import { withNote } from './note.ts';
import { sayIn } from './note-texts.ts';
import { inTime, skyward } from './seasons.ts';
import { styled } from './styled.ts';
import { subjectOf } from './subject.ts';
import { shadesOf, toned, tones } from './tones.ts';

/** As large as a photo comes back. */
const largest = 4096;

/** A piece of the photo in another form, or a closer one, around the faces. */
function cut({ photo, faces }: Pick<People, 'photo' | 'faces'>, form?: number): Promise<Photo> {
  const { width: w, height: h } = photo;
  const size = form
    ? { width: Math.min(w, Math.round(h * form)), height: Math.min(h, Math.round(w / form)) }
    : { width: Math.round(w * 0.75), height: Math.round(h * 0.75) };
  /** Where the piece begins: around all faces, or around the largest where they don't fit in. */
  const begin = (from: 'left' | 'top', to: 'right' | 'bottom', whole: number, piece: number) => {
    const span = Math.max(...faces.map((face) => face[to])) - Math.min(...faces.map((face) => face[from]));
    const kept = span > piece ? faces.slice(0, 1) : faces;
    const sum = kept.reduce((total, face) => total + face[from] + face[to], 0);
    const middle = kept.length ? sum / 2 / kept.length : whole / 2;
    return Math.round(Math.min(whole - piece, Math.max(0, middle - piece / 2)));
  };
  return crop(photo, {
    left: begin('left', 'right', w, size.width),
    top: begin('top', 'bottom', h, size.height),
    ...size,
  });
}

async function mirrored(photo: Photo): Promise<Photo> {
  const data = await toSharp(photo).flop().raw().toBuffer();
  return { ...photo, data: new Uint8ClampedArray(data) };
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

/** Follows all wishes of a sentence, one after the other. What can't be done is said on the picture. */
async function follow(brief: Brief): ReturnType<Recipe> {
  const { photo: user, prompt, variant } = brief;
  const say = sayIn(brief.language);
  const start = await user.at(longest);
  if (!prompt.trim()) return withNote(start, say('Say what should change.'));
  const { known, unknown } = wishesIn(prompt, isSight);
  const missed = unknown.map((wish) => `“${wish}”`);
  const reading = readEdit(known);
  const { paints, place, hour, season, weather, edits, styles, form, parts, things: said } = reading;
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
  const grounds = paints.filter(({ part }) => part === 'background');
  for (const { part, color } of paints) {
    if (part && part !== 'background') await attempt(() => colored(user, people.photo, part, color, longest));
  }

  const isGround = parts.includes('background');
  if (isGround && edits.includes('without')) grounds.push({ part: 'background', color: 'white' });
  const isTime = Boolean(hour ?? season ?? weather);
  const isElsewhere = place !== undefined || said.some(isSight) || (isGround && said.length > 0);
  const isOther = isGround && !isTime && !edits.length && !grounds.length;
  if (isElsewhere || isOther || grounds.length) {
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

  if (edits.includes('blur') && !isElsewhere) await attempt(() => blurredBehind(people.photo, subject && people.mask));
  for (const { part, color } of paints) if (!part) await attempt(() => toned(people.photo, shadesOf(color)));
  for (const edit of edits) {
    const tone = tones[edit];
    if (tone) await attempt(() => toned(people.photo, tone));
  }
  for (const style of styles) await attempt(() => styled(people, style, brief));

  const whole = await user.at(largest);
  let photo = await inFullSize(people.photo, start, whole);
  const faces = people.faces.map((face) => placedFace(face, whole.width / start.width));
  if (edits.includes('cut') || form) photo = await cut({ photo, faces }, form);
  if (edits.includes('mirror')) photo = await mirrored(photo);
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

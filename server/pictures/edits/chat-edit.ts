import { things } from '../../clips/things/things.ts';
import { colorOf } from '../../words/colors.ts';
import { type EditReading, readEdit, unreadIn } from '../../words/edits.ts';
import type { Color, Part } from '../../words/table.ts';
import { crop, type Photo, toSharp } from '../base/photo.ts';
import { Refusal } from '../order.ts';
import type { People } from '../places/frame.ts';
import type { Brief, Recipe } from '../recipe.ts';
import { partsIn } from '../tools/bodies/worn.ts';
import { ofHex } from '../tools/colours.ts';
import { dressed } from '../tools/dress-up.ts';
import { faceIn, tallOf } from '../tools/faces/face.ts';
import { dyed } from '../tools/hair.ts';
import type { UserPhoto } from '../user-photo.ts';
import { before, blurredBehind, longest } from './background.ts';
import { cardFor } from './cards/cards.ts';
import { withNote } from './note.ts';
import { inTime } from './seasons.ts';
import { shadesOf, toned, tones } from './tones.ts';

/** Hair or clothes in another colour. */
async function painted(user: UserPhoto, photo: Photo, part: Part, name: Color): Promise<Photo> {
  const face = await faceIn(user, longest);
  const { hair, clothes } = await partsIn(user, longest);
  if (part === 'hair') return dyed(photo, face, hair, { colour: colorOf[name], shine: 0.7 });
  return dressed(photo, tallOf(face), clothes, { at: () => ofHex(colorOf[name]), contrast: 1, shine: 0.15 });
}

/** A piece of the photo in another form, or a closer one, around the faces. */
function cut({ photo, faces }: People, form?: number): Promise<Photo> {
  const { width: w, height: h } = photo;
  const size = form
    ? { width: Math.min(w, Math.round(h * form)), height: Math.min(h, Math.round(w / form)) }
    : { width: Math.round(w * 0.75), height: Math.round(h * 0.75) };
  const middle = (from: 'left' | 'top', to: 'right' | 'bottom', whole: number) =>
    faces.length ? faces.reduce((sum, face) => sum + face[from] + face[to], 0) / 2 / faces.length : whole / 2;
  const begin = (at: number, whole: number, piece: number) =>
    Math.round(Math.min(whole - piece, Math.max(0, at - piece / 2)));
  return crop(photo, {
    left: begin(middle('left', 'right', w), w, size.width),
    top: begin(middle('top', 'bottom', h), h, size.height),
    ...size,
  });
}

async function mirrored(photo: Photo): Promise<Photo> {
  const data = await toSharp(photo).flop().raw().toBuffer();
  return { ...photo, data: new Uint8ClampedArray(data) };
}

const named = (name: string) => name.replaceAll(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

/** What the words ask for and nobody here can do. */
function beyond({ things: said, place, parts }: EditReading): string[] {
  if (place || parts.includes('background')) return [];
  return said.filter(({ name }) => !things[name]?.isPerson).map(({ name }) => named(name));
}

/** Follows all wishes of a sentence, one after the other. What can't be done is said on the picture. */
async function follow({ photo: user, prompt, variant }: Brief): Promise<Photo> {
  if (!prompt.trim()) return withNote(await user.at(longest), 'Say what should change.');
  const reading = readEdit(prompt);
  const { paints, place, hour, season, weather, edits, form, parts } = reading;
  const [mask, faces] = [await user.people(longest), await user.faces(longest)];
  let photo = await user.at(longest);
  const start = photo;
  let people: People = { photo, mask: mask ?? new Float32Array(photo.width * photo.height), faces };
  const missed = [...beyond(reading), ...unreadIn(prompt).map((wish) => `“${wish}”`)];

  const attempt = async (work: () => Promise<Photo> | Photo) => {
    try {
      photo = await work();
      people = { ...people, photo };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      missed.push(error.message);
    }
  };

  const isElsewhere = place !== undefined && place !== 'clouds';
  const behind = paints.filter(({ part }) => part === 'background');
  for (const { part, color } of paints) {
    if (part && part !== 'background') await attempt(() => painted(user, photo, part, color));
  }
  const hasOwnTime = isElsewhere || (parts.includes('background') && reading.things.length > 0);
  if (hasOwnTime || behind.length) {
    await attempt(async () => {
      if (!mask) throw new Refusal('There is nobody to set before another background.');
      people = await before(people, prompt, { ...reading, paints: behind }, variant);
      return people.photo;
    });
  }
  if (!hasOwnTime && (hour ?? season ?? weather ?? place)) {
    await attempt(() => inTime(people, { ...reading, hour: hour ?? (place && 'day') }));
  }
  if (edits.includes('blur') && !isElsewhere) await attempt(() => blurredBehind(photo, mask && people.mask));
  for (const { part, color } of paints) if (!part) await attempt(() => toned(photo, shadesOf(color)));
  for (const edit of edits) {
    const tone = tones[edit];
    if (tone) await attempt(() => toned(photo, tone));
  }
  if (edits.includes('cut') || form) await attempt(() => cut(people, form));
  if (edits.includes('mirror')) await attempt(() => mirrored(photo));

  if (missed.length) return withNote(photo, `Not possible yet: ${missed.join(', ')}`);
  return photo === start ? withNote(photo, `Not possible yet: “${prompt.trim()}”`) : photo;
}

/** Changes a photo as the user says. It never fails for what is said: the app would take that for a refused photo. */
export const chatEdit: Recipe = async (brief) => {
  const card = cardFor(brief.prompt);
  if (!card) return follow(brief);
  try {
    return await card(brief);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return withNote(await brief.photo.at(longest), `Not possible: ${error.message}`);
  }
};

import { scale, smooth } from '../../art/kit/color.ts';
import { tell } from '../../clips/scene/story.ts';
import { things } from '../../clips/things/things.ts';
import { colorOf } from '../../words/colors.ts';
import { type EditReading, readEdit } from '../../words/edits.ts';
import type { SaidThing } from '../../words/read.ts';
import type { Hour } from '../../words/table.ts';
import { ownColours } from '../base/clean-cut.ts';
import { placedFace } from '../base/faces.ts';
import { layOver } from '../base/people.ts';
import { type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import { subjectOf } from '../base/subject.ts';
import { areaOf, thingsIn } from '../base/things.ts';
import { freshen } from '../base/tone.ts';
import { needCloseness } from '../looks/company.ts';
import { arcticNight, seaOfClouds } from '../looks/open-air.ts';
import { afar } from '../places/afar.ts';
import { aboveLeftovers, belongsThere, withoutSeat } from '../places/at-home.ts';
import { isFlashed } from '../places/flash.ts';
import { boxOf, cutSides, eachMark, framed, laid, type People } from '../places/frame.ts';
import { cutFaceless, cutOut, suited } from '../places/in-place.ts';
import { isInNight } from '../places/own-night.ts';
import { withOwnTable } from '../places/own-table.ts';
import { type Scene, setBefore } from '../places/set-before.ts';
import { studioIn } from '../places/studio.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { inFullSize } from './full-size.ts';
import { hourOfLamps, inLampLight, wallInLampLight } from './lamp-light.ts';
import { besideMoon } from './moon.ts';
import { outside } from './seasons.ts';
import { litWhereCalm, shadeOnPaper } from './studio-light.ts';

/** A photo out of focus, without a trace of what is left out. */
export function blurredAround(photo: Photo, left?: Mask): Photo {
  const { width: w, height: h } = photo;
  const open = left ? left.map((value) => 1 - smooth(0, 0.3, value)) : new Float32Array(w * h).fill(1);
  const data = new Uint8ClampedArray(photo.data.length);
  // Wider blurs only count where the narrow one knows nothing: deep inside of what is left out.
  const blurs = [1, 4, 16].map((wider, at) => ({ radius: (Math.max(w, h) / 45) * wider, weight: 0.01 ** at }));
  const spread = (plane: Mask) => {
    const sum = new Float32Array(w * h);
    for (const { radius, weight } of blurs)
      for (const [at, value] of soften(plane, w, h, radius).entries()) sum[at] = (sum[at] as number) + value * weight;
    return sum;
  };
  const around = spread(open);
  for (let part = 0; part < 3; part++) {
    const seen = spread(open.map((value, at) => value * (photo.data[at * 3 + part] as number)));
    for (let at = 0; at < w * h; at++)
      data[at * 3 + part] = (seen[at] as number) / Math.max(1e-9, around[at] as number);
  }
  return { ...photo, data };
}

/** How much of a thing may be neither it nor what is behind it. */
const mostUnsure = 0.05;

/** Whom or what a photo is of, as far as it can be seen before something else. */
interface Subject extends People {
  isPerson: boolean;
  /** Whether it can be taken out of its photo without harm. */
  isFree: boolean;
  /** Whether a group brings its table along. */
  isSeated?: boolean;
}

/** Whether it is sure where a thing ends: black tyres on a dark street are half street. */
async function isClear(user: UserPhoto, { mask, photo }: People): Promise<boolean> {
  const foreground = await user.foreground();
  const size = mask.reduce((sum, cover) => sum + cover, 0) * (foreground.length / (photo.width * photo.height));
  const unsure = foreground.reduce((sum, seen) => sum + Number(seen > 0.2 && seen < 0.8), 0);
  return unsure < size * mostUnsure;
}

/** People also without a face, but nobody who only passed by. */
async function subjectFor(user: UserPhoto, all: People): Promise<Subject> {
  const found = all.faces.length ? await cutOut(user) : await cutFaceless(user);
  if (!found || ('isPet' in found && found.isPet)) {
    // Somebody whom only the detector of things knows has the outline of a thing.
    const [main] = (await thingsIn(user)).toSorted((a, b) => areaOf(b) - areaOf(a));
    const isPerson = main?.kind === 0;
    return { ...all, isPerson, isFree: !isPerson && (found !== undefined || (await isClear(user, all))) };
  }
  const { width, height } = all.photo;
  const scale = width / found.photo.width;
  return {
    photo: all.photo,
    mask: await resizeMask(found.mask, found.photo, width, height),
    faces: found.faces.map((face) => placedFace(face, scale)),
    marks:
      'marks' in found
        ? await eachMark(found.marks, (mark) => resizeMask(mark, found.photo, width, height))
        : undefined,
    isPerson: true,
    isFree: !(await belongsThere(user, found)),
  };
}

/** Who can be set before something else: those whom a photo is of, or else somebody's head and shoulders. */
async function cutFree(user: UserPhoto, all: People): Promise<Subject> {
  const subject = await subjectFor(user, all);
  const above = subject.isPerson ? await aboveLeftovers(user, subject) : subject;
  if (subject.isFree)
    return above === subject ? subject : { ...subject, ...(await framed(above, subject.photo, { zoom: 1 })) };
  const seated = subject.isPerson ? await withOwnTable(user, subject) : undefined;
  if (seated) return { ...subject, ...seated, isSeated: true };
  const near = subject.isPerson ? await withoutSeat(user, above, subject.photo) : undefined;
  if (!near)
    throw new Refusal(
      subject.isPerson
        ? 'Choose a close photo that shows the face from the front.'
        : 'Choose a photo where the thing stands out clearly.',
    );
  return { ...subject, ...near };
}

/** The background out of focus, but not what people sit on or hold where their outlines leave that out. */
export async function outOfFocus(user: UserPhoto, people: People): Promise<Photo> {
  const subject = await subjectFor(user, people);
  const { photo, mask, isFree } = subject;
  if (isFree) return litWhereCalm(blurredBehind(photo, mask), subject);
  const { width: w, height: h } = photo;
  const far = Math.max(w, h);
  // Beside heads nothing is held, and a sharp ring around them is seen at once.
  const chin = Math.min(...people.faces.map(({ bottom }) => bottom));
  const tall = Math.max(0, ...people.faces.map(({ top, bottom }) => bottom - top));
  const near = soften(grow(mask, w, h, far / 16), w, h, far / 20).map((value, at) => {
    const below = tall ? smooth(chin + tall * 0.3, chin + tall * 1.8, Math.floor(at / w)) : 1;
    return Math.max(mask[at] as number, value * below);
  });
  return litWhereCalm(layOver(blurredBehind(photo, mask), photo, near), { ...subject, mask: near });
}

/** The background out of focus; where nobody is, the middle of the photo stays sharp. */
export function blurredBehind(photo: Photo, people?: Mask): Photo {
  const { width: w, height: h } = photo;
  if (people) return layOver(blurredAround(photo, people), ownColours(photo, people), people);
  const middle = new Float32Array(w * h).map((_, at) => {
    const far = Math.hypot((at % w) / w - 0.5, Math.floor(at / w) / h - 0.5);
    return Math.min(1, Math.max(0, 2.4 - far * 6));
  });
  return layOver(blurredAround(photo), photo, middle);
}

/** What views show: who names it wants to be where it is. Drawn things would be toys behind real people. */
export const isSight = ({ name }: SaidThing): boolean => ['aurora', 'tower', 'palm', 'balloons'].includes(name);

const celebrated = /birthday|geburtstag|cumpleaños|anniversaire|aniversário|誕生日|생일|วันเกิด|生日/i;
/** There is none in the view, so who wants a cake is told so. */
const cake = /cake|torte|kuchen|tarta|torta|pastel|gâteau|bolo|ケーキ|케이크|เค้ก|蛋糕/i;
const isParty = (words: string, said: readonly SaidThing[]): boolean =>
  !cake.test(words) && (said.some(({ name }) => name === 'balloons') || celebrated.test(words));

/** An arch of balloons, as in the look for birthdays. */
const party = ({ turn }: { turn: number }): Scene => ({ ...inView(`party-balloons-${turn + 1}`), frame: 0.29 });

/** Things that can't be shown behind anybody. Who lives is in the photo already. */
export const isUnseen = (one: SaidThing): boolean => !things[one.name]?.isAlive && !isSight(one);

/** A thing that is whole stands on the ground, in the middle. What the photo's edge cuts off stays where it is. */
async function setDown(thing: People): Promise<People> {
  const { width, height } = thing.photo;
  if (Object.values(cutSides(thing.mask, thing.photo)).some(Boolean)) return thing;
  const { left, right, top, bottom } = boxOf(thing);
  const scale = Math.min(1.8, (height * 0.6) / (bottom - top), (width * 0.8) / (right - left));
  const spot = { scale, x: width / 2 - ((left + right) / 2) * scale, y: height * 0.92 - bottom * scale };
  return laid(thing, { width, height }, spot);
}

/** Painted cloths of a photographer, the calm ones first. */
const canvases = ['studio-2', 'studio-1', 'studio-3', 'studio-6'];

/** What a sentence speaks of, as a place. */
export function sceneOf(words: string, { place, edits, hour, things: said }: EditReading, view: number): Scene {
  const turn = { turn: view % 4, round: Math.floor(view / 4) };
  if (!place && edits.includes('studio')) return inView(canvases[view % canvases.length] as string);
  if (edits.includes('aloft')) return seaOfClouds(turn);
  if (!place && said.some(({ name }) => name === 'aurora')) return arcticNight(turn);
  if (!place && isParty(words, said)) return party(turn);
  if (!place && said.some(isUnseen) && !said.some(isSight)) throw new Refusal('Not possible yet:', words.trim());
  const script = tell(words);
  const cast = script.cast.filter(({ thing }) => thing === things.tower);
  // Lamps make a wet street shine.
  const isWet = script.place === 'city' && (script.weather === 'rain' || script.weather === 'storm');
  return afar({ ...script, hour: hour ?? (isWet ? 'night' : 'day'), cast }, view);
}

/** When people are somewhere if nobody says so: those whom a flash has lit in the evening, or they look pasted in. */
const hourFor = ({ hour, weather }: EditReading, isLitByFlash: boolean): Hour | undefined =>
  hour ?? (isLitByFlash && (!weather || weather === 'snow') ? 'dusk' : undefined);

const ready = new WeakMap<Photo, ReturnType<typeof cutAndLit>>();

/** Those whom a photo is of, cut out, without the light of where they were: once for all pictures of a photo. */
export function readyToGo(user: UserPhoto, all: People): ReturnType<typeof cutAndLit> {
  const known = ready.get(all.photo) ?? cutAndLit(user, all);
  ready.set(all.photo, known);
  known.catch(() => ready.delete(all.photo));
  return known;
}

async function cutAndLit(user: UserPhoto, all: People) {
  const { photo, mask, faces, marks, isPerson, isSeated } = await cutFree(user, all);
  const cut = faces.length
    ? await suited({ photo, mask, faces, marks })
    : { photo: ownColours(freshen(photo, 0.4, 1), mask), mask, faces };
  const lit = inLampLight({ photo, mask, faces }, cut);
  const old = { photo, mask, faces };
  return {
    ...(lit ?? cut),
    isPerson,
    isSeated,
    isSignLit: lit !== undefined,
    isLitByFlash: isFlashed(old),
    isInNight: isInNight(old),
  };
}

/** Who is seen closely would have a line drawn around them by all of a place's light from behind. */
const softRim = 0.35;
/** Before a bright place all would look hazy. */
const clearer = { contrast: 1.12, saturation: 1.1 };

/** Sets people or things before what the words name: a place, a colour, or their own background out of focus. */
export async function before(
  user: UserPhoto,
  all: People,
  words: string,
  reading: EditReading,
  view = 0,
): Promise<People> {
  if (reading.edits.includes('blur') && !reading.place) return { ...all, photo: await outOfFocus(user, all) };
  const { place, things: said, paints } = reading;
  const paint = place || said.some((one) => isUnseen(one) || isSight(one)) ? undefined : paints[0];
  const { isPerson, isSeated, isLitByFlash, isInNight, isSignLit, ...cut } = await readyToGo(user, all);
  // Whoever stands on the ground may stand apart.
  if (!isSeated && cutSides(cut.mask, cut.photo).bottom) needCloseness(cut.faces);
  if (paint) {
    const colour = colorOf[paint.color];
    if (isSignLit) return { ...cut, photo: await setBefore(cut, wallInLampLight(cut, colour)) };
    const studio = studioIn(colour);
    const lit = { ...studio, behind: [{ draw: shadeOnPaper(colour) }], finish: { ...studio.finish, ...clearer } };
    return { ...cut, photo: await setBefore(cut, lit) };
  }
  const moved = isPerson ? await framed(cut, cut.photo, { zoom: 1 }) : await setDown(cut);
  const hour = isSignLit ? hourOfLamps(reading.hour) : hourFor(reading, isLitByFlash);
  const named = sceneOf(words, { ...reading, hour }, view);
  const scene = besideMoon(named, moved, view);
  const { rim, ...light } = scene.light;
  const softer = { ...light, ...(rim && { rim: scale(rim, softRim) }) };
  const finish = { ...scene.finish, ...clearer };
  const photographed = await setBefore(moved, {
    ...scene,
    finish,
    light: softer,
    isFlashed: isLitByFlash || isSignLit,
    isInNight,
    isSignLit,
  });
  return { ...moved, photo: await outside({ ...moved, photo: photographed }, reading) };
}

/** In which photos are changed; as large as the app sends them they come back. */
export const [longest, largest] = [1440, 2048];

/** Puts another place behind the people of a photo, or behind what else it is of. */
export const background: Recipe = async ({ photo: user, prompt, variant }) => {
  const subject = await subjectOf(user, longest);
  if (!subject) throw new Refusal('Choose a photo of a person or a thing.');
  if (!subject.mask.some((value) => value < 0.5)) throw new Refusal('Choose a photo that shows more background.');
  const people = { photo: await user.at(longest), ...subject };
  const { photo } = await before(user, people, prompt, readEdit(prompt), variant);
  return inFullSize(photo, people.photo, await user.at(largest));
};

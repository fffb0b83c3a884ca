import sharp from 'sharp';
import { clamp, smooth } from '../../art/kit/color.ts';
import { seeded } from '../../art/kit/random.ts';
import type { Face } from '../../pictures/base/faces.ts';
import { type Photo, readPhoto, resize } from '../../pictures/base/photo.ts';
import { lightness } from '../../pictures/base/planes.ts';
import type { People } from '../../pictures/places/frame.ts';
import type { Light } from '../../pictures/places/light.ts';
import type { Size } from '../frame.ts';
import { air } from './air.ts';
import { type Actors, cutPeople, drawStage, inLight, type Stage } from './away.ts';
import type { PhotoFilm } from './film.ts';
import { saidGround } from './grounds.ts';
import { blinks, leaning } from './heads.ts';
import { shineOver } from './light.ts';
import { lay, sheetOf } from './sheet.ts';

const width = 720;
/** The clip is as high as the people who are seen. */
const [lowest, highest] = [560, 960];
/** Of a face, from the brows' top to the chin; larger, two wouldn't fit beside each other. */
const [head, largestHead] = [180, 216];
/** Where the eyes are, from the top. */
const eyeLine = 0.44;

interface Friend extends Actors {
  face: Face;
  sheetSize: Size;
  /** How much of the inner side the photo cuts off: whoever has more stands behind. */
  cut: number;
}

/** Photos taken apart get one brightness. */
function evened({ data, ...photoSize }: Photo, mask: Float32Array): Photo {
  let [sum, count] = [0, 1];
  for (let at = 0; at < mask.length; at += 7) {
    if ((mask[at] as number) > 0.9) [sum, count] = [sum + lightness(data, at * 3), count + 1];
  }
  const power = 0.5 + 0.5 * (Math.log(122 / 255) / Math.log(Math.min(0.8, Math.max(0.2, sum / count / 255))));
  const table = Uint8ClampedArray.from({ length: 256 }, (_, value) => 255 * (value / 255) ** power);
  return { ...photoSize, data: data.map((value) => table[value] as number) };
}

/** Cuts the largest person out of a photo; `inner` is the side that the other one comes to. */
async function meet(original: Photo, inner: 'left' | 'right', light: Light): Promise<Friend | undefined> {
  const found = await cutPeople(original);
  const [first] = found?.faces ?? [];
  if (!found || !first) return undefined;
  // More pixels than the clip shows would only take time.
  const spare = (head * 1.15) / (first.bottom - first.top);
  const people: People | undefined =
    spare < 0.9 ? await cutPeople(await resize(original, original.width * spare, original.height * spare)) : found;
  const [face] = people?.faces ?? [];
  if (!people || !face) return undefined;
  const { photo, mask } = people;
  const { width, height } = photo;
  let cut = 0;
  const edge = inner === 'left' ? 2 : width - 3;
  for (let y = 0; y < height; y++) cut += mask[y * width + edge] as number;
  // A shoulder that the photo cuts off at the outer side fades out.
  for (let at = 0; at < mask.length; at++) {
    const x = at % width;
    (mask[at] as number) *= smooth(0, width * 0.06, inner === 'left' ? width - 1 - x : x);
  }
  const actors = await inLight({ photo: evened(photo, mask), mask, faces: [face] }, light);
  return { ...actors, face, sheetSize: { width, height }, cut: cut / (face.bottom - face.top) };
}

/** Who comes how close, and when. */
interface Course {
  /** From 0, apart, to 1, where heads touch. */
  near(second: number): number;
  /** How far heads lean to each other. */
  lean: number;
  areAsleep(second: number): boolean;
}

const hugging: Course = {
  near: (second) => smooth(0.15, 1.9, second),
  lean: 0.15,
  areAsleep: (second) => second > 1.95,
};
const standing: Course = { near: () => 0.42, lean: 0.03, areAsleep: blinks };

async function playPair(
  halves: readonly [Photo, Photo],
  { ground, light }: Pick<Stage, 'ground' | 'light'>,
  course: Course,
): Promise<PhotoFilm | undefined> {
  const [left, right] = [await meet(halves[0], 'right', light), await meet(halves[1], 'left', light)];
  if (!left || !right) return undefined;
  const friends = [left, right] as const;
  // Heads get one size, and both bodies reach the lower edge.
  const heads = Math.min(
    ...friends.map(
      ({ face, sheetSize }) => (sheetSize.height - (face.top + face.bottom) / 2) / (face.bottom - face.top),
    ),
  );
  const tall = clamp((highest * (1 - eyeLine)) / heads, head, largestHead);
  const below = heads * tall - 8;
  const size: Size = { width, height: 2 * Math.round(clamp(below / (1 - eyeLine), lowest, highest) / 2) };
  const eyes = size.height - Math.min(below, size.height * (1 - eyeLine));
  const stage: Stage = { ground, light, behind: [], front: [await air('motes', size)] };
  const order = left.cut > right.cut ? ([0, 1] as const) : ([1, 0] as const);
  return {
    size,
    draw(second, into) {
      drawStage(stage, second, size, into);
      const near = course.near(second);
      const zoom = 1 + 0.05 * near + 0.006 * Math.sin(second);
      for (const which of order) {
        const { face, awake, asleep } = friends[which];
        const side = which === 0 ? -1 : 1;
        const scale = (tall / (face.bottom - face.top)) * zoom;
        const wide = (face.right - face.left) * scale;
        const [faceX, faceY] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
        const x =
          size.width / 2 + side * (wide * (0.66 - 0.008 * Math.sin(second * 2.4)) + size.width * 0.1 * (1 - near));
        const y = eyes + tall * (which === 0 ? -0.03 : 0.04) * near + 2.5 * Math.sin(second * 1.8 + which);
        // The whole body leans a little, the head more.
        const body = -side * 0.33 * course.lean * near;
        const [cos, sin] = [Math.cos(body) / scale, Math.sin(body) / scale];
        const nod = leaning(
          [face],
          [-side * course.lean * near - face.roll * 0.5 * near + 0.012 * Math.sin(second * 1.5 + which)],
        );
        const bend = (px: number, py: number) =>
          nod(faceX + (px - x) * cos + (py - y) * sin, faceY - (px - x) * sin + (py - y) * cos);
        lay(course.areAsleep(second) ? asleep : awake, bend, size, into);
      }
      shineOver({ place: 0.15 + 0.2 * second, wide: 0.4, strength: 0.25, tint: [1, 0.8, 0.55] }, size, into);
      for (const pass of stage.front) pass(second, into);
    },
  };
}

/** Lights of a summer evening, out of focus. */
async function evening(): Promise<Pick<Stage, 'ground' | 'light'>> {
  const random = seeded(8);
  const discs = Array.from({ length: 60 }, () => {
    const tint = ['#ffd58a', '#ffb46a', '#ff8f7a', '#fff0c8'][Math.floor(random() * 4)];
    return `<circle cx="${random() * 720}" cy="${random() * 780}" r="${16 + random() * 56}" fill="${tint}" opacity="${0.08 + 0.26 * random()}"/>`;
  }).join('');
  const dusk =
    '<linearGradient id="dusk" x2="0" y2="1"><stop stop-color="#4a3a6c"/><stop offset=".42" stop-color="#c26a6c"/><stop offset=".72" stop-color="#f2a868"/><stop offset="1" stop-color="#8a4a48"/></linearGradient>';
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="720" height="960">${dusk}<rect width="100%" height="100%" fill="url(#dusk)"/>${discs}</svg>`;
  const sheet = sheetOf(await readPhoto(await sharp(Buffer.from(svg)).blur(2.4).png().toBuffer()));
  return {
    ground: () => sheet,
    light: { key: [1, 0.82, 0.66], from: [0.2, -0.5, 0.75], around: [0.52, 0.42, 0.42], rim: [1.6, 1, 0.6] },
  };
}

/** Two people come closer, lean in until their heads touch, close their eyes and stay. */
export const hug = async (left: Photo, right: Photo): Promise<PhotoFilm | undefined> =>
  playPair([left, right], await evening(), hugging);

/** Two people side by side in the place that a sentence names. */
export const together = async (left: Photo, right: Photo, sentence: string): Promise<PhotoFilm | undefined> =>
  playPair([left, right], await saidGround(sentence || 'mountains at sunset'), standing);

import { clamp, smooth } from '../../art/kit/color.ts';
import { type Face, findFaces } from '../../pictures/base/faces.ts';
import { layOver, outlinePeople, ownColours } from '../../pictures/base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../pictures/base/photo.ts';
import { grow } from '../../pictures/base/planes.ts';
import { runIn } from '../../pictures/tools/faces/run-in.ts';
import { read } from '../../words/read.ts';
import type { Size } from '../frame.ts';
import { weatherOf } from '../scene/air.ts';
import { type AirName, air } from './air.ts';
import { clipSize, type PhotoFilm } from './film.ts';
import { asleep, blinks, leaning } from './heads.ts';
import { shineOver } from './light.ts';
import { type Bend, covering, lay, sheetOf } from './sheet.ts';

/** The ground, its colours run in where people stood. Only a rim of it ever shows, so a small one will do. */
async function withoutPeople(photo: Photo, mask: Mask): Promise<Photo> {
  const { width, height } = photo;
  const hole = grow(mask, width, height, width / 60);
  const small = await resize(photo, width / 5, height / 5);
  const filled = Uint8ClampedArray.from(runIn(small, await resizeMask(hole, photo, small.width, small.height)));
  return layOver(photo, await resize({ ...small, data: filled }, width, height), hole);
}

/** Gaps within people, and narrow ones between them, move with them: there the filled ground would show as a smear. */
function closed(mask: Mask, { width, height }: Size): Mask {
  const reach = width / 24;
  const filled = grow(grow(mask, width, height, reach), width, height, -reach * 1.5);
  return mask.map((value, at) => Math.max(value, filled[at] as number));
}

type Tint = readonly [red: number, green: number, blue: number];

/** What words change of a photo's own light and air. */
function moodOf(sentence: string): { tint?: Tint; beam: Tint; airs: AirName[] } {
  const { hour, ...said } = read(sentence);
  const weather = weatherOf(said);
  const airs: AirName[] =
    weather === 'snow' || weather === 'petals'
      ? [weather]
      : weather === 'rain' || weather === 'storm'
        ? ['rain']
        : ['motes'];
  const warm = { beam: [1, 0.82, 0.55] as const, airs };
  if (hour === 'night') return { tint: [0.5, 0.58, 0.85], beam: [0.5, 0.68, 1], airs };
  if (airs[0] === 'rain') return { tint: [0.72, 0.78, 0.88], beam: [0.7, 0.8, 1], airs };
  return hour === 'dusk' || hour === 'dawn' ? { tint: [1, 0.86, 0.74], ...warm } : warm;
}

/** How a head comes to the one next to it, until they nearly touch. */
function pullOf(face: Face, faces: readonly Face[]): { angle: number; aside: number } {
  const middle = ({ left, right }: Face) => (left + right) / 2;
  const ways = faces.filter((one) => one !== face).map((one) => middle(one) - middle(face));
  const [way = 0] = ways.sort((a, b) => Math.abs(a) - Math.abs(b));
  const wide = face.right - face.left;
  const side = clamp(way / wide, -1, 1);
  return { angle: 0.12 * side, aside: side * clamp((Math.abs(way) - wide * 1.15) * 0.4, 0, wide * 0.3) };
}

/**
 * A photo comes to life: people before their ground, each moving at its depth, in light that wanders. Without people it
 * moves as a whole. Heads that `lean` come together and stay so.
 */
export async function livingPhoto(
  original: Photo,
  sentence: string,
  seconds: number,
  { leans = false } = {},
): Promise<PhotoFilm> {
  const size = clipSize(original);
  const { tint, beam, airs } = moodOf(sentence);
  const plain = await resize(original, size.width, size.height, 'cover');
  const photo = tint ? { ...plain, data: plain.data.map((value, at) => value * (tint[at % 3] as number)) } : plain;
  const faces = (await findFaces(plain)).slice(0, 6);
  const outline = await outlinePeople(plain, faces);
  const passing = await Promise.all(airs.map((name) => air(name, size)));
  const hearts = leans ? await air('hearts', size) : undefined;
  const turnOf = (second: number) => (second / seconds) * 2 * Math.PI;
  const light = (second: number, into: Int32Array) => {
    const place = 0.5 + 0.75 * Math.sin(turnOf(second) - 1.2);
    shineOver({ place, wide: 0.3, strength: tint ? 0.5 : 0.8, tint: beam }, size, into);
    for (const pass of passing) pass(second, into);
  };
  const closer = (second: number) => 0.5 - 0.5 * Math.cos(turnOf(second));
  if (!outline || !faces.length) {
    const whole = sheetOf(photo);
    return {
      size,
      draw(second, into) {
        lay(whole, covering(whole, size, 1.04 + 0.07 * closer(second), 0.012 * Math.sin(turnOf(second))), size, into);
        light(second, into);
      },
    };
  }

  const mask = closed(outline, size);
  const behind = sheetOf(await withoutPeople(photo, mask));
  const cutOut = ownColours(photo, mask);
  const people = sheetOf(cutOut, mask);
  const shut = await asleep(cutOut, faces);
  const blinking = shut && sheetOf(shut, mask);
  const pulls = faces.map((face) => pullOf(face, faces));
  const focus = (low: 'left' | 'top', high: 'right' | 'bottom') =>
    faces.reduce((sum, face) => sum + face[low] + face[high], 0) / 2 / faces.length;
  const [focusX, focusY] = [focus('left', 'right'), focus('top', 'bottom')];
  /** How much closer all faces still fit. */
  const closest = Math.min(
    1.16,
    ...faces.flatMap(({ left, right, top }) => {
      const spare = (right - left) * 0.45;
      return [
        focusX / (focusX - left + spare),
        (size.width - focusX) / (right + spare - focusX),
        focusY / (focusY - top + spare),
      ];
    }),
  );
  return {
    size,
    draw(second, into) {
      const turn = turnOf(second);
      const near = leans ? smooth(0.2, 2.4, second) : 0;
      // Whoever hugs is seen from closer.
      const zoom = 1 + (Math.max(1, closest) - 1) * near;
      const seen =
        (bend: Bend): Bend =>
        (x, y) =>
          bend(focusX + (x - focusX) / zoom, focusY + (y - focusY) / zoom);
      const ground = covering(behind, size, 1.05 + 0.012 * closer(second), 0.008 * Math.sin(turn));
      lay(behind, seen(ground), size, into);
      hearts?.(second, into);
      const move = covering(people, size, 1.035 + 0.035 * closer(second), -0.008 * Math.sin(turn));
      const lean = leaning(
        faces,
        pulls.map(({ angle, aside }, index) => ({
          angle: angle * near + (leans ? 0.006 : 0.024) * Math.sin(turn + 0.6 + index * 1.7),
          aside: aside * near,
        })),
      );
      const bend = seen((x, y) => lean(...move(x, y)));
      const isShut = leans ? second > 2.2 : blinks(second);
      lay(isShut && blinking ? blinking : people, bend, size, into);
      light(second, into);
    },
  };
}

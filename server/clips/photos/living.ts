import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../../pictures/base/faces.ts';
import { resize } from '../../pictures/base/photo.ts';
import { grow, soften } from '../../pictures/base/planes.ts';
import { isSeen } from '../../pictures/base/seen-people.ts';
import { covered } from '../../pictures/places/covered.ts';
import type { People } from '../../pictures/places/frame.ts';
import type { UserPhoto } from '../../pictures/user-photo.ts';
import { read } from '../../words/read.ts';
import type { Size } from '../frame.ts';
import { type AirName, air, airOf } from './air.ts';
import { clipSize, type PhotoFilm } from './film.ts';
import { leaning } from './heads.ts';
import { blinking, closing, eyesOf } from './lids.ts';
import { shineOver } from './light.ts';
import { type Bend, covering, lay, sheetOf } from './sheet.ts';

/** How near each place of a photo is, from 0 to 1. What is next to people moves with them a little, so nothing tears off. */
function depthOf({ mask, photo: { width, height } }: People): (x: number, y: number) => number {
  const reach = width / 28;
  const near = soften(grow(mask, width, height, reach), width, height, reach);
  return (x, y) => near[clamp(Math.round(y), 0, height - 1) * width + clamp(Math.round(x), 0, width - 1)] as number;
}

type Tint = readonly [red: number, green: number, blue: number];

/** What words change of a photo's own light and air. */
function moodOf(sentence: string): { tint?: Tint; beam: Tint; drifting: AirName } {
  const { hour, ...said } = read(sentence);
  const drifting = airOf(said);
  const warm = { beam: [1, 0.82, 0.55] as const, drifting };
  if (hour === 'night') return { tint: [0.5, 0.58, 0.85], beam: [0.5, 0.68, 1], drifting };
  if (drifting === 'rain') return { tint: [0.72, 0.78, 0.88], beam: [0.7, 0.8, 1], drifting };
  return hour === 'dusk' || hour === 'dawn' ? { tint: [1, 0.86, 0.74], ...warm } : warm;
}

/** How a head comes to the one next to it, until they nearly touch. */
function pullOf(face: Face, faces: readonly Face[]): { angle: number; aside: number } {
  const middle = ({ left, right }: Face) => (left + right) / 2;
  const ways = faces.filter((one) => one !== face).map((one) => middle(one) - middle(face));
  const [way = 0] = ways.sort((a, b) => Math.abs(a) - Math.abs(b));
  const wide = face.right - face.left;
  const side = clamp(way / wide, -1, 1);
  return { angle: 0.12 * side, aside: side * clamp((Math.abs(way) - wide * 1.15) * 0.4, 0, wide * 0.18) };
}

/** Pixels of a photo's longer side, of which a clip still shows something. */
const longest = 1600;

/** People where they are in the photo, in the size of the clip. */
async function peopleIn(user: UserPhoto, size: Size): Promise<People | undefined> {
  const [photo, mask, all] = [await user.at(longest), await user.people(longest), await user.faces(longest)];
  // Now and then a wall passes for a face, though for nobody's body.
  const faces = mask ? all.filter((face) => isSeen(mask, photo, face)).slice(0, 6) : [];
  return mask && faces.length ? covered({ photo, mask, faces }, size) : undefined;
}

/**
 * A photo comes to life: people and their ground move, each at its depth, in light that wanders. Without people it
 * moves as a whole. Heads that `lean` come together and stay so.
 */
export async function livingPhoto(
  user: UserPhoto,
  sentence: string,
  seconds: number,
  { leans = false } = {},
): Promise<PhotoFilm> {
  const original = await user.at(longest);
  const size = clipSize(original);
  const { tint, beam, drifting } = moodOf(sentence);
  const people = await peopleIn(user, size);
  const plain = people?.photo ?? (await resize(original, size.width, size.height, 'cover'));
  const photo = tint ? { ...plain, data: plain.data.map((value, at) => value * (tint[at % 3] as number)) } : plain;
  const passing = await air(drifting, size);
  const hearts = leans ? await air('hearts', size) : undefined;
  const turnOf = (second: number) => (second / seconds) * 2 * Math.PI;
  const light = (second: number, into: Int32Array) => {
    const place = 0.5 + 0.75 * Math.sin(turnOf(second) - 1.2);
    shineOver({ place, wide: 0.3, strength: tint ? 0.5 : 0.8, tint: beam }, size, into);
    passing(second, into);
  };
  const lids = leans ? closing(2.2) : blinking;
  const closer = (second: number) => 0.5 - 0.5 * Math.cos(turnOf(second));
  if (!people) {
    const whole = sheetOf(photo);
    return {
      size,
      draw(second, into) {
        lay(whole, covering(whole, size, 1.04 + 0.07 * closer(second), 0.012 * Math.sin(turnOf(second))), size, into);
        light(second, into);
      },
    };
  }

  const { faces } = people;
  const depth = depthOf(people);
  const eyes = await eyesOf(sheetOf(photo), people);
  const beforeHearts = hearts && (await eyesOf(sheetOf(photo, people.mask), people));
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
      const ground = covering(size, size, 1.05 + 0.012 * closer(second), 0.008 * Math.sin(turn));
      const move = covering(size, size, 1.035 + 0.035 * closer(second), -0.008 * Math.sin(turn));
      const lean = leaning(
        faces,
        pulls.map(({ angle, aside }, index) => ({
          angle: angle * near + (leans ? 0.006 : 0.024) * Math.sin(turn + 0.6 + index * 1.7),
          aside: aside * near,
        })),
      );
      const bend: Bend = (x, y) => {
        const [px, py] = [focusX + (x - focusX) / zoom, focusY + (y - focusY) / zoom];
        const [[farX, farY], [nearX, nearY]] = [ground(px, py), lean(...move(px, py))];
        const share = depth(farX, farY);
        return [
          clamp(farX + (nearX - farX) * share, 0, size.width - 1.01),
          clamp(farY + (nearY - farY) * share, 0, size.height - 1.01),
        ];
      };
      lay(eyes[lids(second)], bend, size, into);
      if (beforeHearts) {
        hearts(second, into);
        lay(beforeHearts[lids(second)], bend, size, into);
      }
      light(second, into);
    },
  };
}

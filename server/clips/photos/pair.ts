import sharp from 'sharp';
import { clamp, smooth } from '../../art/kit/color.ts';
import { seeded } from '../../art/kit/random.ts';
import type { Face } from '../../pictures/base/faces.ts';
import { splitPeople } from '../../pictures/base/people.ts';
import { type Mask, type Photo, readPhoto } from '../../pictures/base/photo.ts';
import { lightness, soften } from '../../pictures/base/planes.ts';
import { cutSides, laid, type People } from '../../pictures/places/frame.ts';
import { cutOut } from '../../pictures/places/in-place.ts';
import type { UserPhoto } from '../../pictures/user-photo.ts';
import type { Size } from '../frame.ts';
import { inLight } from './actors.ts';
import { air } from './air.ts';
import { drawStage, type Stage, type StageName, stageFor } from './away.ts';
import type { PhotoFilm } from './film.ts';
import { leaning } from './heads.ts';
import { blinking, closing, type Eyes, type Lids } from './lids.ts';
import { shineOver } from './light.ts';
import { type Bend, lay, sheetOf } from './sheet.ts';
import { type Person, withShoulders } from './shoulders.ts';

const width = 720;
/** The clip is as high as the people who are seen. */
const [lowest, highest] = [560, 960];
/** Of a face, from the brows' top to the chin; larger, two wouldn't fit beside each other. */
const [head, largestHead, closest] = [180, 216, 264];
/** Where the eyes are, from the top. */
const eyeLine = 0.44;
/** Two whose heads are nearer to the middle between them, in widths of a face, are together already. */
const alreadyNear = 1.3;

/** Somebody who is cut out to meet somebody else. */
interface Friend {
  people: Person;
  /** How much of the inner side is missing: whoever misses more stands behind. */
  cut: number;
  /** How far from the middle between both there is room, in widths of the face. */
  room: number;
  /** How far the head with its hair reaches from the face's middle to the other one, in widths of the face. */
  reach: number;
  /** How much of the head the photo shows above the face's middle, in heights of the face; endless when all of it. */
  above: number;
  /** The same to the outer side of the frame. */
  outside: number;
}
type Friends = readonly [left: Friend, right: Friend];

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

/** Cuts people out of a photo in the size in which they are seen: more pixels would only take time. */
async function cutSmall(photo: UserPhoto): Promise<People | undefined> {
  const people = await cutOut(photo);
  const [face] = people?.faces ?? [];
  if (!people || !face) return;
  const scale = (head * 1.15) / (face.bottom - face.top);
  const [width, height] = [people.photo.width, people.photo.height].map((side) => Math.round(side * scale)) as [
    number,
    number,
  ];
  return scale < 0.9 ? laid(people, { width, height }, { scale, x: 0, y: 0 }) : people;
}

/** Only what hangs together with the face: a photo shows shoulders of others too. */
function own(mask: Mask, { width, height }: Size, face: Face): Mask {
  const step = Math.max(1, Math.round(width / 300));
  const [columns, rows] = [Math.ceil(width / step), Math.ceil(height / step)];
  const seen = new Uint8Array(columns * rows);
  const open = [
    Math.floor((face.top + face.bottom) / 2 / step) * columns + Math.floor((face.left + face.right) / 2 / step),
  ];
  for (let at = open.pop(); at !== undefined; at = open.pop()) {
    const [x, y] = [at % columns, Math.floor(at / columns)];
    if (seen[at] || (mask[y * step * width + x * step] ?? 0) < 0.5) continue;
    seen[at] = 1;
    if (x > 0) open.push(at - 1);
    if (x < columns - 1) open.push(at + 1);
    if (y > 0) open.push(at - columns);
    if (y < rows - 1) open.push(at + columns);
  }
  const near = (x: number, y: number) =>
    [0, 1, -1, columns, -columns].some((aside) => seen[Math.floor(y / step) * columns + Math.floor(x / step) + aside]);
  return mask.map((value, at) => (value > 0 && near(at % width, Math.floor(at / width)) ? value : 0));
}

/** What a head needs of room around its face. */
function hairOf(
  mask: Mask,
  size: Size,
  face: Face,
  outer: 'left' | 'right',
): Pick<Friend, 'reach' | 'above' | 'outside'> {
  const [x, y] = [Math.round((face.left + face.right) / 2), Math.round((face.top + face.bottom) / 2)];
  const [wide, tall] = [face.right - face.left, face.bottom - face.top];
  const { width } = size;
  const step = outer === 'left' ? 1 : -1;
  let edge = x;
  const rim = Math.round(outer === 'left' ? width * 0.08 : width * 0.92);
  const isCutAside = (mask[y * width + rim] ?? 0) > 0.5;
  const brow = Math.max(0, Math.round(y - tall * 0.2)) * width;
  while (edge > 0 && edge < width - 1 && (mask[brow + edge] as number) > 0.5) edge += step;
  return {
    reach: clamp(Math.abs(edge - x) / wide, 0.5, 1.05),
    outside: isCutAside ? (outer === 'left' ? x : width - x) / tall - 0.1 : Number.POSITIVE_INFINITY,
    above: cutSides(mask, size).top ? y / tall : Number.POSITIVE_INFINITY,
  };
}

/** Whether a hand is held up beside the face, on the side of the other one. */
function hasHandUp(mask: Mask, { width }: Size, { left, right, top, bottom }: Face, outer: 'left' | 'right'): boolean {
  const [wide, tall] = [right - left, bottom - top];
  const step = outer === 'left' ? 1 : -1;
  const middle = Math.round((left + right) / 2);
  let beside = 0;
  for (let y = Math.max(0, Math.round(top)); y < bottom; y++) {
    // Hair ends where the ground is seen next to it.
    let x = middle;
    while (x > 0 && x < width - 1 && (mask[y * width + x] as number) > 0.5) x += step;
    for (; x > 0 && x < width - 1; x += step) beside += mask[y * width + x] as number;
  }
  return beside > wide * tall * 0.06;
}

/** The largest person of a photo comes to the other one. */
async function friendOf(original: UserPhoto, outer: 'left' | 'right'): Promise<Friend | undefined> {
  const people = await cutSmall(original);
  const [face] = people?.faces ?? [];
  if (!people || !face) return undefined;
  const { photo } = people;
  const mask = own(people.mask, photo, face);
  let cut = 0;
  const edge = outer === 'left' ? photo.width - 3 : 2;
  for (let y = 0; y < photo.height; y++) cut += mask[y * photo.width + edge] as number;
  return {
    people: withShoulders({ photo, mask, faces: [face] }),
    // A hand before the other one's face would hide it.
    cut: hasHandUp(mask, photo, face, outer) ? Number.POSITIVE_INFINITY : cut / (face.bottom - face.top),
    room: 2,
    ...hairOf(mask, photo, face, outer),
  };
}

export async function friendsOf(left: UserPhoto, right: UserPhoto): Promise<Friends | undefined> {
  const [first, second] = [await friendOf(left, 'left'), await friendOf(right, 'right')];
  return first && second && [first, second];
}

/** Two people of one photo, told apart. Nothing when there are more or fewer, or when their heads touch already. */
export async function friendsIn(original: UserPhoto): Promise<Friends | undefined> {
  const people = await cutSmall(original);
  if (people?.faces.length !== 2) return undefined;
  const { photo, mask, faces } = people;
  const owner = await splitPeople(photo, mask, faces);
  const [left, right] = [...faces].sort((a, b) => a.left - b.left) as [Face, Face];
  const wide = (left.right - left.left + right.right - right.left) / 2;
  const room = (right.left + right.right - left.left - left.right) / 4 / wide;
  if (room < alreadyNear) return undefined;
  const alone = (face: Face, outer: 'left' | 'right'): Friend => {
    const index = faces.indexOf(face);
    const own = soften(
      new Float32Array(owner).map((whose) => (whose === index ? 1 : 0)),
      photo.width,
      photo.height,
      3,
    );
    const cover = mask.map((value, at) => value * smooth(0.35, 0.65, own[at] as number));
    // The larger one is in front in the photo too.
    return {
      people: withShoulders({ photo, mask: cover, faces: [face] }),
      cut: index,
      room,
      ...hairOf(cover, photo, face, outer),
    };
  };
  return [alone(left, 'left'), alone(right, 'right')];
}

/** Who comes how close, and when. */
interface Course {
  /** From 0, apart, to 1, where heads touch. */
  near(second: number): number;
  /** How far heads lean to each other. */
  lean: number;
  lids(second: number): Lids;
}

const hugging: Course = {
  near: (second) => smooth(0.15, 1.9, second),
  lean: 0.2,
  lids: closing(1.95),
};
const standing: Course = { near: () => 0.42, lean: 0.03, lids: blinking };

async function playPair(friends: Friends, stageOf: (size: Size) => Promise<Stage>, course: Course): Promise<PhotoFilm> {
  // Heads get one size, and both bodies reach the lower edge.
  const heads = Math.min(
    ...friends.map(
      ({
        people: {
          photo,
          faces: [face],
        },
      }) => (photo.height - (face.top + face.bottom) / 2) / (face.bottom - face.top),
    ),
  );
  // A head that its photo cuts off is cut off by the frame too, and seen from closer.
  const above = Math.min(...friends.map((friend) => friend.above)) - 0.14;
  const isClose = above < 1.4;
  const order = friends[0].cut > friends[1].cut ? ([0, 1] as const) : ([1, 0] as const);
  // Whoever is in front hides hair of the other one, but no face.
  const shapes = friends.map(
    ({
      people: {
        faces: [face],
      },
    }) => (face.right - face.left) / (face.bottom - face.top),
  );
  const between = (friends[order[1]].reach * (shapes[order[1]] ?? 0) + 0.5 * (shapes[order[0]] ?? 0)) / 2;
  const wanted = Math.max(closest, ...friends.map(({ outside }) => (width * 0.52) / (outside + between)));
  const tall = isClose ? Math.min(wanted, 320) : clamp((highest * (1 - eyeLine)) / heads, head, largestHead);
  const below = heads * tall - 8;
  const room = clamp(below / (1 - eyeLine), lowest, highest);
  const eyes = isClose ? above * tall : room - Math.min(below, room * (1 - eyeLine));
  const size: Size = { width, height: 2 * Math.round((isClose ? Math.min(highest, eyes + below) : room) / 2) };
  const stage = await stageOf(size);
  const actors: Eyes[] = [];
  for (const { people } of friends)
    actors.push(await inLight({ ...people, photo: evened(people.photo, people.mask) }, stage.light));
  return {
    size,
    draw(second, into) {
      drawStage(stage, second, size, into);
      const near = course.near(second);
      const zoom = 1 + 0.05 * near + 0.006 * Math.sin(second);
      // Who holds each other sways together.
      const middle = size.width * (0.5 + 0.05 * course.lean * near * Math.sin(second * 1.7));
      for (const which of order) {
        const { people, room } = friends[which];
        const [face] = people.faces;
        const seen = actors[which] as Eyes;
        const side = which === 0 ? -1 : 1;
        const scale = (tall / (face.bottom - face.top)) * zoom;
        const wide = (shapes[which] ?? 0) * tall;
        const touching = (between + 0.5 * course.lean) * tall * zoom;
        const [faceX, faceY] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
        // Nobody begins outside of the picture.
        const spare = Math.max(0, size.width / 2 - touching - wide * 0.62);
        const apart = Math.min(size.width * (isClose ? 0.04 : 0.1), spare, wide * room - touching) * (1 - near);
        const x = middle + side * (touching - 0.008 * wide * Math.sin(second * 2.4) + apart);
        const y = eyes + tall * (which === 0 ? -0.03 : 0.04) * near + 2.5 * Math.sin(second * 1.8 + which);
        // The whole body leans a little, the head more.
        const body = (-side * 0.45 + 0.12 * Math.sin(second * 1.7)) * course.lean * near;
        const [cos, sin] = [Math.cos(body) / scale, Math.sin(body) / scale];
        const nod = leaning(
          [face],
          [{ angle: -side * course.lean * near - face.roll * 0.5 * near + 0.012 * Math.sin(second * 1.5 + which) }],
        );
        // Whoever leans would show where the photo ends below.
        const low = people.photo.height - 1.01;
        const bend: Bend = (px, py) => {
          const [u, v] = nod(faceX + (px - x) * cos + (py - y) * sin, faceY - (px - x) * sin + (py - y) * cos);
          return [u, v > low ? 2 * low - v : v];
        };
        lay(seen[course.lids(second)], bend, size, into);
      }
      for (const pass of stage.front) pass(second, into);
    },
  };
}

/** Lights of a summer evening, out of focus. */
async function evening(size: Size): Promise<Stage> {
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
    light: { key: [1, 0.9, 0.8], from: [0.2, -0.5, 0.75], around: [0.5, 0.45, 0.45], rim: [1.6, 1, 0.6] },
    behind: [await air('hearts', size)],
    front: [
      (second, into) =>
        shineOver({ place: 0.15 + 0.2 * second, wide: 0.4, strength: 0.25, tint: [1, 0.8, 0.55] }, size, into),
      await air('motes', size),
    ],
  };
}

/** Two people come closer, lean in until their heads touch, close their eyes and stay. */
export const hug = (friends: Friends): Promise<PhotoFilm> => playPair(friends, evening, hugging);

/** Two people side by side in a place. */
export const together = (friends: Friends, sentence: string, name?: StageName): Promise<PhotoFilm> =>
  playPair(friends, (size) => stageFor(sentence, name, size), standing);

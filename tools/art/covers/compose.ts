import { color, smooth } from '../../../server/art/kit/color.ts';
import { defocus, embed } from '../../../server/art/kit/effects.ts';
import { type Finish, finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { seeded } from '../../../server/art/kit/random.ts';
import { type Lighting, type Person, type Place, paintPerson } from '../../../server/art/people/person.ts';

/** Draws one picture in the size asked for. */
export type Draw = (size: Size) => Promise<Picture> | Picture;

/** Where the face is, in shares of the width and height; the head in shares of the height. */
export interface Pose {
  x?: number;
  y?: number;
  head?: number;
}

export const placeIn = ({ width, height }: Size, { x = 0.48, y = 0.4, head = 0.34 }: Pose = {}): Place => ({
  x: x * width,
  y: y * height,
  head: head * height,
});

export interface Portrait {
  person: Person;
  pose?: Pose;
  /** Those who stand behind. */
  others?: readonly { person: Person; pose: Pose }[];
  light: Lighting;
  /** How far the background is out of focus, in shares of the width. */
  soft?: number;
  wrap?: number;
  finish?: Finish;
  /** What drifts between the person and the viewer. */
  front?: (size: Size) => Promise<Picture> | Picture;
  /** Keeps that off the face. */
  isFaceClear?: boolean;
}

/** Fades a picture out where the face is. */
function besideFace(picture: Picture, { x, y, head }: Place): Picture {
  const { width, height } = picture;
  const open = new Float32Array(width * height);
  for (let at = 0; at < open.length; at++) {
    const far = Math.hypot((at % width) - x, (Math.floor(at / width) - y) * 0.85) / head;
    open[at] = smooth(0.3, 0.52, far);
  }
  return picture.mask(open);
}

/** One or more people before a scene, in one light. */
export async function portrait(size: Size, background: Picture, options: Portrait): Promise<Picture> {
  const { person, pose = {}, others = [], light, soft = 0.006, wrap, front } = options;
  let picture = defocus(background, soft * size.width);
  for (const one of [...others, { person, pose }]) {
    picture = embed(picture, await paintPerson(one.person, size, placeIn(size, one.pose), light), wrap);
  }
  if (front) {
    const layer = await front(size);
    picture.over(options.isFaceClear ? besideFace(layer, placeIn(size, pose)) : layer);
  }
  return finish(picture, options.finish);
}

/** Rooms and gardens as they are in anybody's photos, out of focus. */
function everyday(kind: 'room' | 'garden' | 'street'): string {
  const random = seeded(kind.length * 7);
  const box = (x: number, y: number, w: number, h: number, fill: string) =>
    `<rect x="${x}" y="${y}" width="${w}" height="${h}" fill="${fill}"/>`;
  if (kind === 'room') {
    const books = Array.from({ length: 16 }, (_, k) => {
      const tall = 60 + random() * 50;
      return box(
        30 + k * 19,
        330 - tall,
        16,
        tall,
        ['#a9674f', '#d9c9a8', '#5d7a86', '#c7a25a', '#7c8a64'][k % 5] as string,
      );
    }).join('');
    return `${box(0, 0, 640, 960, '#cfc4b6')}${box(400, 60, 210, 400, '#f6f4ea')}${box(500, 60, 10, 400, '#b9ad9c')}${box(400, 250, 210, 10, '#b9ad9c')}${box(20, 330, 330, 14, '#8d6a4c')}${books}<circle cx="90" cy="640" r="95" fill="#6f8a5c"/><circle cx="40" cy="560" r="70" fill="#86a06c"/>${box(0, 760, 640, 200, '#9a8673')}`;
  }
  if (kind === 'garden') {
    const leaves = Array.from({ length: 170 }, () => {
      const tint = ['#7fa05a', '#5c8246', '#a6bd74', '#48693c', '#d8dfae'][Math.floor(random() * 5)];
      return `<circle cx="${random() * 640}" cy="${random() * 700}" r="${12 + random() * 46}" fill="${tint}"/>`;
    }).join('');
    return `${box(0, 0, 640, 960, '#8fae72')}${leaves}${box(0, 680, 640, 280, '#a9a28c')}`;
  }
  const panes = Array.from({ length: 24 }, (_, k) =>
    box(30 + (k % 4) * 155, 30 + Math.floor(k / 4) * 130, 90, 92, k % 5 === 2 ? '#f1dfb8' : '#7d8b94'),
  ).join('');
  return `${box(0, 0, 640, 960, '#b7aa9c')}${panes}${box(0, 790, 640, 170, '#87807a')}${box(420, 560, 260, 240, '#8c4b3f')}`;
}

const indoors: Lighting = {
  key: { color: [0.82, 0.78, 0.72], from: [0.45, -0.45, 0.75] },
  sky: [0.42, 0.42, 0.42],
  ground: [0.3, 0.28, 0.26],
};

/** A plain photo of one or more people; the last stands in front. */
export async function photo(
  size: Size,
  people: readonly { person: Person; pose: Pose }[],
  kind: 'room' | 'garden' | 'street',
  options: Finish = {},
  light = indoors,
): Promise<Picture> {
  let picture = defocus(await Picture.fromSvg(everyday(kind), size, '0 0 640 960'), 0.035 * size.width);
  for (const { person, pose } of people) {
    picture = embed(picture, await paintPerson(person, size, placeIn(size, pose), light), 0.15);
  }
  const look = { bloom: 0.1, saturation: 0.82, vignette: 0.12, shadows: color('#1a1a1c', 0.5), grain: 0.03 };
  return finish(picture, { ...look, ...options });
}

/** How the same person looked in the photo that a style starts from. */
export const snapshot = (
  size: Size,
  person: Person,
  pose: Pose,
  kind: 'room' | 'garden' | 'street',
): Promise<Picture> => photo(size, [{ person, pose }], kind);

/** From the side and a little from behind, as in a photo by a window: so people have a form that a place's light can fall on. */
const sidelight: Lighting = {
  key: { color: [0.92, 0.85, 0.76], from: [0.7, -0.35, 0.6] },
  sky: [0.38, 0.38, 0.4],
  ground: [0.28, 0.25, 0.23],
  rim: { color: [1.8, 1.6, 1.4], from: [0.8, -0.6, 0], width: 10 },
};

type Sitter = readonly [person: Person, pose?: Pose];

/**
 * A photo of drawn people that a look then takes to its places: so a cover shows what comes. Black lines before a place that
 * looks like a photo would be stickers, so they are brown.
 */
export const photoOf =
  (...sitters: readonly Sitter[]): Draw =>
  (size) => {
    const people = sitters.map(([person, pose = { x: 0.47, y: 0.45, head: 0.36 }]) => ({
      person: { line: '#3c201c', ...person },
      pose,
    }));
    const clear = { bloom: 0, vignette: 0, grain: 0.01, saturation: 0.85, shadows: [0, 0, 0] } as const;
    return photo(size, people, 'garden', clear, sidelight);
  };

import { type Color, clamp, smooth } from '../../art/kit/color.ts';
import { findFaces } from '../../pictures/base/faces.ts';
import { outlinePeople, ownColours } from '../../pictures/base/people.ts';
import type { Photo } from '../../pictures/base/photo.ts';
import { cutSides, framed, type People } from '../../pictures/places/frame.ts';
import { type Light, relit } from '../../pictures/places/light.ts';
import { read } from '../../words/read.ts';
import type { Size } from '../frame.ts';
import { mixed } from '../pixels.ts';
import { type Air, air } from './air.ts';
import { clipSize, type PhotoFilm } from './film.ts';
import { filmedGround, type Ground, readSheet, saidGround } from './grounds.ts';
import { asleep, blinks, isFrontal, leaning } from './heads.ts';
import { shineOver } from './light.ts';
import { livingPhoto } from './living.ts';
import { type Bend, covering, lay, type Sheet, sheetOfArt } from './sheet.ts';

export interface Stage {
  light: Light;
  ground: Ground;
  behind: Air[];
  front: Air[];
}

const still = async (name: string): Promise<Ground> => {
  const sheet = await readSheet(name);
  return () => sheet;
};

/** A sheet that fills the frame whatever its shape. */
const stretched = (sheet: Sheet, size: Size): Bend => {
  const [across, down] = [(sheet.width - 2) / size.width, (sheet.height - 2) / size.height];
  return (x, y) => [x * across, y * down];
};

/** A sheet that ends softly at both sides. */
function faded({ pixels, width, height }: Sheet): Sheet {
  const soft = pixels.map((pixel, at) => {
    const across = (at % width) / width;
    return mixed(0, pixel, 256 * smooth(0, 0.25, across) * smooth(1, 0.75, across));
  });
  return { pixels: soft, width, height };
}

/** Clouds pass close by, again and again. */
async function passingClouds(size: Size): Promise<Air> {
  const sheet = faded(await readSheet('cloud-flight-near'));
  const place = stretched(sheet, size);
  return (second, into) => {
    const shift = ((second * 0.24) % 1) * 2.4 - 1.2;
    lay(sheet, (x, y) => place(x + shift * size.width, y), size, into, 236);
  };
}

/** The car around its driver, and the lamps that it passes. */
async function car(size: Size): Promise<Air> {
  const sheet = await readSheet('night-drive-near');
  const place = stretched(sheet, size);
  return (second, into) => {
    const passed = (second / 1.75) % 1;
    const tint: Color = Math.floor(second / 1.75) % 2 ? [0.3, 0.85, 1] : [1, 0.35, 0.75];
    shineOver({ place: 1.5 - 2 * passed, wide: 0.22, strength: 0.75, tint }, size, into);
    lay(sheet, place, size, into);
  };
}

const light = (key: Color, from: Light['from'], around: Color, rim: Color, level = 1): Light => ({
  ...{ key, from, around, rim, level },
});

/** Places that templates promise. The light is that of their covers. */
const stages = {
  'cloud-flight': async (size: Size): Promise<Stage> => ({
    light: light([0.98, 0.66, 0.54], [0.7, -0.4, 0.5], [0.47, 0.41, 0.57], [2.4, 1.5, 1]),
    ground: await filmedGround('cloud-flight'),
    behind: [],
    front: [await passingClouds(size), await air('wind', size)],
  }),
  'night-drive': async (size: Size): Promise<Stage> => ({
    light: {
      ...light([0.95, 0.3, 0.62], [-0.85, -0.2, 0.5], [0.3, 0.28, 0.44], [2, 0.6, 1.3], 0.8),
      fill: [0.16, 0.55, 0.85],
    },
    ground: await filmedGround('night-drive'),
    behind: [],
    front: [await car(size)],
  }),
  'first-snow': async (size: Size): Promise<Stage> => ({
    light: light([0.82, 0.84, 0.95], [-0.4, -0.75, 0.5], [0.42, 0.46, 0.58], [1.6, 1.3, 1]),
    ground: await still('first-snow'),
    behind: [await air('snow', size, 2)],
    front: [await air('snow', size)],
  }),
  'petal-storm': async (size: Size): Promise<Stage> => ({
    light: light([0.98, 0.78, 0.72], [-0.5, -0.65, 0.55], [0.44, 0.34, 0.4], [1.8, 1.1, 1.2]),
    ground: await still('petal-storm'),
    behind: [await air('petals', size, 2)],
    front: [await air('petals', size)],
  }),
  'tidal-light': async (size: Size): Promise<Stage> => ({
    light: light([0.62, 0.95, 0.95], [-0.2, -0.6, 0.75], [0.2, 0.36, 0.5], [0.6, 1.6, 1.8], 0.85),
    ground: await filmedGround('tidal-light'),
    behind: [],
    front: [
      (second, into) =>
        shineOver(
          { place: 0.5 + 0.6 * Math.sin(second * 1.57), wide: 0.2, strength: 0.5, tint: [0.5, 1, 1] },
          size,
          into,
        ),
      await air('bubbles', size),
    ],
  }),
  starfall: async (_size: Size): Promise<Stage> => ({
    light: light([0.5, 0.56, 0.95], [0.5, -0.75, 0.4], [0.22, 0.24, 0.46], [1.1, 1.3, 2.4], 0.86),
    ground: await filmedGround('starfall'),
    behind: [],
    front: [],
  }),
} satisfies Record<string, (size: Size) => Promise<Stage>>;
export type StageName = keyof typeof stages;

/** A sentence that names a place leads there; any other leaves the template's own. */
export async function stageFor(sentence: string, name: StageName | undefined, size: Size): Promise<Stage> {
  const isNamed = read(sentence).place !== undefined;
  if (name && !isNamed) return stages[name](size);
  const said = await saidGround(sentence || 'mountains at sunset');
  return { ...said, behind: [], front: [await air('motes', size)] };
}

/** People, cut out of a photo. */
export async function cutPeople(photo: Photo): Promise<People | undefined> {
  const faces = (await findFaces(photo)).slice(0, 6);
  const mask = await outlinePeople(photo, faces);
  return mask && { photo: ownColours(photo, mask), mask, faces };
}

export interface Actors {
  awake: Sheet;
  asleep: Sheet;
  faces: People['faces'];
}

/** People in the light of a place, with their eyes open and closed. Eyes are found in the colours of the photo itself. */
export async function inLight(
  people: People,
  light: Light,
  toned: (photo: Photo) => Photo = (photo) => photo,
): Promise<Actors> {
  // From the side, a face's own relief would be a stain on the cheek.
  const faces = people.faces.filter(isFrontal);
  const lit = (photo: Photo) => sheetOfArt(relit({ ...people, faces, photo: toned(photo) }, light));
  const awake = lit(people.photo);
  const shut = await asleep(people.photo, people.faces);
  return {
    awake,
    asleep: shut ? lit(shut) : awake,
    faces: people.faces,
  };
}

/** Takes a photo's people to a place, in its light, with things that pass behind and before them. */
export async function takenAway(
  photo: Photo,
  sentence: string,
  name: StageName | undefined,
  seconds: number,
): Promise<PhotoFilm> {
  const size = clipSize(photo);
  const people = await cutPeople(photo);
  // A photo without people stays where it is, but gets the light and the weather.
  if (!people) return livingPhoto(photo, name ? `${sentence} ${weatherWords[name]}` : sentence, seconds);
  const [stage, inFrame] = [await stageFor(sentence, name, size), await framed(people, size, { zoom: 1 })];
  const actors = await inLight(inFrame, stage.light);
  // Room above the hair, since the camera comes closer; hair that the photo cuts off ends with the frame.
  const hair = Math.min(...inFrame.faces.map(({ top, bottom }) => top - (bottom - top) * 0.55));
  const lower = cutSides(people.mask, people.photo).top ? 0 : clamp(size.height * 0.08 - hair, 0, size.height * 0.12);
  return {
    size,
    draw(second, into) {
      drawStage(stage, second, size, into);
      const lean = leaning(
        actors.faces,
        actors.faces.map((_, index) => ({ angle: 0.028 * Math.sin(second * 1.5 + index * 1.7) })),
      );
      // Closer about the foot, so that no cut edge comes into the picture.
      const zoom = 1.015 + 0.012 * second + 0.004 * Math.sin(second * 1.9);
      const bend: Bend = (x, y) =>
        lean(size.width / 2 + (x - size.width / 2) / zoom, size.height - 2 - lower + (y - size.height) / zoom);
      lay(blinks(second) ? actors.asleep : actors.awake, bend, size, into);
      for (const pass of stage.front) pass(second, into);
    },
  };
}

export function drawStage({ ground, behind }: Stage, second: number, size: Size, into: Int32Array): void {
  const sheet = ground(second);
  lay(sheet, covering(sheet, size, 1.02 + 0.006 * second), size, into);
  for (const pass of behind) pass(second, into);
}

const weatherWords: Record<StageName, string> = {
  'cloud-flight': 'sunset',
  'night-drive': 'night',
  'first-snow': 'snow',
  'petal-storm': 'petals',
  'tidal-light': 'underwater',
  starfall: 'night',
};

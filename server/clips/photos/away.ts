import { type Color, clamp, smooth } from '../../art/kit/color.ts';
import { cutSides } from '../../pictures/places/frame.ts';
import type { Light } from '../../pictures/places/light.ts';
import { Refusal } from '../../pictures/refusal.ts';
import type { UserPhoto } from '../../pictures/user-photo.ts';
import { read } from '../../words/read.ts';
import type { Size } from '../frame.ts';
import { mixed } from '../pixels.ts';
import { places } from '../scene/places/places.ts';
import { actorsOf, inFrame, inLight } from './actors.ts';
import { type Air, air, airOf } from './air.ts';
import { clipSize, type PhotoFilm } from './film.ts';
import { filmedGround, type Ground, readSheet, saidGround } from './grounds.ts';
import { leaning } from './heads.ts';
import { blinking } from './lids.ts';
import { shineOver } from './light.ts';
import { livingPhoto } from './living.ts';
import { type Bend, covering, lay, type Sheet } from './sheet.ts';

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
    behind: [await air('wind', size)],
    front: [await passingClouds(size)],
  }),
  'night-drive': async (size: Size): Promise<Stage> => ({
    light: {
      ...light([0.9, 0.5, 0.7], [-0.85, -0.2, 0.5], [0.38, 0.35, 0.46], [2, 0.6, 1.3], 0.86),
      fill: [0.3, 0.55, 0.8],
    },
    ground: await filmedGround('night-drive'),
    behind: [],
    front: [await car(size)],
  }),
  'first-snow': async (size: Size): Promise<Stage> => ({
    light: light([0.82, 0.84, 0.95], [-0.4, -0.75, 0.5], [0.42, 0.46, 0.58], [1.6, 1.3, 1]),
    ground: await still('first-snow'),
    behind: [await air('snow', size)],
    front: [await air('snow', size, { isNear: true })],
  }),
  'petal-storm': async (size: Size): Promise<Stage> => ({
    light: light([0.98, 0.78, 0.72], [-0.5, -0.65, 0.55], [0.44, 0.34, 0.4], [1.8, 1.1, 1.2]),
    ground: await still('petal-storm'),
    behind: [await air('petals', size)],
    front: [await air('petals', size, { isNear: true })],
  }),
  'tidal-light': async (size: Size): Promise<Stage> => ({
    light: light([0.92, 0.96, 0.92], [-0.2, -0.6, 0.75], [0.36, 0.38, 0.42], [0.6, 1.6, 1.8], 0.92),
    ground: await filmedGround('tidal-light'),
    behind: [],
    front: [
      (second, into) =>
        shineOver(
          { place: 0.5 + 0.6 * Math.sin(second * 1.57), wide: 0.2, strength: 0.3, tint: [0.5, 1, 1] },
          size,
          into,
        ),
      await air('bubbles', size),
    ],
  }),
  starfall: async (_size: Size): Promise<Stage> => ({
    light: light([0.66, 0.64, 0.86], [0.5, -0.75, 0.4], [0.26, 0.26, 0.4], [1.1, 1.3, 2.4], 0.86),
    ground: await filmedGround('starfall'),
    behind: [],
    front: [],
  }),
} satisfies Record<string, (size: Size) => Promise<Stage>>;
export type StageName = keyof typeof stages;

/** A sentence that names a place leads there; any other leaves the template's own. */
export async function stageFor(sentence: string, name: StageName | undefined, size: Size): Promise<Stage> {
  const said = read(sentence);
  if (name && said.place === undefined) return stages[name](size);
  const isInside = said.place !== undefined && places[said.place].is === 'inside';
  const drifting = isInside ? 'motes' : airOf(said);
  return {
    ...(await saidGround(sentence || 'mountains at sunset', size)),
    behind: [await air(drifting, size)],
    front: [await air(drifting, size, { isNear: true })],
  };
}

/** Takes a photo's people to a place, in its light, with things that pass behind and before them. */
export async function takenAway(
  photo: UserPhoto,
  sentence: string,
  name: StageName | undefined,
  seconds: number,
): Promise<PhotoFilm> {
  const people = await actorsOf(photo);
  if (!people) {
    const falling = name && weather[name];
    if (!falling) throw new Refusal('Choose a photo with a face in it.');
    return livingPhoto(photo, `${sentence} ${falling}`, seconds);
  }
  const size = clipSize(people.photo);
  const [stage, goers] = [await stageFor(sentence, name, size), await inFrame(people, size)];
  const { faces } = goers;
  const eyes = await inLight(goers, stage.light);
  // Room above the hair, since the camera comes closer; hair that the photo cuts off ends with the frame.
  const hair = Math.min(...faces.map(({ top, bottom }) => top - (bottom - top) * 0.55));
  const lower = cutSides(people.mask, people.photo).top ? 0 : clamp(size.height * 0.08 - hair, 0, size.height * 0.12);
  return {
    size,
    draw(second, into) {
      drawStage(stage, second, size, into);
      const lean = leaning(
        faces,
        faces.map((_, index) => ({ angle: 0.028 * Math.sin(second * 1.5 + index * 1.7) })),
      );
      // Closer about the foot, so that no cut edge comes into the picture.
      const zoom = 1.015 + 0.012 * second + 0.004 * Math.sin(second * 1.9);
      const bend: Bend = (x, y) =>
        lean(size.width / 2 + (x - size.width / 2) / zoom, size.height - 2 - lower + (y - size.height) / zoom);
      lay(eyes[blinking(second)], bend, size, into);
      for (const pass of stage.front) pass(second, into);
    },
  };
}

export function drawStage({ ground, behind }: Stage, second: number, size: Size, into: Int32Array): void {
  const sheet = ground(second);
  lay(sheet, covering(sheet, size, 1.02 + 0.006 * second), size, into);
  for (const pass of behind) pass(second, into);
}

/** What there is of a place in photos without people: those stay where they are. */
const weather: Partial<Record<StageName, string>> = { 'first-snow': 'snow', 'petal-storm': 'petals' };

import { type Color, clamp, smooth } from '../../art/kit/color.ts';
import { clouds } from '../../art/kit/random.ts';
import { cutSides } from '../../pictures/places/frame.ts';
import type { Light } from '../../pictures/places/light.ts';
import { inView } from '../../pictures/places/views.ts';
import { Refusal } from '../../pictures/refusal.ts';
import type { UserPhoto } from '../../pictures/user-photo.ts';
import { read } from '../../words/read.ts';
import type { Size } from '../frame.ts';
import { mixed } from '../pixels.ts';
import { places } from '../scene/places/places.ts';
import { actorsOf, inFrame, inLight } from './actors.ts';
import { type Air, air, airOf } from './air.ts';
import { clipSize, type PhotoFilm } from './film.ts';
import { filmedGround, type Ground, saidGround, stillGround } from './grounds.ts';
import { leaning } from './heads.ts';
import { blinking } from './lids.ts';
import { shineOver } from './light.ts';
import { livingPhoto } from './living.ts';
import { type Bend, covering, lay, type Sheet, sheetOf } from './sheet.ts';

export interface Stage {
  light: Light;
  ground: Ground;
  /** How much closer the ground comes in a second. */
  nears?: number;
  behind: Air[];
  front: Air[];
}

/** A rendered place, out of focus behind whoever is close by. */
const behindFaces = (view: string, size: Size) => stillGround({ ...inView(view), view: `${view}-near` }, size);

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

/** A torn cloud, thicker farther down, where nobody's face is. */
function wisps(): Sheet {
  const [width, height] = [240, 300];
  const data = new Uint8ClampedArray(width * height * 3);
  const cover = new Float32Array(width * height);
  for (let at = 0; at < cover.length; at++) {
    const [u, v] = [(at % width) / width, Math.floor(at / width) / height];
    const thick = clouds(u * 3, v * 5, 4, 5);
    cover[at] = smooth(0.34, 0.72, thick) * smooth(0.5, 0.95, v);
    const shade = 0.86 + 0.14 * thick;
    data.set([255 * shade, 236 * shade, 226 * shade], at * 3);
  }
  return sheetOf({ data, width, height }, cover);
}

/** Clouds pass close by, again and again. */
function passingClouds(size: Size): Air {
  const sheet = faded(wisps());
  const place = stretched(sheet, size);
  return (second, into) => {
    const shift = ((second * 0.24) % 1) * 2.4 - 1.2;
    lay(sheet, (x, y) => place(x + shift * size.width, y), size, into, 236);
  };
}

/** The light of lamps that a car passes. */
const passedLamps =
  (size: Size): Air =>
  (second, into) => {
    const passed = (second / 1.75) % 1;
    const tint: Color = Math.floor(second / 1.75) % 2 ? [0.3, 0.85, 1] : [1, 0.35, 0.75];
    shineOver({ place: 1.5 - 2 * passed, wide: 0.22, strength: 0.6, tint }, size, into);
  };

const light = (key: Color, from: Light['from'], around: Color, rim: Color, level = 1): Light => ({
  ...{ key, from, around, rim, level },
});

/** Places that templates promise. The light is that of their covers. */
const stages = {
  'cloud-flight': async (size: Size): Promise<Stage> => ({
    ...(await behindFaces('clouds-dusk-1', size)),
    behind: [await air('wind', size)],
    front: [passingClouds(size)],
  }),
  'night-drive': async (size: Size): Promise<Stage> => ({
    ...(await behindFaces('neon-5', size)),
    nears: 0.07,
    behind: [],
    front: [passedLamps(size)],
  }),
  'first-snow': async (size: Size): Promise<Stage> => ({
    ...(await behindFaces('city-night-winter-1', size)),
    behind: [await air('snow', size)],
    front: [await air('snow', size, { isNear: true })],
  }),
  'petal-storm': async (size: Size): Promise<Stage> => ({
    ...(await behindFaces('petals-day-1', size)),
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
    light: light([0.92, 0.86, 0.96], [0.5, -0.75, 0.4], [0.36, 0.35, 0.42], [1.1, 1.3, 2.4], 0.88),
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

export function drawStage(
  { ground, nears = 0.006, behind }: Stage,
  second: number,
  size: Size,
  into: Int32Array,
): void {
  const sheet = ground(second);
  lay(sheet, covering(sheet, size, 1.02 + nears * second), size, into);
  for (const pass of behind) pass(second, into);
}

/** What there is of a place in photos without people: those stay where they are. */
const weather: Partial<Record<StageName, string>> = { 'first-snow': 'snow', 'petal-storm': 'petals' };

/*
 * Draws the pictures before and after for each tool of the editor. The two of a pair share their
 * person and pose, so that only what the tool changes differs between them. For the old print and
 * the shaky photo the good picture is painted first and then damaged, in the other pairs the
 * second picture is painted separately or made by a recipe from the first. The table of pairs is
 * flattened at the end into one record of names and functions.
 */
import { blur } from '../../../server/art/kit/blur.ts';
import { type Color, color, mix, scale, smooth } from '../../../server/art/kit/color.ts';
import { colorAt, defocus, embed } from '../../../server/art/kit/effects.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { clouds, noise } from '../../../server/art/kit/random.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { type Lighting, type Person, paintPerson } from '../../../server/art/people/person.ts';
import { viewed } from '../../../server/pictures/places/views.ts';
import { made } from './by-recipe.ts';
import { type Draw, type Pose, photoOf, placeIn, portrait, snapshot } from './compose.ts';

/**
 * The default for both before and after; changing it moves the two heads together.
 */
const pose: Pose = { x: 0.48, y: 0.47, head: 0.56 };
const soft: Lighting = {
  key: { color: [0.92, 0.86, 0.78], from: [-0.5, -0.55, 0.65] },
  sky: [0.4, 0.4, 0.44],
  ground: [0.28, 0.25, 0.24],
  rim: { color: [1.4, 1.3, 1.2], from: [0.85, -0.4, 0], width: 8 },
};

/** A plain wall in one color, brighter behind the head. */
export const wall = (size: Size, tint: string) =>
  Picture.paint(size, (x, y) =>
    scale(color(tint), 1.15 - 0.95 * Math.hypot(x / size.width - 0.58, y / size.height - 0.4)),
  );

/**
 * The everyday photo, with a place behind the person.
 */
const before =
  (person: Person, place: 'room' | 'garden' | 'street' = 'room', at = pose): Draw =>
  (size) =>
    snapshot(size, person, at, place);
/**
 * The good picture, before a plain wall and in soft light. It also is the raw material for faded
 * and blurry.
 */
const after =
  (person: Person, tint: string, at = pose): Draw =>
  (size) =>
    portrait(size, wall(size, tint), { person, pose: at, light: soft, soft: 0, wrap: 0.15, finish: { bloom: 0.2 } });

/**
 * Shared by the old print and its restoration, so that both show the same man.
 */
const grandfather: Person = {
  look: { ...cast.tom, hair: 7, glasses: 1, hairColor: '#4a342a', mouth: 'happy02' },
  outfit: 'suit',
  colors: ['#3a5a7a', '#f4efe4', '#a83a34'],
  hat: 'fedora',
  hatColors: ['#5a6a7a', '#22303f'],
  lean: -3,
};

/** A print that has lain in a drawer for sixty years. */
async function faded(size: Size): Promise<Picture> {
  const { width, height } = size;
  // Starts from the very picture the restoration shows. The tint has to be the same as in the
  // pairs below, or the wall would change its shade between the two.
  const picture = await after(grandfather, '#8fa88a')(size);
  const blurred = blur(picture, width * 0.0025);
  return blurred.map((at, x, y) => {
    // Weighs green most, as the eye does. The rest makes the print pale: black comes out as 0.04
    // and not as 0.
    const grey = (at[0] * 0.3 + at[1] * 0.59 + at[2] * 0.11) * 1.05 + 0.04;
    const stain = smooth(0.58, 0.72, clouds(x / 120, y / 120, 3, 5)) * 0.5;
    // Either there or not, without a soft edge, because flaked paint breaks off sharply.
    const flake = clouds(x / 26, y / 26, 8, 4) > 0.74 ? 1 : 0;
    // Two creases, one down at 66% of the width and one across at 70% of the height, each a little
    // crooked through noise along its length. They fade fast: 1% of the side away only 0.15 is
    // left.
    const fold =
      Math.exp(-Math.abs(x / width - 0.66 - 0.02 * noise(y / 40, 2)) * 190) +
      Math.exp(-Math.abs(y / height - 0.7 - 0.015 * noise(x / 40, 3)) * 190);
    // Here both directions are divided by the width, so the worn edge is equally deep on the four
    // sides apart from its noise.
    const edge = smooth(0.05, 0, Math.min(x, y, width - x, height - y) / width - 0.02 * clouds(x / 30, y / 30, 5, 3));
    // Red is raised and blue lowered the most, which turns the grey brown.
    const old: Color = [grey * 1.05, grey * 0.88, grey * 0.62];
    const stained = mix(old, color('#7a5424'), stain);
    // The damage adds up and is held at 1. Where the two creases cross it could reach 1.7, and
    // mixing would overshoot the color of bare paper.
    return mix(stained, [0.86, 0.8, 0.66], Math.min(1, flake + fold * 0.85 + edge));
  });
}

const ada: Person = {
  look: { ...cast.ada, hair: 43, mouth: 'happy05' },
  outfit: 'shirt',
  colors: ['#e2b04a'],
  lean: 3,
  build: 0.88,
};

/** What a shaky hand and a bad lens leave. */
async function blurry(size: Size): Promise<Picture> {
  // The same person and wall as in the picture after, for the same reason as with the print.
  const sharp = await after(ada, '#4f8f9a')(size);
  const smeared = new Picture(size.width, size.height);
  // Thirteen copies along a slanting line, each with a thirteenth of the light, so the brightness
  // stays as it was. The smear is about 19 pixels wide and 8 high whatever the size. Whoever
  // changes the number of steps has to change the 13 too.
  for (let step = -6; step <= 6; step++) {
    // The index is set once for the whole picture and goes on from row to row, four values for
    // each pixel.
    for (let y = 0, to = 0; y < size.height; y++) {
      for (let x = 0; x < size.width; x++, to += 4) {
        // Near the border this asks for points up to 9.6 pixels outside the picture.
        const at = colorAt(sharp, x + step * 1.6, y + step * 0.7);
        for (let part = 0; part < 3; part++)
          smeared.data[to + part] = (smeared.data[to + part] as number) + (at[part] as number) / 13;
        // Set and not summed, so the result is opaque.
        smeared.data[to + 3] = 1;
      }
    }
  }
  // Less contrast and a bluish haze: before the noise, black becomes 0.03, 0.035 and 0.05, and
  // white ends below 0.86.
  return blur(smeared, 4).map((at, x, y) => {
    const speck = (noise(x * 0.7, y * 0.7, 3) - 0.5) * 0.1;
    return [at[0] * 0.8 + 0.03 + speck, at[1] * 0.8 + 0.035 + speck * 0.8, at[2] * 0.8 + 0.05 + speck];
  });
}

/** A day at the sea, with or without strangers in the picture. */
const beach =
  (isCrowded: boolean): Draw =>
  async (size) => {
    // Fetched anew for each call, since the strangers are put into this very scene.
    const scene = await viewed({ view: 'beach-day-3-near' }, size, false);
    if (isCrowded) {
      const strangers: [Person, Pose][] = [
        [
          {
            look: { ...cast.sam, mouth: 'sad05' },
            outfit: 'tee',
            colors: ['#e0503a'],
            hat: 'beanie',
            hatColors: ['#2a2a3a'],
            lean: 4,
          },
          { x: 0.12, y: 0.43, head: 0.25 },
        ],
        [
          {
            look: { ...cast.rosa, mouth: 'happy08' },
            outfit: 'tee',
            colors: ['#4a9a5a'],
            lean: -4,
            mirrored: true,
            build: 0.88,
          },
          { x: 0.88, y: 0.4, head: 0.27 },
        ],
      ];
      // They go in before the portrait is made, so they stand behind her, and they are slightly
      // out of focus so that they do not compete with her.
      for (const [person, at] of strangers)
        embed(scene, defocus(await paintPerson(person, size, placeIn(size, at), soft), 2), 0.1);
    }
    // Does not depend on the strangers, which makes the two beach pictures match but for them.
    return portrait(size, scene, {
      person: { look: { ...cast.yuki, mouth: 'happy05' }, outfit: 'dress', colors: ['#ff8a6a'], lean: 3, build: 0.86 },
      pose: { x: 0.49, y: 0.5, head: 0.5 },
      light: soft,
      soft: 0,
      finish: { bloom: 0.25 },
    });
  };

const leo = photoOf([
  {
    look: { ...cast.leo, hairColor: '#7a4a2a', eyes: 4, mouth: 'happy05' },
    outfit: 'sweater',
    colors: ['#3f6f8a'],
    lean: -3,
  },
  pose,
]);

/**
 * The undefined lips come after the spread and so take away a color the cast may have set.
 */
const noor = photoOf([
  {
    look: { ...cast.noor, hair: 19, lips: undefined, mouth: 'happy01' },
    outfit: 'tee',
    colors: ['#d8d0c4'],
    lean: -3,
    build: 0.86,
  },
  pose,
]);

/**
 * Needed twice with the same place: as the picture before and as the source the brush works on.
 */
const mia: Person = {
  look: { ...cast.mia, hair: 29, mouth: 'happy03', lips: '#a86a5a', blush: 0.1 },
  outfit: 'tee',
  colors: ['#cfc8bc'],
  lean: 3,
  build: 0.86,
};

/** A stroke over her hair, and a word. */
const painted = made(
  {
    template: 403,
    prompt: 'flowers',
    painted: '<path d="M18 44C18 8 78 4 78 42" fill="none" stroke="#fff" stroke-width="14" stroke-linecap="round"/>',
  },
  before(mia, 'garden'),
);

/**
 * The order within a pair counts: first the picture before, then the one after. For background and
 * chat-edit the first is also what the recipe starts from.
 */
const pairs: Record<string, readonly [Draw, Draw]> = {
  restore: [faded, after(grandfather, '#8fa88a')],
  'magic-brush': [before(mia, 'garden'), painted],
  enhancer: [blurry, after(ada, '#4f8f9a')],
  remove: [beach(true), beach(false)],
  background: [leo, made({ template: 30006, prompt: 'a beach by day' }, leo)],
  'chat-edit': [noor, made({ template: 30009, prompt: 'with sunglasses, in Paris at night' }, noor)],
};

/**
 * Only the first picture gets an ending: restore becomes tools/restore-before and tools/restore.
 * Within this callback made is the second picture of the pair, not the imported function.
 */
export const toolCovers: Record<string, Draw> = Object.fromEntries(
  Object.entries(pairs).flatMap(([name, [old, made]]) => [
    [`tools/${name}-before`, old],
    [`tools/${name}`, made],
  ]),
);

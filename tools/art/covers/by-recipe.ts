/*
 * Runs drawn photos through the same recipes that the backend uses and gives the results back as
 * pictures. The central step takes a drawing and an order, writes the drawing to a temporary file,
 * opens it as a user's photo, runs the recipe and reads the saved result. Since it takes and gives
 * the same kind of function, its results fit wherever a plain drawing does. The table at the end
 * joins orders with portraits.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { drawnMask, type Mask, savePhoto } from '../../../server/pictures/base/photo.ts';
import { findRecipe } from '../../../server/pictures/recipes.ts';
import { UserPhoto } from '../../../server/pictures/user-photo.ts';
import { type Draw, photo, snapshot } from './compose.ts';

interface Order {
  template: number;
  /** The picture of the row. */
  variant?: number;
  seed?: number;
  strength?: number;
  prompt?: string;
  age?: number;
  style?: string;
  theme?: string;
  paintMode?: string;
  /** What is painted over: the inside of an SVG, in hundredths of the width and height. */
  painted?: string;
}

/** The painted part of a picture of any size. */
export const maskOf =
  (painted: string) =>
  (size: Size): Promise<Mask> =>
    drawnMask(`<g transform="scale(${size.width / 100} ${size.height / 100})">${painted}</g>`, size);

/** What the backend makes of a drawn photo. */
export const made =
  (order: Order, draw: Draw): Draw =>
  async (size) => {
    // Each call gets a folder of its own, so covers made at the same time cannot overwrite each
    // other's files.
    const folder = await mkdtemp(join(tmpdir(), 'cover-'));
    try {
      const file = join(folder, 'photo.png');
      await (await draw(size)).toSharp().removeAlpha().png().toFile(file);
      const recipe = await findRecipe(String(order.template));
      const mask = order.painted === undefined ? undefined : maskOf(order.painted);
      // The order comes last and wins over the defaults: template 130 with variant 1 keeps
      // strength 0.5 and seed 1 but not variant 0. The photo and the size are added after it and
      // cannot be replaced by an order.
      const wishes = { mask, prompt: '', strength: 0.5, variant: 0, seed: 1, others: [], ...order };
      const target = join(folder, 'cover.jpg');
      await savePhoto(await recipe({ ...wishes, photo: await UserPhoto.open(file), size }), target);
      // The await matters: without it the folder would be removed while the file is still being
      // read.
      return await Picture.fromFile(target, size);
    } finally {
      // Runs after a failure too, so a broken recipe leaves no folder behind.
      await rm(folder, { recursive: true });
    }
  };

const pose = { x: 0.48, y: 0.46, head: 0.36 };
const kai: Draw = (size) =>
  snapshot(size, { look: cast.kai, outfit: 'hoodie', colors: ['#e8b23a', '#c98f22', '#f4efe6'] }, pose, 'street');
const noor: Draw = (size) =>
  snapshot(size, { look: cast.noor, outfit: 'dress', colors: ['#c9485a'], build: 0.86 }, pose, 'garden');
const olga: Draw = (size) =>
  snapshot(size, { look: cast.olga, outfit: 'sweater', colors: ['#3f7a8a'], build: 0.88 }, pose, 'room');
const rosa: Draw = (size) =>
  snapshot(
    size,
    {
      look: { ...cast.rosa, mouth: 'happy05' },
      outfit: 'hoodie',
      colors: ['#6a5be0', '#5848cc', '#fff3d8'],
      build: 0.9,
    },
    pose,
    'room',
  );

/** Two photos side by side, as the app sends them. */
const sideBySide: Draw = async ({ height }: Size) => {
  // Only the height of the wanted size counts. For 960 each half is 640 wide, and the whole
  // becomes 1280 by 960.
  const half = { width: Math.round((height * 2) / 3), height };
  const parts = await Promise.all(
    [olga, noor].map(async (draw) => (await draw(half)).toSharp().removeAlpha().png().toBuffer()),
  );
  const whole = sharp({ create: { width: half.width * 2, height, channels: 3, background: '#000' } });
  // Promise.all keeps the order of its input, so olga is on the left and noor on the right,
  // whichever is drawn first.
  const joined = parts.map((input, index) => ({ input, left: index * half.width, top: 0 }));
  return Picture.fromFile(await whole.composite(joined).png().toBuffer());
};

export const recipeCovers: Record<string, Draw> = {
  'toy-world': made({ template: 123 }, rosa),
  'together-again': made({ template: 129, variant: 1 }, sideBySide),
  'little-me': made({ template: 130, variant: 1 }, kai),
  'little-me-before': kai,
  'birthday-balloons': made({ template: 131, age: 30 }, (size) =>
    photo(
      size,
      [
        {
          person: { look: { ...cast.ada, mouth: 'happy05' }, outfit: 'sweater', colors: ['#f4efe6'], build: 0.88 },
          pose,
        },
      ],
      'room',
    ),
  ),
  'crystal-ball': made({ template: 135, variant: 4 }, noor),
};

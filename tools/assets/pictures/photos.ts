/*
 * Turns a few real photos into sample pictures and lends the same steps to others. A view is cut
 * out and enlarged, the woman is set before a painted or blurred ground, and developed() gives the
 * whole one tint and one grain before it is encoded. The man skips the ground. Some picker tiles
 * are made again from the same recipe at a lower quality.
 */
import { join } from 'node:path';
import sharp, { type Sharp } from 'sharp';
import { type Color, color, mix } from '../../../server/art/kit/color.ts';
import { defocus, embed, lights } from '../../../server/art/kit/effects.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { seeded } from '../../../server/art/kit/random.ts';
import { cloudSea } from '../../../server/art/scenes/places.ts';
import { type AssetFile, encode } from '../picture.ts';

/** Real photos, where a detector must find a face or a person. `astronaut.webp` is cut out of its ground. */
const source = (name: string) => join(import.meta.dirname, '../photos', `${name}.webp`);

/**
 * There is no height: it follows from the proportions of the picture that is asked for.
 */
interface View {
  /** What is seen of the photo, in its pixels; it may reach beyond it. */
  left: number;
  /**
   * May be negative, which leaves empty room above the photo.
   */
  top: number;
  width: number;
  isMirrored?: boolean;
}

/** Cuts a view out of a photo and enlarges it; what lies outside is empty. */
async function cut(name: string, { width, height }: Size, view: View): Promise<Picture> {
  // The view's width alone sets the scale: 440 pixels shown on 1170 enlarge 2.66 times.
  const scale = width / view.width;
  const { width: full = 0, height: tall = 0 } = await sharp(source(name)).metadata();
  const large = { width: Math.round(full * scale), height: Math.round(tall * scale) };
  // Where the photo's upper left corner lands in the result. For left 8 and top -90 at that scale
  // it is -21, 239: the first 21 columns are cut away and the photo starts 239 down.
  const [x, y] = [Math.round(-view.left * scale), Math.round(-view.top * scale)];
  const [left, top] = [Math.max(0, -x), Math.max(0, -y)];
  // Limited by the end of the photo and by the edge of the result, whichever comes first. The view
  // has to overlap the photo, or nothing positive remains to extract.
  const [across, down] = [
    Math.min(large.width - left, width - Math.max(0, x)),
    Math.min(large.height - top, height - Math.max(0, y)),
  ];
  // Extraction comes after resizing because its numbers are in enlarged pixels. Stronger enlarging
  // blurs more, so the sharpening widens with the scale.
  const part = await sharp(source(name))
    .ensureAlpha()
    .resize(large.width, large.height, { kernel: 'lanczos3', fit: 'fill' })
    .sharpen({ sigma: scale * 0.55, m1: 0.6, m2: 1.6 })
    .extract({ left, top, width: across, height: down })
    .png()
    .toBuffer();
  // A transparent canvas of the full size, so that parts beyond the photo stay empty for the
  // ground.
  const placed = sharp({ create: { width, height, channels: 4, background: '#0000' } }).composite([
    { input: part, left: Math.max(0, x), top: Math.max(0, y) },
  ]);
  // Written out before it is mirrored: within one pipeline sharp flips first and composites later,
  // which would mirror only the blank canvas.
  return Picture.fromFile(
    await sharp(await placed.png().toBuffer())
      .flop(view.isMirrored ?? false)
      .png()
      .toBuffer(),
  );
}

/** A painted backdrop, brighter behind the head. */
function studio(size: Size, bright: string, dark: string): Picture {
  const [inner, outer] = [color(bright), color(dark)];
  const drop = Picture.paint(size, (x, y) => {
    // Distance in fractions of the picture from a point left of and above the middle. From two
    // thirds on, the colour is fully the dark one.
    const far = Math.hypot(x / size.width - 0.42, (y / size.height - 0.38) * 0.9);
    return mix(inner, outer, Math.min(1, far * 1.5));
  });
  return drop;
}

const party = (size: Size, seed: number, tints: string[], ground: [string, string]) =>
  studio(size, ...ground).add(
    lights(
      size,
      seed,
      46,
      tints.map((tint) => color(tint, 0.7)),
      0.07,
      [0, 0.9],
    ),
  );

/** One light and fine grain over all of it, which also hides that a photo was enlarged. */
function developed(picture: Picture, tint: Color, grain = 0.05): Sharp {
  // The seed is the width, so a picture of the same size gets the same grain each time.
  const random = seeded(picture.width);
  return picture
    .map((at) => {
      // Two draws minus one centre on 0, so a grain of 0.05 keeps the factor between 0.95 and
      // 1.05. All channels share it, which changes brightness but not hue.
      const speck = 1 + (random() + random() - 1) * grain;
      return at.map((value, part) => value * (tint[part] as number) * speck) as unknown as Color;
    })
    .toSharp()
    .removeAlpha();
}

const woman = async (size: Size, view: View, ground: Picture, tint: Color) =>
  developed(embed(ground, await cut('astronaut', size, view), 0.22), tint);
/** The woman before a painted backdrop. */
export const cutOutWoman = (size: Size, view: View, bright: string, dark: string) =>
  woman(size, view, studio(size, bright, dark), [1, 1, 1]);
/**
 * No ground is put behind him, so his view should stay within the photo.
 */
const man = async (size: Size, view: View, tint: Color) => developed(await cut('camera', size, view), tint, 0.07);

const square = { width: 840, height: 840 };
const tall = { width: 1170, height: 1547 };
const face = { width: 480, height: 480 };

/**
 * Functions, so that no photo is read until its file is made.
 */
const photos: Record<string, () => Promise<Sharp>> = {
  'img_diy_lab_face_demo.png': () =>
    woman(face, { left: 112, top: 2, width: 232 }, studio(face, '#cfd6e6', '#7d879f'), [1, 1, 1]),
  'history_sample17.jpg': () =>
    woman(tall, { left: 8, top: -90, width: 440 }, defocus(cloudSea(tall, { horizon: 0.5 }), 8), [1.04, 1, 0.96]),
  'history_sample19.jpg': () => man(tall, { left: 0, top: 45, width: 300 }, [1.06, 1, 0.92]),
  'history_sample36.jpg': () =>
    woman(square, { left: 104, top: -8, width: 246 }, studio(square, '#f0c4bd', '#b06a74'), [1.03, 0.99, 0.99]),
  'history_sample37.jpg': () =>
    woman(
      square,
      { left: 92, top: -26, width: 270, isMirrored: true },
      party(square, 4, ['#ffb45c', '#ff7a9c', '#8a7bff'], ['#39446b', '#141a30']),
      [0.95, 0.97, 1.05],
    ),
  'history_sample38.jpg': () =>
    woman(square, { left: 60, top: -40, width: 336 }, studio(square, '#f2d9a0', '#b98a4a'), [1.04, 1, 0.95]),
  'history_sample39.jpg': () => man(square, { left: 0, top: 0, width: 360 }, [1.06, 1, 0.92]),
};

/** A thing without people. */
export const cupOfCoffee = async ({ width, height }: Size): Promise<Picture> =>
  Picture.fromFile(
    await sharp(source('coffee'))
      .extract({ left: 34, top: 0, width: 533, height: 400 })
      .resize(width, height)
      .toBuffer(),
  );

/** Tiles of the photo picker that are files of their own. */
const tiles: Record<string, string> = {
  'history_sample18.jpg': 'history_sample17.jpg',
  'history_sample20.jpg': 'history_sample19.jpg',
};

/**
 * The values in `tiles` must be keys of `photos`; the cast keeps the compiler from checking that.
 */
export const photoFiles: AssetFile[] = [
  ...Object.entries(photos).map(([file, make]) => ({
    path: `images/${file}`,
    make: async () => encode(file, await make(), 80),
  })),
  ...Object.entries(tiles).map(([file, from]) => ({
    path: `images/${file}`,
    make: async () => encode(file, await (photos[from] as () => Promise<Sharp>)(), 60),
  })),
];

/*
 * Makes the example photos of the guides, each marked with a tick or a cross, and four further
 * pictures for the app's screens. An entry of the examples table says what to draw and what to lay
 * over it; one function turns any entry into a finished file. The other pictures have their own
 * functions, since they need masks, added light or a smaller copy. Nothing is drawn until `make`
 * is called, and the ending of the name passed to `encode` sets the format.
 */
import sharp from 'sharp';
import { color } from '../../../server/art/kit/color.ts';
import type { Finish } from '../../../server/art/kit/finish.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import type { Person } from '../../../server/art/people/person.ts';
import { arctic } from '../../../server/art/scenes/places.ts';
import { lightCovers } from '../../art/covers/light.ts';
import { spark } from '../logo.ts';
import { type AssetFile, encode, svgPage } from '../picture.ts';
import { box, shade, shadow } from './kit.ts';
import { cupOfCoffee, cutOutWoman } from './photos.ts';
import { photoOf } from './samples.ts';

/** Says at a glance whether an example is to be followed; lies in the lower right corner. */
function verdict({ width, height }: Size, isGood: boolean): Buffer {
  // The radius is 8.5 percent of the shorter side, so the mark looks equally large on all sizes.
  // For 501 by 668 that is 43 pixels, with the centre 69 pixels from the right and lower edges.
  const r = Math.round(Math.min(width, height) * 0.085);
  // Both signs are drawn for a circle of radius 10, which the group below scales by a tenth of
  // `r`.
  const sign = isGood ? 'M-4.6 .4L-1.3 3.700L4.9 -3.2' : 'M-3.6 -3.600L3.6 3.600M3.6 -3.600L-3.6 3.6';
  const body = `<defs>${shadow('drop', r * 0.1, r * 0.15, 0.4)}</defs>
    <g transform="translate(${width - r * 1.6} ${height - r * 1.6}) scale(${r / 10})" filter="url(#drop)">
    <circle r="10" fill="${isGood ? '#19B868' : '#E93742'}" stroke="#fff" stroke-width="1.6"/>
    <path d="${sign}" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round" stroke-linejoin="round"/></g>`;
  // As large as the photo itself, so it can be laid over it without an offset.
  return Buffer.from(svgPage({ body, viewBox: `0 0 ${width} ${height}`, width, height }));
}

/** A phone held before the face, as in a mirror; its middle is the origin, 100 units are its width. */
export function phone(): string {
  const shell = shade('#5B5E6E', '#1B1C22');
  // Reaches from x = 34 to 74, across the shell's edge at 50, so the fingers seem to grip the
  // phone from the side. They come last in the markup because later shapes cover earlier ones.
  const finger = (y: number) =>
    `<rect x="34" y="${y}" width="40" height="19" rx="9.5" fill="#E8B08C" stroke="#2B1A20" stroke-width="2.5"/>`;
  return `<defs>${shell.defs}</defs>${box(-50, -92, 100, 184, 17, `fill="${shell.fill}" stroke="#2B1A20" stroke-width="3"`)}
    ${box(-41, -83, 44, 44, 13, 'fill="#15161B"')}
    <g fill="#3D4152" stroke="#0A0B0E" stroke-width="3"><circle cx="-28" cy="-70" r="8"/><circle cx="-10" cy="-52" r="8"/></g>
    <circle cx="-10" cy="-70" r="4" fill="#FFF3D6"/>${[-14, 8, 30, 52].map(finger).join('')}`;
}

/**
 * The first three are upright at 3:4, the second and third for smaller examples; the last is 4:3.
 */
const large = { width: 501, height: 668 };
const middle = { width: 342, height: 456 };
const small = { width: 286, height: 381 };
const lying = { width: 480, height: 360 };
const dim: Finish = { exposure: 0.2, saturation: 0.7, grain: 0.08, vignette: 0.6 };
/**
 * Shared by two of the bad examples, so that the face sits alike in both.
 */
const face = { x: 0.48, y: 0.44, head: 0.4 };

/** The two people of the guide for two; `x` and `y` are the first one's. */
const two = (size: Size, x: number, y: number, head: number, otherX: number, change: Partial<Person> = {}) =>
  photoOf(size, 'garden', [
    ['kai', { x, y, head }, { colors: ['#e8e4da', '#3d4a63', '#f4efe6'], ...change }],
    [
      'mia',
      { x: otherX, y: y + head * 0.12, head },
      { mirrored: true, outfit: 'tee', colors: ['#e9b44c', '#5b4a6b', '#f4efe6'], ...change },
    ],
  ]);

/**
 * What one example needs; only `draw` is required, and an entry without further fields becomes a
 * plain photo with a cross.
 */
export interface Example {
  draw: () => Promise<Picture>;
  /**
   * Left out means bad: the cross is the default, so a good example has to say so.
   */
  isGood?: boolean;
  /** Lies over the finished photo. */
  over?: string;
  /**
   * Strength of the blur handed to sharp. It touches the photo alone; what lies over it and the
   * mark stay crisp.
   */
  blur?: number;
}

/**
 * The key becomes the file name, `images/<key>.webp`, so renaming a key renames the asset. An
 * error example may repeat the good one's pose and change one thing: `error01` takes the same
 * positions as `normal`, only smaller and with a blur of 7.
 */
const examples: Record<string, Example> = {
  img_full_body_tips_2: {
    draw: () => photoOf(large, 'room', [['mia', { x: 0.48, y: 0.4, head: 0.34 }]]),
    isGood: true,
  },
  img_full_face_bad_1: {
    // The overlay is measured in pixels of the finished photo. The phone is 100 units wide, so a
    // scale of .82 makes it 82 of the 286 pixels; another photo size needs new numbers.
    draw: () => photoOf(small, 'room', [['noor', face]]),
    over: `<g transform="translate(150 178) rotate(-6) scale(.82)">${phone()}</g>`,
  },
  img_full_face_bad_2: {
    draw: () =>
      photoOf(small, 'garden', [
        ['mia', face, { look: { hair: 1, hairColor: '#6b351d', skin: '#f0b791', isProfile: true } }],
      ]),
  },
  img_full_face_bad_3: { draw: () => photoOf(small, 'street', [['kai', { x: 0.02, y: 0.46, head: 0.52 }]]) },
  img_full_body_bad_5: { draw: () => photoOf(small, 'room', [['leo', { x: 0.48, y: 0.36, head: 0.3 }]], dim) },
  ic_create_guider_normal: { draw: () => two(large, 0.29, 0.38, 0.26, 0.71), isGood: true },
  ic_create_guider_error01: { draw: () => two(middle, 0.29, 0.38, 0.26, 0.71), blur: 7 },
  ic_create_guider_error02: { draw: () => two(middle, 0.12, 0.5, 0.68, 0.94) },
  ic_create_guider_error03: { draw: () => two(middle, 0.42, 0.58, 0.085, 0.58, { outfit: 'standing' }) },
  img_t2v_good_sample: { draw: () => cupOfCoffee(lying), isGood: true },
  img_t2v_bad_sample: { draw: () => photoOf(lying, 'garden', [['noor', { x: 0.49, y: 0.5, head: 0.52 }]]) },
};

/**
 * Draws the photo first, then stacks the overlay and the mark on it and encodes the result by the
 * ending of `name`.
 */
export async function exampleFile(name: string, { draw, isGood = false, over, blur }: Example): Promise<Buffer> {
  const drawn = (await draw()).toSharp().removeAlpha();
  // Rendered to a buffer here because the overlays need the real pixel size, which comes back in
  // `info`. PNG keeps this step lossless.
  const { data, info } = await (blur ? drawn.blur(blur) : drawn).png().toBuffer({ resolveWithObject: true });
  const { width, height } = info;
  const front = over
    ? [{ input: Buffer.from(svgPage({ body: over, viewBox: `0 0 ${width} ${height}`, width, height })) }]
    : [];
  // The mark comes last, so an overlay can never hide it.
  return encode(name, sharp(data).composite([...front, { input: verdict(info, isGood) }]), 80);
}

/** A face in the corners of a viewfinder. */
async function faceInFrame(): Promise<Buffer> {
  const side = 225;
  // Four separate strokes, one for each corner, 18 units from the edge and bent with a radius of
  // 18.
  const corners =
    'M18 52V36A18 18 0 0 1 36 18H52M173 18H189A18 18 0 0 1 207 36V52M207 173V189A18 18 0 0 1 189 207H173M52 207H36A18 18 0 0 1 18 189V173';
  // Serves as a mask: its colour does not matter, only that it is opaque inside the rounded square
  // and empty outside.
  const round = svgPage({ body: box(0, 0, side, side, 34, ''), viewBox: '0 0 225 225', width: side, height: side });
  const frame = svgPage({
    body: `<path d="${corners}" fill="none" stroke="#fff" stroke-width="7" stroke-linecap="round"/>`,
    viewBox: '0 0 225 225',
    width: side,
    height: side,
  });
  const photo = await cutOutWoman(
    { width: side, height: side },
    { left: 96, top: -16, width: 260 },
    '#B9A4FF',
    '#5B3FC9',
  );
  // Order counts: the viewfinder is painted first, then `dest-in` keeps only what lies under the
  // mask, which rounds the corners. `as const` keeps the blend mode from widening to a plain
  // string, which sharp's types would refuse.
  const layers = [{ input: Buffer.from(frame) }, { input: Buffer.from(round), blend: 'dest-in' as const }];
  // The alpha channel is what lets the cut corners become transparent, so this picture needs a
  // format that stores it, unlike the JPEG below.
  return encode('a.webp', sharp(await photo.ensureAlpha().png().toBuffer()).composite(layers), 88);
}

/** What a sentence can become: northern lights, with the app's spark for a star. */
async function madeFromText(): Promise<Buffer> {
  const size = { width: 810, height: 1080 };
  // A halo 2.6 times as wide as the star, then the star in white over it. With a radius of 92 the
  // halo reaches about 239 units.
  const glow = (x: number, y: number, r: number) => `
    <circle cx="${x}" cy="${y}" r="${r * 2.6}" fill="url(#halo)"/><path d="${spark(x, y, r, r * 1.25)}" fill="#fff"/>`;
  const star = `<radialGradient id="halo"><stop stop-color="#F3C6FF" stop-opacity=".75"/><stop offset=".3" stop-color="#C77BFF" stop-opacity=".3"/>
    <stop offset="1" stop-color="#8A3DFF" stop-opacity="0"/></radialGradient>${glow(405, 330, 92)}${glow(585, 190, 26)}${glow(236, 470, 20)}${glow(620, 452, 13)}`;
  const sky = arctic(size, { horizon: 0.7, seed: 7 });
  // Added before `finish`, so bloom, exposure and grain act on the stars as well as on the sky.
  sky.add(await Picture.fromSvg(star, size), 1.2);
  return encode(
    'a.jpg',
    finish(sky, { bloom: 0.5, exposure: 1.1, grain: 0.012, shadows: color('#2a1050', 0.5) })
      .toSharp()
      .removeAlpha(),
    82,
  );
}

/** Shown in the home page's tiles until the covers of the day have come. */
async function homePreview(cover: string): Promise<Buffer> {
  // Drawn at twice the final size and halved below, which smooths fine edges. A name that
  // `lightCovers` lacks gives undefined here, and the next line then throws, so no file is
  // written.
  const drawn = await lightCovers[cover]?.({ width: 384, height: 576 });
  return encode('a.webp', (drawn as Picture).toSharp().removeAlpha().resize(192, 288), 84);
}

/**
 * The functions named here choose their format by a name of their own, so changing an ending in
 * `path` means changing it there as well.
 */
export const guideFiles: AssetFile[] = [
  ...Object.entries(examples).map(([name, example]) => ({
    path: `images/${name}.webp`,
    // Passes the name with its ending, because `encode` reads the format from it.
    make: () => exampleFile(`${name}.webp`, example),
  })),
  { path: 'images/img_face_choose_skill.webp', make: faceInFrame },
  { path: 'images/img_t2v_cover.jpg', make: madeFromText },
  { path: 'images/ic_main_photo_1.webp', make: () => homePreview('golden-hour') },
  { path: 'images/ic_main_photo_2.webp', make: () => homePreview('neon-rain') },
];

import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import { runNet } from '../base/nets.ts';
import { type Photo, resize, resizeMask, toSharp } from '../base/photo.ts';
import { colourPlane, edgesOf, lightness, soften } from '../base/planes.ts';
import { freshen, median, mixPhotos, noiseOf, sharpSize } from '../base/tone.ts';
import type { Recipe } from '../recipe.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { developed } from './developed.ts';

/** Pixels a side of the largest picture. */
const largest = 4000;
/** `highres_type` as the app sends it; all else keeps a photo real. */
const animeType = 1;
/** What a net sees of a photo, so that its answer comes within seconds. */
const mostSeen = 540_000;

/** How large a photo is to become. */
function aimOf({ width, height }: Photo): Size {
  const scale = Math.min(2, largest / Math.max(width, height));
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
}

/** Pixels after which the grain repeats itself. */
const grainSide = 512;

/** A square of grain whose opposite sides fit together. */
function grainTile(): Float32Array {
  const random = seeded(7);
  const specks = new Float32Array(grainSide ** 2).map(() => random() + random() - 1);
  const [margin, wide] = [8, grainSide + 16];
  const around = new Float32Array(wide ** 2);
  const wrapped = (at: number) => (at - margin + grainSide) % grainSide;
  for (let at = 0; at < around.length; at++)
    around[at] = specks[wrapped(Math.floor(at / wide)) * grainSide + wrapped(at % wide)] as number;
  const soft = soften(around, wide, wide, 1.8);
  return specks.map(
    (_, at) => soft[(Math.floor(at / grainSide) + margin) * wide + (at % grainSide) + margin] as number,
  );
}

/** Fine grain, as film has it. Without it mended skin looks like wax. */
export function addGrain({ data, width, height }: Photo, strength: number): void {
  const grain = grainTile();
  for (let y = 0, at = 0; y < height; y++)
    for (let x = 0; x < width; x++, at += 3) {
      const light = lightness(data, at) / 255;
      const speck = grain[(y % grainSide) * grainSide + (x % grainSide)] as number;
      const by = speck * strength * 9 * (0.35 + 2.6 * light * (1 - light));
      for (let part = at; part < at + 3; part++) data[part] = (data[part] as number) + by;
    }
}

/** Lays over a drawn photo what the real one shows beyond the copy that the net knew. What is weak is taken for noise. */
function addDetail(drawn: Photo, photo: Photo, known: Photo, noise: number): void {
  for (let at = 0; at < drawn.data.length; at++) {
    const lost = (photo.data[at] as number) - (known.data[at] as number);
    const real = Math.sign(lost) * Math.max(0, Math.abs(lost) - noise);
    drawn.data[at] = (drawn.data[at] as number) + 0.9 * real;
  }
}

/** Where a picture has outlines, lashes and hair: white there, black where skin or a wall has nothing but its own grain. */
function linesIn(photo: Photo): Photo {
  const { data, width, height } = photo;
  const light = new Float32Array(width * height);
  for (let at = 0; at < light.length; at++) light[at] = lightness(data, at * 3);
  const soft = soften(light, width, height, 2.5);
  const off = soften(
    light.map((value, at) => Math.abs(value - (soft[at] as number))),
    width,
    height,
    2,
  );
  const lines = new Uint8ClampedArray(data.length);
  for (let at = 0; at < off.length; at++) lines.fill(255 * smooth(5, 14, off[at] as number), at * 3, at * 3 + 3);
  return { ...photo, data: lines };
}

/** The net takes freckles and pores for noise. Where a photo has none, what is calm keeps its own surface. */
async function keepSurface(drawn: Photo, plain: Photo, small: Photo, noise: number): Promise<void> {
  const share = 0.85 * smooth(3.5, 2, noise);
  if (!share) return;
  const { data: lines } = await resize(linesIn(small), drawn.width, drawn.height);
  for (let at = 0; at < lines.length; at++) {
    const made = drawn.data[at] as number;
    drawn.data[at] = made + ((plain.data[at] as number) - made) * share * (1 - (lines[at] as number) / 255);
  }
}

/** The net changes colours in small places: teeth between red lips turn blue. This gives back those that it was shown. */
async function keepColours(drawn: Photo, small: Photo): Promise<void> {
  const [w, h] = [small.width / 2, small.height / 2];
  const [own, made] = [await resize(small, w, h), await resize(drawn, w, h)];
  const middle = 128;
  const off = { ...own, data: new Uint8ClampedArray(own.data.length) };
  for (let at = 0; at < off.data.length; at += 3) {
    const darker = lightness(made.data, at) - lightness(own.data, at);
    for (let part = at; part < at + 3; part++)
      off.data[part] = middle + (own.data[part] as number) - (made.data[part] as number) + darker;
  }
  const { data } = await resize(off, drawn.width, drawn.height);
  for (let at = 0; at < data.length; at++) drawn.data[at] = (drawn.data[at] as number) + (data[at] as number) - middle;
}

/** The photo itself, with less noise. */
function calmed(photo: Photo, noise: number): Photo {
  const follow = edgesOf(photo, 3, (noise / 110) ** 2);
  const data = photo.data.slice();
  for (let part = 0; part < 3; part++) {
    const plane = follow(colourPlane(photo, part));
    for (let at = 0; at < plane.length; at++) data[at * 3 + part] = 255 * (plane[at] as number);
  }
  return { ...photo, data };
}

/** Larger, without noise and with crisper detail; colours and light stay. */
async function finer(photo: Photo, seen: number, faces: readonly Face[] = []): Promise<Photo> {
  const { width, height } = aimOf(photo);
  const noise = noiseOf(photo);
  const longest = Math.max(photo.width, photo.height);
  // Half as large, most noise is gone; of a small photo too much else would be. A soft one is larger than what it shows.
  const isNoisy = noise > 3 && longest > 1000;
  const shown = isNoisy ? 0.5 : await sharpSize(photo);
  const scale = Math.min(shown, Math.sqrt(seen / (photo.width * photo.height)));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  // What needs no net is enlarged meanwhile.
  const others = Promise.all([small, photo].map((one) => resize(one, width, height)));
  const drawn = await resize(await runNet('smooth-x4', small), width, height);
  await keepColours(drawn, small);
  const [known, plain] = (await others) as [Photo, Photo];
  addDetail(drawn, plain, known, 4 + noise * 2);
  await keepSurface(drawn, plain, small, noise);
  // Of a few pixels, or much noise, the net draws eyes, teeth and curls of its own, and skin of wax.
  const lost = smooth(4, 8, noise);
  const few = shown === 1 ? smooth(1100, 600, longest) : smooth(300, 180, longest);
  const own = Math.max(0.8 * few, 0.7 * lost);
  if (!own && !faces.length) return drawn;
  const calm = lost ? mixPhotos(plain, await resize(calmed(photo, noise), width, height), lost) : plain;
  // Teeth and eyes are always somebody's own: the net joins teeth to a strip.
  const features = await insideRings(photo, faces, rings.lips, ...rings.eyes);
  const rim = Math.max(1, (faces[0] ? faces[0].right - faces[0].left : 0) / 60);
  const soft = await resizeMask(soften(features, photo.width, photo.height, rim), photo, width, height);
  return mixPhotos(drawn, calm, (at) => Math.max(own, 0.85 * (soft[at] as number)));
}

/** Larger, crisper and a little fresher, with the grain of a photo; its mood stays. `seen`: pixels that the net gets. */
export async function realistic(photo: Photo, seen = mostSeen, faces: readonly Face[] = []): Promise<Photo> {
  const fine = await finer(freshen(photo, 0.1, 1.03), seen, faces);
  addGrain(fine, 0.8);
  return fine;
}

/** Crisp edges and eyes; what is calm stays calm. */
export async function crisp(photo: Photo): Promise<Photo> {
  const edge = { sigma: Math.max(0.8, Math.max(photo.width, photo.height) / 1500), m1: 0, m2: 1, x1: 3 };
  const { data } = await toSharp(photo).sharpen(edge).raw().toBuffer({ resolveWithObject: true });
  return { ...photo, data: new Uint8ClampedArray(data) };
}

/** Dark lines where the light changes, as a pen would draw them: the difference of two blurs. */
function inkLines({ data, width, height }: Photo, thick: number): Float32Array {
  const light = new Float32Array(width * height).map((_, at) => lightness(data, at * 3) / 255);
  // Blurs of whole pixels: below 1.8 both would be the same, and no line appears.
  const pen = Math.max(1.8, thick);
  const [fine, wide] = [soften(light, width, height, pen), soften(light, width, height, pen * 1.7)];
  return fine.map((value, at) => clamp(((wide[at] as number) - value - 0.012) * 22));
}

/** Flat colours and clean lines. How wide the net sees a face decides how much it draws: about 95 pixels are best. */
async function anime(photo: Photo, face: Face | undefined): Promise<Photo> {
  const { width, height } = aimOf(photo);
  const wanted = face ? 95 / (face.right - face.left) : 0.45;
  const scale = clamp(wanted, 0.2, Math.min(1, 520 / Math.max(photo.width, photo.height)));
  const small = freshen(await median(await resize(photo, photo.width * scale, photo.height * scale), 3), 0.7, 1.35);
  const drawn = await runNet('cartoon-x2', small);
  // The other net keeps lines crisp where plain enlarging would soften them.
  const isLarge = drawn.width > width * 0.7;
  const crisp = isLarge ? drawn : await runNet('smooth-x4', await resize(drawn, width / 4, height / 4));
  const large = await resize(crisp, width, height);
  const lines = inkLines(large, Math.max(width, height) / 620);
  return { ...large, data: large.data.map((value, at) => value * (1 - 0.8 * (lines[Math.floor(at / 3)] as number))) };
}

/** A large copy of a finished picture. */
export const enlarge: Recipe = async ({ photo }) => finer(await photo.at(largest), mostSeen);

export const enhance: Recipe = async ({ photo, highResType }) => {
  const whole = await photo.at(largest);
  const faces = await photo.faces(largest);
  if (highResType === animeType) return anime(whole, faces[0]);
  return crisp(await realistic(await developed(whole, await photo.people(largest), faces), mostSeen, faces));
};

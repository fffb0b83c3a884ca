import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { followEdges, lightness, mean, soften } from '../base/planes.ts';
import { shown } from '../base/seen.ts';
import { skyOf } from '../places/sky.ts';
import { partsOf } from '../tools/bodies/parts.ts';

/** How red and how yellow something is, when it's dark and when it's light. */
type Tint = readonly [dark: readonly [number, number], light: readonly [number, number]];

const skin: Tint = [
  [0.042, 0.052],
  [0.034, 0.038],
];
const hair: Tint = [
  [0.012, 0.016],
  [0.016, 0.062],
];
const lips: Tint = [
  [0.1, 0.035],
  [0.09, 0.03],
];
const sky: Tint = [
  [-0.018, -0.075],
  [-0.016, -0.035],
];
const leaves: Tint = [
  [-0.038, 0.05],
  [-0.04, 0.07],
];
const walls: Tint = [
  [0.004, 0.016],
  [0.003, 0.018],
];
/** As painted cloths behind portraits were. */
const backdrop: Tint = [
  [-0.02, 0.016],
  [-0.022, 0.016],
];
/** Nobody knows what was worn: each person's cloth gets one of these, white stays white. */
const cloths: readonly Tint[] = [
  [
    [-0.008, -0.062],
    [-0.008, -0.02],
  ],
  [
    [0.062, 0.022],
    [0.02, 0.012],
  ],
  [
    [-0.034, 0.012],
    [-0.012, 0.012],
  ],
];

/** Where something has fine detail in all directions, as foliage and grass have. */
function leafy(light: Float32Array, w: number, h: number): Mask {
  const soft = soften(light, w, h, 3);
  const rough = mean(
    light.map((value, at) => Math.abs(value - (soft[at] as number))),
    w,
    h,
    Math.max(w, h) / 50,
  );
  const tone = mean(light, w, h, Math.max(w, h) / 50);
  return rough.map((value, at) => smooth(0.016, 0.04, value) * smooth(0.78, 0.6, tone[at] as number));
}

/** Colours a black and white photo as painters did it by hand: thin colours for skin, hair, lips, cloth, sky and green. */
export async function tinted(photo: Photo, people: Mask | undefined, faces: readonly Face[]): Promise<Photo> {
  const { width: w, height: h } = photo;
  const light = new Float32Array(w * h);
  for (let at = 0; at < w * h; at++) light[at] = lightness(photo.data, at * 3) / 255;
  // Behind a face that is near there's a wall as a rule, and often a plain one.
  const isNear = faces.some(({ top, bottom }) => bottom - top > h * 0.17);
  const above = isNear ? undefined : await skyOf(photo);
  const green = followEdges(photo, leafy(light, w, h), Math.max(w, h) / 60, 1e-4);
  const parts = people && (await partsOf(photo, people, faces));
  const mouths = await drawnMask(
    faces.map((face) => `<polygon points="${polygon(face, rings.lips)}"/>`).join(''),
    photo,
  );
  const teeth = await drawnMask(
    faces.map((face) => `<polygon points="${polygon(face, rings.mouth)}"/>`).join(''),
    photo,
  );
  const eyes = await drawnMask(
    faces.flatMap((face) => rings.eyes.map((ring) => `<polygon points="${polygon(face, ring)}"/>`)).join(''),
    photo,
  );
  const ovals = await drawnMask(
    faces.map((face) => `<polygon points="${polygon(face, rings.oval)}"/>`).join(''),
    photo,
  );
  const faced = light.filter((_, at) => (ovals[at] as number) > 0.5).sort();
  // A white shirt has the form of skin, but is lighter than any face above it.
  const lightest = faced[Math.floor(faced.length * 0.85)] ?? 1;
  const red = soften(mouths, w, h, Math.max(w, h) / 400);
  const data = new Uint8ClampedArray(photo.data.length);
  let [value, a, b, left] = [0, 0, 0, 0];
  const lay = ([dark, bright]: Tint, cover: number) => {
    const share = left * clamp(cover);
    if (share < 0.002) return;
    a += share * (dark[0] + (bright[0] - dark[0]) * value);
    b += share * (dark[1] + (bright[1] - dark[1]) * value);
    left -= share;
  };
  for (let at = 0; at < w * h; at++) {
    value = light[at] as number;
    a = b = 0;
    left = 1;
    if (parts) {
      const white = Math.max(teeth[at] as number, eyes[at] as number) * smooth(0.5, 0.65, value);
      left -= white * left;
      lay(lips, 0.75 * (red[at] as number) * (1 - (teeth[at] as number)));
      const bare = Math.max(ovals[at] as number, smooth(lightest + 0.1, lightest, value));
      lay(skin, (parts.skin[at] as number) * bare);
      lay(hair, parts.hair[at] as number);
      lay(cloths[0] as Tint, (parts.clothes[at] as number) + (parts.skin[at] as number) * (1 - bare));
    }
    if (above) lay(sky, above[at] as number);
    lay(leaves, green[at] as number);
    lay(isNear ? backdrop : walls, 1);
    // Neither black nor white has a colour.
    const strength = smooth(0.02, 0.2, value) * smooth(1.02, 0.86, value);
    data.set(shown([0.04 + 0.96 * value ** 0.86, a * strength, b * strength]), at * 3);
  }
  return { ...photo, data };
}

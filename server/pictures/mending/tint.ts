import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { shown } from '../base/seen.ts';
import { skyOf } from '../places/sky.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';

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
const walls: Tint = [
  [0.004, 0.016],
  [0.003, 0.018],
];
/** As painted cloths behind portraits were. */
const backdrop: Tint = [
  [-0.02, 0.016],
  [-0.022, 0.016],
];
/** Nobody knows what was worn. White stays white. */
const cloth: Tint = [
  [-0.005, -0.045],
  [-0.005, -0.014],
];

/** Colours a black and white photo of people as painters did it by hand: thin colours for skin, hair, lips, cloth and sky. What else there is nobody knows. */
export async function tinted(photo: Photo, people: Mask | undefined, faces: readonly Face[]): Promise<Photo> {
  const { width: w, height: h } = photo;
  const light = new Float32Array(w * h);
  for (let at = 0; at < w * h; at++) light[at] = lightness(photo.data, at * 3) / 255;
  // Behind a face that is near there's a wall as a rule, and often a plain one.
  const isNear = faces.some(({ top, bottom }) => bottom - top > h * 0.17);
  const above = isNear ? undefined : await skyOf(photo);
  // A beach or a street in the haze is as light and calm as the sky, but lower than faces.
  const [lowest, tall] = faces.reduce(
    ([low, most], { top, bottom }) => [Math.max(low, bottom), Math.max(most, bottom - top)],
    [0, 1],
  );
  const parts = people && (await partsOf(photo, people, faces));
  const mouths = await insideRings(photo, faces, rings.lips);
  const teeth = await insideRings(photo, faces, rings.mouth);
  const eyes = await insideRings(photo, faces, ...rings.eyes);
  const ovals = await insideRings(photo, faces, rings.oval);
  const faced = light.filter((_, at) => (ovals[at] as number) > 0.5).sort();
  // A white shirt has the form of skin, but is lighter than any face above it.
  const lightest = faced[Math.floor(faced.length * 0.85)] ?? 1;
  /** Around each face from so far above its top to so far below, in heights of it. */
  const around = (from: number, to: number) =>
    drawnMask(
      faces
        .map(({ left, right, top, bottom }) => {
          const tall = bottom - top;
          const [middle, high] = [top + ((from + to) / 2) * tall, ((to - from) / 2) * tall];
          return `<ellipse cx="${(left + right) / 2}" cy="${middle}" rx="${1.25 * (right - left)}" ry="${high}"/>`;
        })
        .join(''),
      photo,
    );
  const [heads, crowns] = [await around(-0.7, 1.1), await around(-0.7, 0.7)];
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
      const white = Math.max(teeth[at] as number, 0.5 * (eyes[at] as number)) * smooth(0.5, 0.65, value);
      left -= white * left;
      lay(lips, 0.75 * (red[at] as number) * (1 - (teeth[at] as number)));
      const bare = Math.max(heads[at] as number, smooth(lightest + 0.1, lightest, value));
      const worn = parts.clothes[at] as number;
      // Nothing on a head is cloth, but for hats, and nothing in a face.
      const onFace = worn * (ovals[at] as number);
      const onHead = Math.max(onFace, (worn - (parts.hats[at] as number)) * (crowns[at] as number));
      // Where much of a face was mended, the outline may have holes.
      const face = (ovals[at] as number) * (1 - (parts.hair[at] as number));
      lay(skin, Math.max((parts.skin[at] as number) * bare + onFace, face));
      lay(hair, (parts.hair[at] as number) + onHead - onFace);
      lay(cloth, worn - onHead);
      left -= left * (parts.skin[at] as number) * (1 - bare);
    }
    if (above) lay(sky, (above[at] as number) * smooth(lowest + tall, lowest - tall, at / w));
    lay(isNear ? backdrop : walls, 1);
    // Neither black nor white has a colour.
    const strength = smooth(0.02, 0.2, value) * smooth(1.02, 0.86, value);
    data.set(shown([0.04 + 0.96 * value ** 0.86, a * strength, b * strength]), at * 3);
  }
  return { ...photo, data };
}

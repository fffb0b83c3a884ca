import { clamp, linearOfByte, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { type Face, placedFace } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { areGrey, strangeness } from './coloured.ts';
import type { People } from './frame.ts';

/** How red and how yellow. */
type Tint = [red: number, yellow: number];
/**
 * Skin of all people in white light has about so much of each colour beside its light, be it dark or pale, and hardly differs by more than
 * `spread`.
 */
const usual: Tint = [0.07, 0.077];
const spread = 0.024;

/** What skin gets where nothing tells its own tint. */
const healthy: Tint = [0.049, 0.055];
const lipTint: Tint = [0.085, 0.036];
const hairTint: Tint = [0.02, 0.045];
const whiteTint: Tint = [0.01, 0.018];

/** Pixels of the longer side at which light is looked for. */
const longest = 256;

/** How much of a colour cast is natural on one face: cheeks are red, chins are pale. */
const natural = 0.014;

interface Lit {
  tint: Tint;
  light: number;
  /** How far the colours of single parts are from that. */
  uneven: number;
}

/** The colour of a face in the middle, and how patchy it is. */
function faceIn({ photo, mask }: People, { left, right, top, bottom }: Face): Lit | undefined {
  const { width, height, data } = photo;
  const cells = Array.from({ length: 25 }, () => [0, 0, 0, 0] as [number, number, number, number]);
  const steps = 40;
  for (let down = 0; down < steps; down++)
    for (let across = 0; across < steps; across++) {
      const [u, v] = [(across + 0.5) / steps, (down + 0.5) / steps];
      const [x, y] = [Math.round(left + (right - left) * u), Math.round(top + (bottom - top) * v)];
      if (Math.hypot(u - 0.5, v - 0.5) > 0.42 || x < 0 || y < 0 || x >= width || y >= height) continue;
      if ((mask[y * width + x] as number) < 0.9) continue;
      const [light, red, yellow] = seen(data, (y * width + x) * 3);
      if (light < 0.2 || light > 0.95) continue;
      const cell = cells[Math.floor(v * 5) * 5 + Math.floor(u * 5)] as [number, number, number, number];
      cell[0] += red;
      cell[1] += yellow;
      cell[2] += light;
      cell[3]++;
    }
  const known = cells.filter(([, , , count]) => count > 12);
  if (known.length < 6) return undefined;
  const middle = (part: 0 | 1 | 2) => known.reduce((sum, cell) => sum + cell[part] / cell[3], 0) / known.length;
  const tint: Tint = [middle(0), middle(1)];
  const light = middle(2);
  const rich = Math.hypot(...tint);
  const off = known.map(([red, yellow, own, count]) => {
    const [x, y] = [red / count - tint[0], yellow / count - tint[1]];
    // What shines is paler in any light.
    const paler = own / count > light ? clamp(-(x * tint[0] + y * tint[1]) / rich, 0, rich) : 0;
    return Math.sqrt(Math.max(0, x * x + y * y - paler * paler));
  });
  // In the dark, all colours are closer together.
  return { tint, light, uneven: (0.65 * off.reduce((sum, one) => sum + one, 0)) / off.length / Math.max(0.3, light) };
}

/** The nearest tint that skin has in white light. The stronger another light is, the less is left that tells their own. */
function likely({ tint: [red, yellow], light }: Lit): Tint {
  // What is pale has less of every colour.
  const rich = clamp((1.15 - light) / 0.45, 0.6, 1);
  const [x, y] = [red / light - usual[0] * rich, yellow / light - usual[1] * rich];
  const far = Math.hypot(x, y);
  const near = far > spread ? (spread / far) * Math.exp((spread - far) / 0.15) : 1;
  return [(usual[0] * rich + x * near) * light, (usual[1] * rich + y * near) * light];
}

/** How surely signs or coloured lamps shine on a face: in patches, or in a blue that no skin has. */
const lampOn = ({ tint: [, yellow], uneven }: Lit): number =>
  Math.max(smooth(0.027, 0.037, uneven), smooth(0.012, -0.005, yellow));

/** All colours in a whiter light, so that skin is nearly as it is by day. What differs within a face stays. */
function whitened(photo: Photo, lit: readonly Lit[]): Photo {
  const tables = [0, 1, 2].map((part) => {
    const gain = lit.reduce((sum, face) => {
      const [own, wanted] = [face.tint, likely(face)].map((one) => shown([face.light, ...one])[part] as number);
      return sum + Math.log((wanted as number) / Math.max(1, own as number)) / lit.length;
    }, 0);
    // White stays white.
    return Float32Array.from({ length: 256 }, (_, value) => value * Math.exp(gain * smooth(255, 200, value)));
  }) as [Float32Array, Float32Array, Float32Array];
  return { ...photo, data: photo.data.map((value, at) => (tables[at % 3] as Float32Array)[value] as number) };
}

interface Small {
  photo: Photo;
  faces: Face[];
  skin: Mask;
}

/** What the colours of skin lack to what they are in white light, and so those of all that is near it. */
function missingIn({ photo, faces, skin }: Small, lit: readonly (Lit | undefined)[]): [Mask, Mask] {
  const { width: w, height: h, data } = photo;
  const planes = [0, 1, 2].map(() => new Float32Array(w * h)) as [Mask, Mask, Mask];
  const [weight, red, yellow] = planes;
  for (let at = 0; at < w * h; at++) {
    const bare = smooth(0.6, 0.95, skin[at] as number);
    if (bare === 0) continue;
    let [nearest, face] = [Number.POSITIVE_INFINITY, undefined as Lit | undefined];
    for (const [index, { left, right, top, bottom }] of faces.entries()) {
      const far = Math.hypot((at % w) - (left + right) / 2, Math.floor(at / w) - (top + bottom) / 2) / (bottom - top);
      if (lit[index] && far < nearest) [nearest, face] = [far, lit[index]];
    }
    if (!face) continue;
    const own = seen(data, at * 3);
    const share = bare * smooth(0.12, 0.3, own[0]) * smooth(1, 0.9, own[0]);
    const wanted = likely(face);
    // Shadows have less of every colour.
    const less = clamp(own[0] / face.light, 0.4, 1.2);
    weight[at] = share;
    red[at] = share * (wanted[0] - own[1] / less);
    yellow[at] = share * (wanted[1] - own[2] / less);
  }
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const [[closeBy, ...close], [around, ...far]] = [tall / 3, tall * 0.8].map((reach) =>
    planes.map((plane) => soften(plane, w, h, reach)),
  ) as [[Mask, Mask, Mask], [Mask, Mask, Mask]];
  const all = weight.reduce((sum, one) => sum + one, 1e-6);
  return [red, yellow].map((plane, part) => {
    const mean = plane.reduce((sum, one) => sum + one, 0) / all;
    return plane.map((_, at) => {
      const near = ((far[part]?.[at] as number) + mean * 0.02) / ((around[at] as number) + 0.02);
      // Red cheeks tell nothing of the light on hair: beside them it became green.
      const bare = (skin[at] as number) * (closeBy[at] as number);
      return ((close[part]?.[at] as number) * (skin[at] as number) + near * 0.1) / (bare + 0.1);
    });
  }) as [Mask, Mask];
}

/** Makes a plane larger that has values below 0, too. */
const enlarged = async (plane: Mask, from: Size, { width, height }: Size): Promise<Mask> => {
  const large = await resizeMask(
    plane.map((value) => clamp(0.5 + value * 2)),
    from,
    width,
    height,
  );
  return large.map((value) => (value - 0.5) / 2);
};

/** How bright skin is in red light beside all of its light, when that is white. */
const ofRed = 1.13;

/**
 * What a coloured lamp has lit gets darker with it, and what other light there was gives faces their form: else they are as flat as wax.
 * Skin shows all of a warm light in its red.
 */
function formOf({ photo: { data, width, height }, faces, skin }: Small): Mask {
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const bare = skin.map((share, at) => smooth(0.6, 0.95, share) * smooth(0.12, 0.3, seen(data, at * 3)[0]));
  const form = bare.map((share, at) => {
    if (share === 0) return 0;
    return (share * Math.cbrt(linearOfByte[data[at * 3] as number] as number)) / ofRed / seen(data, at * 3)[0];
  });
  const mean = form.reduce((sum, one) => sum + one, 1e-6) / bare.reduce((sum, one) => sum + one, 1e-6);
  const [near, lit] = [soften(bare, width, height, tall / 12), soften(form, width, height, tall / 12)];
  return lit.map((own, at) => (own / mean + 0.03) / ((near[at] as number) + 0.03));
}

interface Parts {
  skin: Mask;
  hair: Mask;
  lips: Mask;
  /** Teeth, and the whites of eyes. */
  white: Mask;
}

async function softPartsOf({ photo, mask, faces }: People): Promise<Parts> {
  const { width, height } = photo;
  const scale = Math.min(1, (2 * longest) / Math.max(width, height));
  const small = await resize(photo, width * scale, height * scale);
  const near = faces.map((face) => placedFace(face, scale));
  const found = await partsOf(small, await resizeMask(mask, photo, small.width, small.height), near);
  const [bare, hair, mouths, white] = (await Promise.all([
    resizeMask(found.skin, small, width, height),
    resizeMask(found.hair, small, width, height),
    insideRings(photo, faces, rings.lips),
    insideRings(photo, faces, rings.mouth, ...rings.eyes),
  ])) as [Mask, Mask, Mask, Mask];
  const skin = bare.map((value, at) => value * (1 - (white[at] as number)));
  return { skin, hair, white, lips: mouths.map((value, at) => value * (skin[at] as number)) };
}

/** Hair and skin above the chin, with the narrow parts between and around them: glasses, and single locks. Hats are too wide for that. */
function headsIn({ width, height }: Size, faces: readonly Face[], skin: Mask, hair: Mask): Mask {
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const bare = skin.map((value, at) => Math.max(value, hair[at] as number));
  const near = soften(bare, width, height, tall / 8);
  return near.map((value, at) => {
    if (value < 0.02) return 0;
    const [x, y] = [at % width, Math.floor(at / width)];
    const isHead = faces.some(
      ({ left, right, top, bottom }) =>
        y < bottom && Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) < (bottom - top) * 1.4,
    );
    return isHead ? smooth(0.02, 0.15, value) : 0;
  });
}

/** Takes the colour of signs and coloured lamps off people: skin tells it. Grey clothes don't get the opposite colour. */
export async function inPlainLight(people: People): Promise<People> {
  const { photo, mask, faces } = people;
  const lit = faces.map((face) => faceIn(people, face));
  const known = lit.filter((face) => face !== undefined);
  // Where hardly any of their own colours is left, they get new ones later.
  if (!known.length || strangeness(people) > 0.095 || areGrey(people)) return people;
  const much = Math.max(...known.map(lampOn));
  if (much < 0.1) return { ...people, photo: whitened(photo, known) };
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { skin, hair, lips, white } = await softPartsOf(people);
  const patchy = smooth(0.022, 0.033, Math.max(...lit.map((one) => one?.uneven ?? 0)));
  const near: Small = {
    photo: small,
    faces: faces.map((face) => placedFace(face, scale)),
    skin: await resizeMask(skin, photo, small.width, small.height),
  };
  const [reds, yellows] = (await Promise.all(missingIn(near, lit).map((plane) => enlarged(plane, small, photo)))) as [
    Mask,
    Mask,
  ];
  const form = await resizeMask(
    formOf(near).map((own) => own / 2),
    small,
    photo.width,
    photo.height,
  );
  const heads = headsIn(photo, faces, skin, hair);
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) === 0) continue;
    const [light, ownRed, ownYellow] = seen(photo.data, at * 3);
    // Shadows have less of every colour, and so has what is nearly white.
    const tone = clamp(light / 0.6, 0, 1.2) * smooth(1.02, 0.9, light);
    const [red, yellow] = [(reds[at] as number) * much * tone, (yellows[at] as number) * much * tone];
    const far = Math.hypot(red, yellow);
    const locks = hair[at] as number;
    // What isn't skin only loses what it has of that light. What has much more is dyed.
    const tinted = -(ownRed * red + ownYellow * yellow) / Math.max(1e-6, far * far);
    const has = clamp(tinted) * smooth(2.2, 1.2, tinted);
    const share = Math.min(1, far / natural) ** 0.5 * Math.max(skin[at] as number, locks * 0.6, has);
    let [newRed, newYellow] = [ownRed + red * share, ownYellow + yellow * share];
    // No hair is blue, pink or orange by itself where signs shine on it, and nothing of a head green, not even glasses.
    const odd =
      patchy *
      Math.max(
        0.8 *
          locks *
          Math.max(smooth(0.02, -0.01, newYellow), smooth(0.06, 0.1, newRed), smooth(0.09, 0.13, newYellow)),
        (heads[at] as number) * smooth(0.01, -0.02, newRed),
      );
    // Blond hair with less red is green.
    newRed += locks * Math.max(0, Math.min(ownRed, hairTint[0]) - newRed);
    newRed += (hairTint[0] - newRed) * odd;
    newYellow += (hairTint[1] - newYellow) * odd;
    // The light of signs lies on a face in patches with sharp edges: there skin has one tint.
    const mouth = lips[at] as number;
    const even = patchy * 0.85 * (skin[at] as number);
    const lipRed = Math.max(lipTint[0] * tone, ownRed);
    newRed += (healthy[0] * tone * (1 - mouth) + lipRed * mouth - newRed) * even;
    newYellow += ((healthy[1] + (lipTint[1] - healthy[1]) * mouth) * tone - newYellow) * even;
    const pale = 0.8 * patchy * (white[at] as number);
    newRed += (whiteTint[0] * tone - newRed) * pale;
    newYellow += (whiteTint[1] * tone - newYellow) * pale;
    const lit = 1 + ((form[at] as number) * 2 - 1) * much * Math.max(skin[at] as number, locks);
    [data[at * 3], data[at * 3 + 1], data[at * 3 + 2]] = shown([light * lit, newRed * lit, newYellow * lit]);
  }
  return { ...people, photo: { ...photo, data } };
}

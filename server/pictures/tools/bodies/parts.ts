import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Parts } from '../../base/parts.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { followEdges, soften } from '../../base/planes.ts';
import { apart, type Seen, seen } from '../../base/seen.ts';
import { coloursOf } from '../colours.ts';
import { joined } from './joined.ts';

const longest = 320;
const kinds = ['hair', 'skin', 'clothes'] as const;
type Shares = [hair: Mask, skin: Mask, clothes: Mask];

/** Colours fall into boxes, so many for each of light, red and yellow. */
const boxes = 20;
const boxOf = (light: number, red: number, yellow: number) => {
  const place = (value: number, low: number, high: number) =>
    clamp(Math.floor(((value - low) / (high - low)) * boxes), 0, boxes - 1);
  return (place(light, 0, 1) * boxes + place(red, -0.12, 0.2)) * boxes + place(yellow, -0.18, 0.2);
};

/** Spreads counts to the boxes beside them, since photos have noise and shadows. */
function spread(counts: Float32Array): Float32Array {
  let from = counts;
  for (const step of [1, boxes, boxes * boxes, boxes * boxes]) {
    const to = new Float32Array(from.length);
    for (let at = 0; at < from.length; at++)
      to[at] = 0.5 * (from[at] as number) + 0.25 * ((from[at - step] ?? 0) + (from[at + step] ?? 0));
    from = to;
  }
  return from;
}

/** The colours of a face's skin; hair may hang over a cheek, so what is unlike the nose is left out. */
function skinsOf({ data, width, height }: Photo, { points }: Face, scale: number): Seen[] {
  const colourOf = (point: number) => {
    const [x, y] = (points[point] as Point).map((value) => Math.round(value * scale)) as [number, number, number];
    return seen(data, (clamp(y, 0, height - 1) * width + clamp(x, 0, width - 1)) * 3);
  };
  const nose = colourOf(5);
  return [50, 280, 205, 425, 101, 330, 151, 108, 337, 4, 5].map(colourOf).filter((one) => apart(one, nose) < 0.17);
}

/** How likely each place of a person is hair, skin or clothes, seen from the face: knowing nothing of colours. */
async function expected(faces: readonly Face[], scale: number, small: Photo) {
  const { width: w, height: h } = small;
  const ring = (face: Face, points: readonly number[]) =>
    `<polygon points="${points.map((at) => face.points[at]?.slice(0, 2).map((value) => value * scale)).join(' ')}"/>`;
  const ovals = await drawnMask(faces.map((face) => ring(face, rings.oval)).join(''), small);
  const usual: Shares = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  const high = new Float32Array(w * h);
  for (let at = 0; at < w * h; at++) {
    let [x, y, best] = [0, 0, Number.POSITIVE_INFINITY];
    for (const { left, right, top, bottom, roll } of faces) {
      const tall = (bottom - top) * scale;
      const [u, v] = [(at % w) - ((left + right) / 2) * scale, Math.floor(at / w) - ((top + bottom) / 2) * scale];
      // In heights of the face, from its middle: as if the head were upright, but the body hangs down all the same.
      const [across, down] = [u * Math.cos(roll) + v * Math.sin(roll), v * Math.cos(roll) - u * Math.sin(roll)];
      const far = Math.hypot(u, v < 0 ? v : v * 0.4) / tall;
      if (far < best) [best, x, y] = [far, Math.abs(v > tall / 2 ? u : across) / tall, Math.max(down, v) / tall];
    }
    const inside = ovals[at] as number;
    const fringe = smooth(-0.2, -0.45, y);
    const over = smooth(-0.25, -0.45, y);
    const beside = smooth(0.26, 0.4, x) * smooth(0.95, 0.7, x) * smooth(0.5, 0.15, y);
    const hangs = 0.3 * smooth(0.3, 0.45, x) * smooth(0.95, 0.65, x) * smooth(1.9, 0.7, y);
    const neck = smooth(0.44, 0.3, x) * smooth(1.05, 0.7, y);
    const dressed = smooth(0.6, 1.05, y + x * 0.75);
    const around = 1 - inside;
    const hair = inside * (0.02 + 0.3 * fringe) + around * (0.01 + 0.84 * Math.max(over, beside, hangs));
    const skin = inside * (0.95 - 0.3 * fringe) + around * (0.06 + 0.6 * neck * (1 - over) + 0.08 * smooth(-0.4, 0, y));
    const clothes = inside * 0.003 + around * (0.004 + 0.8 * dressed * (1 - 0.6 * neck));
    usual[0][at] = hair;
    usual[1][at] = skin;
    usual[2][at] = clothes;
    high[at] = -y;
  }
  return { usual, high };
}

/**
 * Tells hair, skin and clothes apart. Begins with where they usually are, learns their colours there, and looks again: after
 * a few rounds both agree.
 */
export async function partsOf(photo: Photo, people: Mask, faces: readonly Face[]): Promise<Parts> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const [small, person] = [await resize(photo, w, h), await resizeMask(people, photo, w, h)];
  const { light, red, yellow } = coloursOf(small);
  const box = Uint16Array.from(light, (value, at) => boxOf(value, red[at] as number, yellow[at] as number));
  const { usual, high } = await expected(faces, scale, small);
  const bare = faces.flatMap((face) => skinsOf(small, face, scale));
  const isBare = light.map((value, at) => {
    const colour: Seen = [value, red[at] as number, yellow[at] as number];
    return smooth(0.08, 0.035, Math.min(...bare.map((skin) => apart(skin, colour))));
  });
  // High foreheads and bald heads aren't hair, wherever they are; but hair that shines isn't skin.
  const crown = [...isBare.keys()].filter((at) => (person[at] as number) > 0.8 && (high[at] as number) > 0.7);
  const isBald = crown.filter((at) => (isBare[at] as number) > 0.5).length > crown.length * 0.55;
  for (const [at, value] of usual[0].entries()) {
    const forehead = smooth(0.75, 0.6, high[at] as number) * smooth(0, 0.25, high[at] as number);
    const skin = (isBare[at] as number) * (isBald ? 1 : forehead);
    usual[0][at] = value * (1 - 0.95 * skin);
    usual[1][at] = Math.max(usual[1][at] as number, value * skin * 0.8);
  }
  let shares = usual;
  for (let round = 0; round < 4; round++) {
    const counts = kinds.map((_, kind) => {
      const own = new Float32Array(boxes ** 3);
      const share = shares[kind] as Mask;
      for (let at = 0; at < w * h; at++)
        // What is unsure would only teach the wrong colours.
        if ((person[at] as number) > 0.8)
          own[box[at] as number] = (own[box[at] as number] as number) + smooth(0.4, 0.9, share[at] as number);
      const all = own.reduce((sum, value) => sum + value, 1);
      return spread(own).map((value) => value / all);
    });
    const found = kinds.map((_, kind) =>
      (usual[kind] as Mask).map((value, at) => value * ((counts[kind]?.[box[at] as number] as number) + 2e-4)),
    );
    for (let at = 0; at < w * h; at++) {
      const all = found.reduce((sum, mask) => sum + (mask[at] as number), 1e-9);
      for (const mask of found) mask[at] = (mask[at] as number) / all;
    }
    if (process.env.DBG) {
      const f = faces[0] as Face;
      const at =
        Math.round((f.top - (f.bottom - f.top) * 0.2) * scale) * w + Math.round(((f.left + f.right) / 2) * scale);
      console.log(
        round,
        at % w,
        Math.floor(at / w),
        'usual',
        usual.map((m) => m[at]?.toFixed(3)),
        'count',
        counts.map((c) => c[box[at] as number]?.toFixed(5)),
        'found',
        found.map((m) => m[at]?.toFixed(3)),
        person[at],
      );
    }
    shares = found.map((mask) => followEdges(small, mask, 4, 4e-4)) as Shares;
  }
  // A dark sleeve is no hair: that hangs together.
  const isHair = joined(
    shares[0],
    (at) => (shares[0][at] as number) > 0.6 && (usual[0][at] as number) > 0.6 && (person[at] as number) > 0.8,
    w,
  );
  for (let at = 0; at < w * h; at++) if (!isHair[at]) shares[0][at] = 0;

  const size = Math.min(1, 900 / Math.max(photo.width, photo.height));
  const middle = await resize(photo, photo.width * size, photo.height * size);
  const [hair, skin, clothes] = (await Promise.all(
    shares.map(async (mask) => {
      const clear = mask.map((value, at) => (value >= Math.max(...shares.map((other) => other[at] as number)) ? 1 : 0));
      const large = await resizeMask(soften(clear, w, h, 1), small, middle.width, middle.height);
      return resizeMask(followEdges(middle, large, 4, 1e-4), middle, photo.width, photo.height);
    }),
  )) as Shares;
  for (let at = 0; at < people.length; at++) {
    const parts = [hair, skin, clothes];
    const all = parts.reduce((sum, mask) => sum + (mask[at] as number), 1e-6);
    for (const mask of parts) mask[at] = smooth(0.25, 0.75, (mask[at] as number) / all) * (people[at] as number);
  }
  return { hair, skin, clothes };
}

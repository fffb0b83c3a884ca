import { Tensor } from 'onnxruntime-node';
import { smooth } from '../../art/kit/color.ts';
import { type Face, placedFace } from './faces.ts';
import { polygon, rings } from './mesh.ts';
import { sessionOf } from './nets.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { edgesOf } from './planes.ts';
import { look, type View } from './vision.ts';

/** What people consist of; together they are the people's outline. */
export interface Parts {
  hair: Mask;
  skin: Mask;
  clothes: Mask;
}

export interface PartsAndThings extends Parts {
  /** Those of the clothes that are worn on the head. */
  hats: Mask;
  /** Those that are none, but are carried: a bag, a helmet under an arm. */
  held: Mask;
}

/** Pixels of the longer side at which edges are followed. */
const longest = 900;
/** Pixels of the square that the net sees. */
export const side = 256;
/** The net tells so many kinds apart: the ground, hair, body, face, clothes, things. */
const told = 6;

interface Seen {
  /** Hair, skin, things such as hats, and faces. */
  kinds: readonly [Mask, Mask, Mask, Mask];
  /** All that isn't the ground. */
  person: Mask;
}

/** How likely each pixel of a view is what, in a square of 256 pixels a side. */
export async function see(photo: Photo, view: View): Promise<Seen> {
  const session = await sessionOf('person-parts');
  const input = look(photo, view, side);
  for (let at = 0; at < input.length; at++) input[at] = (input[at] as number) / 127.5 - 1;
  const [name = ''] = session.inputNames;
  const answers = await session.run({ [name]: new Tensor('float32', input, [1, side, side, 3]) });
  const data = answers[session.outputNames[0] ?? '']?.data as Float32Array;
  const kinds = [0, 1, 2, 3].map(() => new Float32Array(side * side)) as [Mask, Mask, Mask, Mask];
  const [hair, skin, things, face] = kinds;
  const person = new Float32Array(side * side);
  for (let at = 0; at < side * side; at++) {
    const from = at * told;
    const ground = Math.exp(data[from] as number);
    const ofHair = Math.exp(data[from + 1] as number);
    const ofBody = Math.exp(data[from + 2] as number);
    const ofFace = Math.exp(data[from + 3] as number);
    const ofThings = Math.exp(data[from + 5] as number);
    const all = ofHair + ofBody + ofFace + Math.exp(data[from + 4] as number) + ofThings;
    hair[at] = ofHair / all;
    skin[at] = (ofBody + ofFace) / all;
    things[at] = ofThings / all;
    face[at] = ofFace / (all + ground);
    person[at] = all / (all + ground);
  }
  return { kinds, person };
}

/** The whole photo, and each head from close by: there the edges matter most. */
function viewsOf({ width, height }: Photo, faces: readonly Face[]): View[] {
  const heads = faces.slice(0, 5).map(({ left, right, top, bottom }) => {
    const tall = bottom - top;
    return { x: (left + right) / 2, y: top + tall * 0.9, width: tall * 3.6, height: tall * 3.6 };
  });
  // Hands and sleeves of whole figures are only a few pixels to the net.
  const bodies = faces.slice(0, 5).map(({ left, right, top, bottom }) => {
    const tall = bottom - top;
    return { x: (left + right) / 2, y: top + tall * 2.6, width: tall * 6, height: tall * 6 };
  });
  const near = [...bodies, ...heads].filter((view) => view.width < Math.max(width, height) * 0.8);
  return [{ x: width / 2, y: height / 2, width, height }, ...near];
}

/** What a net sees of people's hair, skin and clothes. It only knows real people: for drawn ones there is no answer. */
export async function seenParts(
  photo: Photo,
  people: Mask,
  faces: readonly Face[],
): Promise<PartsAndThings | undefined> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width: w, height: h } = small;
  const near = faces.map((one) => placedFace(one, scale));
  const ovals = await drawnMask(near.map((one) => `<polygon points="${polygon(one, rings.oval)}"/>`).join(''), small);
  const [sums, weight] = [[0, 1, 2, 3].map(() => new Float32Array(w * h)), new Float32Array(w * h)];
  for (const [index, view] of viewsOf(small, near).entries()) {
    const { kinds } = await see(small, view);
    const [wide, high] = [Math.round(view.width), Math.round(view.height)];
    const [left, top] = [Math.round(view.x - view.width / 2), Math.round(view.y - view.height / 2)];
    for (const [kind, mask] of kinds.entries()) {
      const large = await resizeMask(mask, { width: side, height: side }, wide, high);
      const sum = sums[kind] as Mask;
      for (let y = Math.max(0, top); y < Math.min(h, top + high); y++)
        for (let x = Math.max(0, left); x < Math.min(w, left + wide); x++) {
          const edge = Math.max(Math.abs(x - view.x) / wide, Math.abs(y - view.y) / high);
          const share = index ? 8 * smooth(0.5, 0.35, edge) : 1;
          const at = y * w + x;
          sum[at] = (sum[at] as number) + share * (large[(y - top) * wide + x - left] as number);
          if (kind === 0) weight[at] = (weight[at] as number) + share;
        }
    }
  }
  const [hairs, skins, things, faced] = sums.map((sum) => sum.map((value, at) => value / (weight[at] as number))) as [
    Mask,
    Mask,
    Mask,
    Mask,
  ];
  const within = ovals.reduce((sum, value) => sum + value, 0);
  if (faced.reduce((sum, value, at) => sum + value * (ovals[at] as number), 0) < within * 0.4) return undefined;

  const lowest = Math.max(...near.map(({ bottom }) => bottom));
  const cloth = hairs.map((value, at) => 1 - value - (skins[at] as number) - (things[at] as number));
  for (let at = 0; at < w * h; at++) {
    const inside = ovals[at] as number;
    // Glasses belong to the face.
    skins[at] = (skins[at] as number) + (1 - (hairs[at] as number) - (skins[at] as number)) * inside;
    things[at] = at < lowest * w ? (things[at] as number) * (1 - inside) : 0;
  }
  const follow = edgesOf(small, 4, 1e-4);
  const [hair, skin, hats, held] = (await Promise.all(
    [hairs, skins, things, cloth].map(async (mask) => resizeMask(follow(mask), small, photo.width, photo.height)),
  )) as [Mask, Mask, Mask, Mask];
  const clothes = new Float32Array(people.length);
  for (let at = 0; at < people.length; at++) {
    const cover = people[at] as number;
    const ofHair = smooth(0.25, 0.75, hair[at] as number);
    const ofSkin = Math.min(1 - ofHair, smooth(0.25, 0.75, skin[at] as number));
    hair[at] = ofHair * cover;
    skin[at] = ofSkin * cover;
    clothes[at] = (1 - ofHair - ofSkin) * cover;
    hats[at] = (clothes[at] as number) * smooth(0.25, 0.75, hats[at] as number);
    // Beside hands, cloth is half as sure.
    held[at] = ((clothes[at] as number) - (hats[at] as number)) * smooth(0.4, 0.2, held[at] as number);
  }
  return { hair, skin, clothes, hats, held };
}

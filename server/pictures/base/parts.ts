import { Tensor } from 'onnxruntime-node';
import { smooth } from '../../art/kit/color.ts';
import { type Face, scaledFace } from './faces.ts';
import { polygon, rings } from './mesh.ts';
import { sessionOf } from './nets.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { followEdges } from './planes.ts';
import { look, type View } from './vision.ts';

/** What people consist of; together they are the people's outline. */
export interface Parts {
  hair: Mask;
  skin: Mask;
  clothes: Mask;
}

/** Pixels of the longer side at which edges are followed, and those of the square that the net sees. */
const [longest, side] = [900, 256];
/** The net tells six kinds apart: the ground, which the outline knows better, these, then clothes and things. */
const told = 6;

/** How likely each pixel of a view is hair, skin, and a face. */
async function see(photo: Photo, view: View): Promise<readonly [hair: Mask, skin: Mask, face: Mask]> {
  const session = await sessionOf('person-parts');
  const input = look(photo, view, side).map((value) => value / 127.5 - 1);
  const [name = ''] = session.inputNames;
  const answers = await session.run({ [name]: new Tensor('float32', input, [1, side, side, 3]) });
  const data = answers[session.outputNames[0] ?? '']?.data as Float32Array;
  const seen = [0, 1, 2].map(() => new Float32Array(side * side)) as [Mask, Mask, Mask];
  const odds = data.map(Math.exp);
  for (let at = 0, from = 0; at < side * side; at++, from += told) {
    const [ground, ofHair, ofBody, ofFace] = [0, 1, 2, 3].map((kind) => odds[from + kind]) as [
      number,
      number,
      number,
      number,
    ];
    const all = ofHair + ofBody + ofFace + (odds[from + 4] as number) + (odds[from + 5] as number);
    seen[0][at] = ofHair / all;
    seen[1][at] = (ofBody + ofFace) / all;
    seen[2][at] = ofFace / (all + ground);
  }
  return seen;
}

/** The whole photo, and each head from close by: there the edges matter most. */
function viewsOf({ width, height }: Photo, faces: readonly Face[]): View[] {
  const heads = faces.slice(0, 5).map(({ left, right, top, bottom }) => {
    const tall = bottom - top;
    return { x: (left + right) / 2, y: top + tall * 0.9, width: tall * 3.6, height: tall * 3.6 };
  });
  const near = heads.filter((view) => view.width < Math.max(width, height) * 0.8);
  return [{ x: width / 2, y: height / 2, width, height }, ...near];
}

/** What a net sees of people's hair, skin and clothes. It only knows real people: for drawn ones there is no answer. */
export async function seenParts(photo: Photo, people: Mask, faces: readonly Face[]): Promise<Parts | undefined> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width: w, height: h } = small;
  const near = faces.map((one) => scaledFace(one, scale));
  const ovals = await drawnMask(near.map((one) => `<polygon points="${polygon(one, rings.oval)}"/>`).join(''), small);
  const [sums, weight] = [[0, 1, 2].map(() => new Float32Array(w * h)), new Float32Array(w * h)];
  for (const [index, view] of viewsOf(small, near).entries()) {
    const seen = await see(small, view);
    const [wide, high] = [Math.round(view.width), Math.round(view.height)];
    const [left, top] = [Math.round(view.x - view.width / 2), Math.round(view.y - view.height / 2)];
    for (const [kind, mask] of seen.entries()) {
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
  const [hairs, skins, faced] = sums.map((sum) => sum.map((value, at) => value / (weight[at] as number))) as [
    Mask,
    Mask,
    Mask,
  ];
  const within = ovals.reduce((sum, value) => sum + value, 0);
  if (faced.reduce((sum, value, at) => sum + value * (ovals[at] as number), 0) < within * 0.4) return undefined;

  // Glasses belong to the face, hats to the clothes.
  for (let at = 0; at < w * h; at++) {
    const rest = 1 - (hairs[at] as number) - (skins[at] as number);
    skins[at] = (skins[at] as number) + rest * (ovals[at] as number);
  }
  const [hair, skin] = (await Promise.all(
    [hairs, skins].map(async (mask) => resizeMask(followEdges(small, mask, 4, 1e-4), small, photo.width, photo.height)),
  )) as [Mask, Mask];
  const clothes = new Float32Array(people.length);
  for (let at = 0; at < people.length; at++) {
    const cover = people[at] as number;
    const ofHair = smooth(0.25, 0.75, hair[at] as number);
    const ofSkin = Math.min(1 - ofHair, smooth(0.25, 0.75, skin[at] as number));
    hair[at] = ofHair * cover;
    skin[at] = ofSkin * cover;
    clothes[at] = (1 - ofHair - ofSkin) * cover;
  }
  return { hair, skin, clothes };
}

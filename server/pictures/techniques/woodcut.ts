import { clamp, smooth } from '../../art/kit/color.ts';
import { noise } from '../../art/kit/random.ts';
import { rings } from '../base/mesh.ts';
import { type Photo, resize } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { type Seen, seen, sorter } from '../base/seen.ts';
import { readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { beardsOf, shaven } from './beard.ts';
import { between, type Ink, ink } from './inks.ts';
import { drawLines, lightOf } from './lines.ts';
import { deeper, featuresOf, ownSkin, paintedLips, skinDepth, softFaces } from './skin.ts';
import { faceWidth, partsIn, studyOf } from './study.ts';

interface WoodManner {
  finer?: number;
  coarse?: number;
}

export interface WoodInks {
  skin: string;
  hair: string;
  /** The cloth, its folds, and the pattern on it. */
  clothes: readonly [string, string, string];
  line: string;
}

/** Patterns of cloth, in squares of 1: where they are printed. */
const patterns: ((u: number, v: number) => boolean)[] = [
  // Waves of arcs, hemp leaves as stars of lines, and dots.
  (u, v) => {
    const row = Math.floor(v * 2);
    const [x, y] = [u + (row % 2 ? 0.5 : 0), v * 2 - row];
    const far = Math.hypot(x - Math.floor(x) - 0.5, (1 - y) * 0.5) * 2;
    return far < 1 && Math.abs(((far * 3) % 1) - 0.5) > 0.36;
  },
  (u, v) => {
    const [x, y] = [u - Math.floor(u) - 0.5, v - Math.floor(v) - 0.5];
    const turn = Math.atan2(y, x);
    return Math.abs(Math.sin(turn * 3)) * Math.hypot(x, y) < 0.025 && Math.hypot(x, y) < 0.48;
  },
  (u, v) => {
    const [x, y] = [u * 2 + (Math.floor(v * 2) % 2 ? 0.5 : 0), v * 2];
    return Math.hypot(x - Math.floor(x) - 0.5, y - Math.floor(y) - 0.5) < 0.16;
  },
];

/** People as from carved blocks: flat inks, hardly any shade, long fine lines, and a pattern on their clothes. */
export async function woodcutPeople(
  people: People,
  inks: WoodInks,
  pattern: number,
  { finer, coarse = 1 }: WoodManner = {},
): Promise<Photo> {
  const lit = { ...people, photo: await readableFaces(people.photo, people.faces, 0.8) };
  const study = await studyOf(lit, { finer, range: 20, rounds: 3 });
  const { photo, mask, flow, unit, faces } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const { hair, clothes, skin: bare, veils } = await partsIn(people, study);
  const own = photo.width === people.photo.width ? people.photo : await resize(people.photo, w, h);
  // All of somebody's hair is fair, or none: in the shade of a hat it would turn black.
  const locks = await ownSkin(own, hair, 2.5 * faceWidth(study));
  const features = featuresOf(light, bare, w, h, faceWidth(study));
  const [lips, beards] = [await paintedLips(people, study), await beardsOf(people, photo)];
  const depth = skinDepth(own, shaven(bare, beards), faces);
  const mouth = await insideRings(photo, faces, rings.mouth);
  const soft = await softFaces(lit, photo, veils);
  const thick = clamp(faceWidth(study) * 0.0055, 0.9 * unit, 1.9 * unit) * coarse;
  const lines = drawLines(light, flow, w, h, { thick, calm: 0.35, long: 10 * unit, fill: 0.05 });
  // Without a line around it, pale skin would be lost before a pale sky.
  const inside = soften(mask, w, h, 3.6 * thick);
  const [skin, black, key, red] = [inks.skin, inks.hair, inks.line, '#b8322a'].map(ink) as [Ink, Ink, Ink, Ink];
  const [white, blond, brown] = [ink('#efe6d2'), ink('#dfb062'), ink('#8a4f30')];
  const [cloth, fold, printed] = inks.clothes.map(ink) as [Ink, Ink, Ink];
  const isPrinted = patterns[pattern % patterns.length] as (u: number, v: number) => boolean;
  const tile = 46 * unit * coarse;
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      if ((mask[at] as number) < 0.01) continue;
      const grey = light[at] as number;
      const beard = (beards[at] as number) * (bare[at] as number);
      const ofHair = smooth(0.4, 0.6, Math.max(hair[at] as number, beard));
      const ofClothes = smooth(0.4, 0.6, clothes[at] as number);
      const deep = depth[at] as number;
      const plain: Ink = [deeper(skin, 0, deep), deeper(skin, 1, deep), deeper(skin, 2, deep)];
      const shade: Ink = [plain[0] * 0.87, plain[1] * 0.79, plain[2] * 0.77];
      const near = soft.share[at] as number;
      let colour = between(plain, shade, smooth(0.36, 0.26, grey));
      if (near > 0) {
        const tone = soft.tone[at] as number;
        colour = between(colour, [plain[0] * tone ** 0.7, plain[1] * tone ** 0.95, plain[2] * tone], near);
      }
      colour = between(colour, red, 0.85 * clamp((lips[at] as number) - (mouth[at] as number)));
      if (ofHair > 0) {
        // White, fair and brown hair stays so.
        const fairness = lightness(locks.data, at * 3) / 255;
        const pale = smooth(0.5, 0.64, fairness);
        const dark = between(black, brown, 0.9 * smooth(0.3, 0.44, fairness));
        const shine = between(dark, cloth, 0.55 * smooth(0.62, 0.72, grey));
        const gold = smooth(0.8, 0.55, (locks.data[at * 3 + 2] as number) / Math.max(1, locks.data[at * 3] as number));
        colour = between(colour, between(shine, between(white, blond, gold), pale), ofHair);
      }
      if (ofClothes > 0) {
        const isFold = smooth(0.2, 0.14, grey);
        const woven = isPrinted(x / tile, y / tile) ? printed : cloth;
        colour = between(colour, between(woven, fold, isFold), ofClothes);
      }
      const outline = smooth(0.9, 0.8, inside[at] as number);
      data.set(
        between(
          colour,
          key,
          Math.max((lines[at] as number) * (1 - 0.85 * near), (features[at] as number) * (1 - 0.7 * near), outline),
        ),
        at * 3,
      );
    }
  }
  return { data, width: w, height: h };
}

/** The inks that such prints are made with. */
const old = [
  '#f4ead2',
  '#ecd5a8',
  '#e3b583',
  '#c9824f',
  '#b8402f',
  '#7d3a2c',
  '#8fb3b0',
  '#5f93ad',
  '#35607f',
  '#1d3557',
  '#8d9a6b',
  '#4f6b4a',
  '#2c3a34',
  '#c8c3b2',
  '#8a8578',
  '#3b3a3f',
].map(ink);

/** A whole picture from carved blocks. */
export async function woodcutPicture(people: People, { finer, coarse = 1 }: WoodManner = {}): Promise<Photo> {
  const study = await studyOf(people, { finer, range: 24, rounds: 3 });
  const { photo, flow, unit } = study;
  const { width: w, height: h } = photo;
  const lines = drawLines(lightOf(photo), flow, w, h, {
    thick: 1.2 * unit * coarse,
    calm: 0.35,
    long: 10 * unit,
    fill: 0.05,
  });
  const models = old.map((one): Seen => seen(one, 0));
  const key = ink('#1a1c28');
  const data = new Uint8ClampedArray(w * h * 3);
  const place = sorter(models);
  for (let at = 0; at < w * h; at++)
    data.set(between(old[place(photo.data, at * 3)] as Ink, key, lines[at] as number), at * 3);
  return { data, width: w, height: h };
}

/** Ink sinks into paper unevenly and shows the grain of the block. */
export function printed({ data, width: w, height: h }: Photo): Photo {
  const unit = Math.sqrt(w * h) / 1000;
  const paper = ink('#f4ead2');
  const out = new Uint8ClampedArray(data.length);
  for (let y = 0, at = 0; y < h; y++) {
    const row = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const column = x / unit;
      const grain = noise(column / 160 + 0.7 * noise(column / 100, row / 70), row / 2.8, 3);
      const bare = 0.1 * grain + 0.24 * smooth(0.76, 0.92, noise(column / 1.7, row / 1.7, 8));
      for (let part = 0; part < 3; part++)
        out[at * 3 + part] =
          (data[at * 3 + part] as number) * (1 - bare) * (0.95 + 0.09 * grain) + (paper[part] as number) * bare;
    }
  }
  return { data: out, width: w, height: h };
}

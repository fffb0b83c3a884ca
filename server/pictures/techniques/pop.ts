import { clamp, smooth } from '../../art/kit/color.ts';
import { rings } from '../base/mesh.ts';
import { type Mask, type Photo, resize } from '../base/photo.ts';
import { grow } from '../base/planes.ts';
import { readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { beardsOf, shaven } from './beard.ts';
import { type Ink, ink, screen } from './inks.ts';
import { drawLines, lightOf } from './lines.ts';
import { deeper, featuresOf, paintedLips, skinDepth, softFaces } from './skin.ts';
import { faceWidth, partsIn, studyOf } from './study.ts';

/** Each thing has a flat ink, and another one for the dots of its shade. */
export interface PopInks {
  skin: readonly [flat: string, shade: string];
  hair: readonly [flat: string, shade: string];
  clothes: readonly [flat: string, shade: string];
  lips: string;
  line: string;
}

interface PopManner {
  finer?: number;
  /** 1 is usual. */
  coarse?: number;
}

/** Where dark and light begin for something, whatever its own colour. */
function rangeOf(light: Float32Array, mask: Mask): [number, number] {
  const some: number[] = [];
  for (let at = 0; at < mask.length; at += 23) if ((mask[at] as number) > 0.7) some.push(light[at] as number);
  some.sort((a, b) => a - b);
  const [low, high] = [some[Math.floor(some.length * 0.1)] ?? 0.2, some[Math.floor(some.length * 0.72)] ?? 0.7];
  return [low, Math.max(low + 0.12, high)];
}

/** People in a few strong inks, their shade in dots. Returns them with a white edge, to be laid on a ground. */
export async function popPeople(
  people: People,
  inks: PopInks,
  { finer, coarse = 1 }: PopManner = {},
): Promise<{ photo: Photo; mask: Mask }> {
  const lit = { ...people, photo: await readableFaces(people.photo, people.faces, 0.5) };
  const study = await studyOf(lit, { finer, range: 20, rounds: 3 });
  const { photo, mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const parts = await partsIn(people, study);
  const [beards, lips, mouth, eyes] = await Promise.all([
    beardsOf(people, photo),
    paintedLips(people, study),
    insideRings(photo, study.faces, rings.mouth),
    insideRings(photo, study.faces, ...rings.eyes),
  ]);
  const thick = clamp(faceWidth(study) * 0.007, 1 * unit, 2.4 * unit) * coarse;
  const lines = drawLines(light, flow, w, h, { thick, calm: 0.45, long: 8 * unit, fill: 0.1 });
  const kinds = [
    { cover: parts.skin, inks: inks.skin.map(ink), range: rangeOf(light, parts.skin) },
    { cover: parts.hair, inks: inks.hair.map(ink), range: rangeOf(light, parts.hair) },
    { cover: parts.clothes, inks: inks.clothes.map(ink), range: rangeOf(light, parts.clothes) },
  ] as { cover: Mask; inks: [Ink, Ink]; range: [number, number] }[];
  const [red, black] = [ink(inks.lips), ink(inks.line)];
  const gap = 9.5 * unit * coarse;
  const soft = 0.09 / (unit * coarse);
  const own = finer === undefined || finer === 1 ? people.photo : await resize(people.photo, w, h);
  const depth = skinDepth(own, shaven(parts.skin, beards), study.faces);
  const tones = await softFaces(lit, photo, parts.veils);
  const features = featuresOf(light, parts.skin, w, h, faceWidth(study));
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      if ((mask[at] as number) < 0.02) continue;
      const deep = depth[at] as number;
      const grey = light[at] as number;
      const dot = screen(x, y, gap, 0.71, 0.71);
      const beard = (beards[at] as number) * (1 - (parts.clothes[at] as number)) * smooth(0.62, 0.38, grey);
      const near = tones.share[at] as number;
      const tone = tones.tone[at] as number;
      const line = Math.max(
        (lines[at] as number) * (1 - 0.85 * near),
        (features[at] as number) * (1 - 0.7 * near),
        beard,
      );
      const lip = clamp((lips[at] as number) - (mouth[at] as number));
      const white = smooth(0.42, 0.55, grey) * Math.max(mouth[at] as number, eyes[at] as number);
      for (const part of [0, 1, 2] as const) {
        let sum = 0;
        let all = 0.001;
        for (const [
          kind,
          {
            cover,
            inks: [plain, shade],
            range,
          },
        ] of kinds.entries()) {
          const share = cover[at] as number;
          if (share < 0.01) continue;
          const r = 0.74 * smooth(range[1], range[0], grey) ** 0.8;
          const dark = r < 0.05 ? 0 : smooth(r + soft, r - soft, dot);
          const flat = kind === 0 && deep > 0 ? deeper(plain, part, deep) : (plain[part] as number);
          const below = (shade[part] as number) * (kind === 0 ? 1 - 0.35 * deep : 1);
          let value = flat + (below - flat) * dark;
          if (kind === 0 && near > 0) {
            const dim = (black[part] as number) + (below - (black[part] as number)) * smooth(0.1, 0.55, tone);
            value += (dim + (flat - dim) * smooth(0.45, 0.95, tone) - value) * near;
          }
          sum += value * share;
          all += share;
        }
        let value = sum / all;
        value += ((red[part] as number) - value) * lip;
        value += (255 - value) * white;
        data[at * 3 + part] = value + ((black[part] as number) - value) * line;
      }
    }
  }
  const edge = grow(mask, w, h, 8 * unit);
  for (let at = 0; at < mask.length; at++) {
    const cover = smooth(0.35, 0.65, mask[at] as number);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * cover + 255 * (1 - cover);
  }
  return { photo: { data, width: w, height: h }, mask: edge };
}

/** A whole picture in dots of three inks, as seen through a glass on a poster; lines in black. */
export async function popPicture(
  people: People,
  papers: readonly [Ink, Ink, Ink],
  { finer, coarse = 1 }: PopManner = {},
): Promise<Photo> {
  const study = await studyOf(people, { finer, range: 18, rounds: 2 });
  const { photo, flow, unit } = study;
  const { width: w, height: h } = photo;
  const lines = drawLines(lightOf(photo), flow, w, h, { thick: 1.5 * unit, calm: 0.5, long: 7 * unit, fill: 0.14 });
  const gap = 10 * unit * coarse;
  const soft = 0.09 / (unit * coarse);
  const turns = [0.26, 1.31, 0].map((turn) => [Math.cos(turn), Math.sin(turn)] as const);
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      let [r, g, b] = [255, 255, 255];
      const mean =
        ((photo.data[at * 3] as number) + (photo.data[at * 3 + 1] as number) + (photo.data[at * 3 + 2] as number)) / 3;
      for (let part = 0; part < 3; part++) {
        const own = mean + ((photo.data[at * 3 + part] as number) - mean) * 2.1;
        const size = Math.sqrt(clamp(1 - own / 235)) * 0.74;
        if (size < 0.06) continue;
        const [cos, sin] = turns[part] as readonly [number, number];
        const cover = smooth(size + soft, size - soft, screen(x, y, gap, cos, sin));
        const paper = papers[part] as Ink;
        r *= 1 - cover * (1 - paper[0] / 255);
        g *= 1 - cover * (1 - paper[1] / 255);
        b *= 1 - cover * (1 - paper[2] / 255);
      }
      const ground = 1 - (lines[at] as number);
      data[at * 3] = r * ground + 20;
      data[at * 3 + 1] = g * ground + 12;
      data[at * 3 + 2] = b * ground + 30;
    }
  }
  return { data, width: w, height: h };
}

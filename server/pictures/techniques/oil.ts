import { clamp, smooth } from '../../art/kit/color.ts';
import { noise } from '../../art/kit/random.ts';
import { stretched } from '../../art/kit/scaled.ts';
import { along, type Flow, flowOf } from '../base/flow.ts';
import { rings } from '../base/mesh.ts';
import type { Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { doubled, halved } from './calm.ts';
import { likenessOf } from './likeness.ts';
import { faceWidth } from './study.ts';

interface OilManner {
  finer?: number;
  coarse?: number;
  /** How thick the paint lies: 1 can be felt. */
  thick?: number;
}

/** Strokes follow clear forms; where there are none, the hand has a direction of its own. */
function strokes({ width: w, height: h }: Photo, unit: number, flow: Flow): Flow {
  const out = { x: new Float32Array(w * h), y: new Float32Array(w * h), sure: flow.sure };
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      const turn = 0.9 + 2.6 * (noise(x / unit / 130, y / unit / 130, 6) - 0.5);
      const hx = Math.cos(turn);
      const hy = Math.sin(turn);
      const fx = flow.x[at] as number;
      const fy = flow.y[at] as number;
      const share = smooth(0.25, 0.7, flow.sure[at] as number) * (fx * hx + fy * hy < 0 ? -1 : 1);
      const dx = fx * share + hx * (1 - Math.abs(share));
      const dy = fy * share + hy * (1 - Math.abs(share));
      const length = Math.sqrt(dx * dx + dy * dy) || 1;
      out.x[at] = dx / length;
      out.y[at] = dy / length;
    }
  }
  return out;
}

/** Thick paint in strokes that follow the forms, on canvas. Light and colours stay as they are. */
export async function oil(people: People, { finer, coarse = 1, thick = 1 }: OilManner = {}): Promise<Photo> {
  const { study, photo, skin } = await likenessOf(people, { finer, range: 20, rounds: 3, planes: 0.5 });
  const { mask, unit } = study;
  const { width: w, height: h } = photo;
  const small = halved(photo);
  const ways = strokes(small, unit / 2, flowOf(small, 5.5 * unit));
  const run = doubled(ways, small, photo);
  // Bristles: noise drawn out along the strokes; and the strokes themselves, which differ in light and need no fine edges.
  const grain = new Float32Array(w * h);
  const dabs = new Float32Array(small.width * small.height);
  const size = unit * coarse;
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) grain[at] = noise(x / size / 2.2, y / size / 2.2, 4);
  for (let y = 0, at = 0; y < small.height; y++)
    for (let x = 0; x < small.width; x++, at++) dabs[at] = noise((2 * x) / size / 9, (2 * y) / size / 9, 9);
  const bristles = along(grain, run, w, h, 11 * size);
  const broad = stretched(along(dabs, ways, small.width, small.height, 6.5 * size), w, h, 2);
  const faces = soften(await insideRings(photo, study.faces, rings.oval), w, h, faceWidth(study) / 7);
  const data = new Uint8ClampedArray(w * h * 3);
  const step = Math.max(1, Math.round(unit));
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit;
      const before = Math.max(0, y - step) * w + Math.max(0, x - step);
      const person = mask[at] as number;
      // Painters smooth skin with a soft brush, faces most of all: bristles look like fur there.
      const bare = skin[at] as number;
      const rough = 1 - Math.max(0.7 * (faces[at] as number), 0.5 * bare);
      const ridge =
        ((bristles[at] as number) - (bristles[before] as number)) * (1 - 0.9 * bare) +
        0.8 * ((broad[at] as number) - (broad[before] as number));
      const slope = clamp(ridge * 0.85 * thick, -0.16, 0.16) * (1 - 0.3 * person) * rough;
      const canvas = 0.016 * (Math.sin(u * 1.75) + Math.sin(v * 1.75));
      const touch = ((broad[at] as number) - 0.5) * (0.42 - 0.28 * person) * rough * Math.min(1, thick);
      const tone = 1 + slope + canvas + touch;
      // Each stroke is mixed a little warmer or cooler.
      data[at * 3] = (photo.data[at * 3] as number) * (tone + touch * 0.25) + slope * 14;
      data[at * 3 + 1] = (photo.data[at * 3 + 1] as number) * tone + slope * 14;
      data[at * 3 + 2] = (photo.data[at * 3 + 2] as number) * (tone - touch * 0.4) + slope * 14;
    }
  }
  return { data, width: w, height: h };
}

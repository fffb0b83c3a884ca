import { clamp, smooth } from '../../art/kit/color.ts';
import { type Face, isSteady, type Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Photo } from '../base/photo.ts';
import { grow, lightness, middleOf, pieces, soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import { lightOn } from './skin.ts';

/** From the brow to the cheekbone, and from temple to temple: what glasses cover. */
const glasses = [127, 70, 105, 107, 9, 336, 334, 300, 356, 345, 280, 358, 6, 129, 50, 116];

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Where they are in the photo, with some room. */
function boxAround({ points }: Face, { width, height }: Photo, far: number): Box {
  const spots = glasses.map((at) => points[at] as Point);
  const left = Math.max(0, Math.floor(Math.min(...spots.map(([x]) => x)) - far));
  const top = Math.max(0, Math.floor(Math.min(...spots.map(([, y]) => y)) - far));
  return {
    left,
    top,
    width: Math.min(width, Math.ceil(Math.max(...spots.map(([x]) => x)) + far)) - left,
    height: Math.min(height, Math.ceil(Math.max(...spots.map(([, y]) => y)) + far)) - top,
  };
}

/** More of the bridge of a nose is the frame of dark glasses, which stays. */
const mostPads = 0.3;

/** What is dark between both eyes. Of glasses whose rims are hardly seen, only the pads would be left: two black holes in a nose. */
function padsOf({ points }: Face, isDark: (x: number, y: number) => boolean, box: Box): number[] {
  const [[x, y], [u, v]] = [points[133] as Point, points[362] as Point];
  const far = 0.55 * Math.hypot(u - x, v - y);
  const [cx, cy] = [(x + u) / 2 - box.left, (y + v) / 2 - box.top];
  const found: number[] = [];
  let all = 0;
  for (let row = Math.max(0, Math.floor(cy - far)); row < Math.min(box.height, cy + far); row++)
    for (let column = Math.max(0, Math.floor(cx - far)); column < Math.min(box.width, cx + far); column++) {
      if (Math.hypot(column - cx, row - cy) > far) continue;
      all++;
      if (isDark(column, row)) found.push(row * box.width + column);
    }
  return found.length < all * mostPads ? found : [];
}

/**
 * A flash in somebody's glasses takes the colours around it: drawn in few tones, it would be a white eye. What shines within the lids is
 * an eye's own white and light.
 */
export async function withoutGlare(photo: Photo, faces: readonly Face[]): Promise<Photo> {
  const data = photo.data.slice();
  const light = new Float32Array(photo.width * photo.height);
  for (let at = 0; at < light.length; at++) light[at] = lightness(photo.data, at * 3) / 255;
  for (const face of faces) {
    const wide = face.right - face.left;
    const { left, top, width: w, height: h } = boxAround(face, photo, wide / 12);
    if (w < 12 || h < 6) continue;
    const within = (ring: readonly number[]) => `<polygon points="${polygon(face, ring)}"/>`;
    const draw = (content: string) =>
      drawnMask(`<g transform="translate(${-left} ${-top})">${content}</g>`, { width: w, height: h });
    const [panes, eyes] = await Promise.all([draw(within(glasses)), draw(rings.eyes.map(within).join(''))]);
    const bright = lightOn(light, photo.width, face);
    const shining = new Uint8Array(w * h);
    for (let y = 0, at = 0; y < h; y++)
      for (let x = 0; x < w; x++, at++) {
        const own = light[(top + y) * photo.width + left + x] as number;
        shining[at] = Number((panes[at] as number) > 0.5 && own > Math.max(0.5, 1.35 * bright));
      }
    const spots = new Float32Array(w * h);
    let isSeen = false;
    for (const piece of pieces(shining, w)) {
      const inside = piece.reduce((sum, at) => sum + (eyes[at] as number), 0) / piece.length;
      if (inside > 0.6 || piece.length < (wide / 60) ** 2) continue;
      for (const at of piece) spots[at] = 1;
      isSeen = true;
    }
    // Where curls hide the eyes, what shines there may be teeth.
    if (!isSeen || !(await isSteady(photo, face))) continue;
    const isDark = (x: number, y: number) => (light[(top + y) * photo.width + left + x] as number) < 0.72 * bright;
    const pads = padsOf(face, isDark, { left, top, width: w, height: h });
    for (const at of pads) spots[at] = 1;
    const cover = grow(spots, w, h, wide / 40);
    const open = cover.map((value) => (1 - value) ** 2 + 1e-4);
    const all = soften(open, w, h, wide / 25);
    const around = [0, 1, 2].map((part) => {
      const own = open.map((share, at) => {
        const from = (top + Math.floor(at / w)) * photo.width + left + (at % w);
        return share * (photo.data[from * 3 + part] as number);
      });
      return soften(own, w, h, wide / 25);
    });
    for (let at = 0; at < cover.length; at++) {
      const much = 0.45 * smooth(0.05, 0.6, cover[at] as number);
      if (!much) continue;
      const to = ((top + Math.floor(at / w)) * photo.width + left + (at % w)) * 3;
      for (let part = 0; part < 3; part++) {
        const calm = ((around[part] as Float32Array)[at] as number) / (all[at] as number);
        data[to + part] = (data[to + part] as number) * (1 - much) + calm * much;
      }
    }
    // A flash also lays a grey veil on all of the glass: lids would be the whites of staring eyes. Cheeks that laugh are redder than they are.
    const bare = [50, 280, 108, 151, 337].map((place) => {
      const [x, y] = face.points[place] as Point;
      const [column, row] = [Math.round(x), Math.round(y)];
      return seen(photo.data, (clamp(row, 0, photo.height - 1) * photo.width + clamp(column, 0, photo.width - 1)) * 3);
    });
    const [red, yellow] = [middleOf(bare.map((one) => one[1])), middleOf(bare.map((one) => one[2]))];
    const veiled = soften(panes, w, h, wide / 30);
    for (let at = 0; at < veiled.length; at++) {
      const much = 0.7 * (veiled[at] as number) * (1 - (eyes[at] as number));
      if (much < 0.02) continue;
      const to = ((top + Math.floor(at / w)) * photo.width + left + (at % w)) * 3;
      const own = seen(data, to);
      const less = Math.min(1, own[0] / 0.5);
      const [newRed, newYellow] = [Math.max(own[1], less * red), Math.max(own[2], less * yellow)];
      data.set(shown([own[0], own[1] + (newRed - own[1]) * much, own[2] + (newYellow - own[2]) * much]), to);
    }
  }
  return { ...photo, data };
}

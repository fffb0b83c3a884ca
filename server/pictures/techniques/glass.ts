import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise, seeded } from '../../art/kit/random.ts';
import type { Flow } from '../base/flow.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { halved } from './calm.ts';
import { inFlatColours } from './flat-colours.ts';
import type { Ink } from './inks.ts';
import { drawLines, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
import { slowly } from './slowly.ts';
import { faceWidth, partsIn } from './study.ts';

/** A window of glass: which piece each pixel belongs to, and the colour of each piece. */
interface Window {
  ids: Int32Array;
  photo: Photo;
}

interface Site {
  x: number;
  y: number;
  r: number;
  g: number;
  b: number;
  kind: number;
}

/** Fine patterns would break into splinters, and so into nothing but lead: each joins the piece that it touches most. */
function joinSplinters(ids: Int32Array, w: number, least: number): void {
  const done = new Uint8Array(ids.length);
  for (let start = 0; start < ids.length; start++) {
    if (done[start]) continue;
    done[start] = 1;
    const id = ids[start] as number;
    const piece = [start];
    const touched = new Map<number, number>();
    for (let next = 0; next < piece.length; next++) {
      const at = piece[next] as number;
      const x = at % w;
      for (const beside of [x > 0 ? at - 1 : at, x < w - 1 ? at + 1 : at, at - w, at + w]) {
        const other = ids[beside];
        if (other === undefined) continue;
        if (other !== id) touched.set(other, (touched.get(other) ?? 0) + 1);
        else if (!done[beside]) {
          done[beside] = 1;
          piece.push(beside);
        }
      }
    }
    if (piece.length >= least || !touched.size) continue;
    const [[most]] = [...touched].sort((a, b) => b[1] - a[1]) as [[number, number]];
    for (const at of piece) ids[at] = most;
  }
}

/** Nobody can cut ragged glass: a pixel goes where most of those so far around it belong. */
function rounded(ids: Int32Array<ArrayBuffer>, w: number, far: number): Int32Array<ArrayBuffer> {
  const ring = [-far, far, -far * w, far * w, -far * w - far, -far * w + far, far * w - far, far * w + far];
  const out = ids.slice();
  for (let at = far * w + far; at < ids.length - far * w - far; at++) {
    const own = ids[at] as number;
    let [other, votes, mine] = [own, 0, 0];
    // The one that more than half of them share is what remains when unlike ones cancel each other out.
    for (const step of ring) {
      const id = ids[at + step] as number;
      if (id === own) mine++;
      if (votes === 0) other = id;
      votes += id === other ? 1 : -1;
    }
    if (mine < 4 && votes > 0) out[at] = other;
  }
  return out;
}

/** Breaks a picture into pieces of about the same size that keep to its colours and to its things. */
function broken(whole: Photo, flow: Flow, kindOf: Uint8Array, size: number, seed: number): Window {
  // Half the size is fine enough for pieces this large.
  const photo = halved(whole);
  const { width: w, height: h, data } = photo;
  const cell = size / 2;
  const kinds = new Uint8Array(w * h);
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) kinds[at] = kindOf[2 * (y * whole.width + x)] as number;
  const random = seeded(seed);
  const [columns, rows] = [Math.ceil(w / cell), Math.ceil(h / cell)];
  let sites = Array.from({ length: columns * rows }, (_, at): Site => {
    const x = clamp(((at % columns) + 0.15 + 0.7 * random()) * cell, 0, w - 1);
    const y = clamp((Math.floor(at / columns) + 0.15 + 0.7 * random()) * cell, 0, h - 1);
    const from = Math.floor(y) * w + Math.floor(x);
    return {
      x,
      y,
      r: data[from * 3] as number,
      g: data[from * 3 + 1] as number,
      b: data[from * 3 + 2] as number,
      kind: kinds[from] as number,
    };
  });
  let ids = new Int32Array(w * h);
  // How much a colour that differs weighs against a place that is far away.
  const weight = (cell / 46) ** 2;
  for (let round = 0; round < 3; round++) {
    const best = new Float32Array(w * h).fill(Number.POSITIVE_INFINITY);
    for (const [id, site] of sites.entries()) {
      const reach = cell * (site.kind === 1 ? 2.6 : 1.7);
      for (let y = Math.max(0, Math.floor(site.y - reach)); y < Math.min(h, site.y + reach); y++) {
        for (let x = Math.max(0, Math.floor(site.x - reach)); x < Math.min(w, site.x + reach); x++) {
          const at = y * w + x;
          const off =
            ((data[at * 3] as number) - site.r) ** 2 +
            ((data[at * 3 + 1] as number) - site.g) ** 2 +
            ((data[at * 3 + 2] as number) - site.b) ** 2;
          const dx = x - site.x;
          const dy = y - site.y;
          // Panes of hair are as long as locks.
          const from = 2 * (y * whole.width + x);
          const along = site.kind === 1 ? (flow.x[from] as number) * dx + (flow.y[from] as number) * dy : 0;
          const place = (dx * dx + dy * dy) * (site.kind === 1 ? 1.9 : 1) - 1.65 * along * along;
          // Lead along each line of a checked shirt would break it, too.
          const far =
            place + off * weight * (site.kind === 2 ? 0.3 : 1) + (kinds[at] === site.kind ? 0 : cell * cell * 6);
          if (far < (best[at] as number)) {
            best[at] = far;
            ids[at] = id;
          }
        }
      }
    }
    const sums = new Float64Array(sites.length * 6);
    for (let at = 0; at < w * h; at++) {
      const to = (ids[at] as number) * 6;
      sums[to] = (sums[to] as number) + (at % w);
      sums[to + 1] = (sums[to + 1] as number) + Math.floor(at / w);
      for (let part = 0; part < 3; part++)
        sums[to + 2 + part] = (sums[to + 2 + part] as number) + (data[at * 3 + part] as number);
      sums[to + 5] = (sums[to + 5] as number) + 1;
    }
    sites = sites.map((site, id) => {
      const [x, y, r, g, b, n] = sums.subarray(id * 6) as unknown as [number, number, number, number, number, number];
      return n ? { ...site, x: x / n, y: y / n, r: r / n, g: g / n, b: b / n } : site;
    });
  }
  joinSplinters(ids, w, cell * cell * 0.05);
  for (const share of [10, 14, 20]) ids = rounded(ids, w, Math.max(1, Math.round(cell / share)));
  for (const share of [0.1, 0.12]) joinSplinters(ids, w, cell * cell * share);
  const large = new Int32Array(kindOf.length);
  const colours = new Uint8ClampedArray(whole.data.length);
  for (let y = 0, at = 0; y < whole.height; y++) {
    const row = (y >> 1) * w;
    for (let x = 0; x < whole.width; x++, at++) {
      const id = ids[row + (x >> 1)] as number;
      const site = sites[id] as Site;
      large[at] = id;
      colours[at * 3] = site.r;
      colours[at * 3 + 1] = site.g;
      colours[at * 3 + 2] = site.b;
    }
  }
  return { ids: large, photo: { ...whole, data: colours } };
}

export interface GlassManner {
  /** The same people before their own place: among coloured panes, a net takes their clothes for skin. */
  taken?: People;
  finer?: number;
  coarse?: number;
  seed?: number;
  /** Pieces of a ground that has its own lead: other numbers are other pieces, 0 is left to the picture. */
  leaded?: Int32Array;
  /** What pale pieces are made of where the picture has no ground of its own: white glass blinds. */
  panes?: readonly Ink[];
  /** Somebody with fur is a single piece: its patches would be wounds. */
  isPet?: boolean;
}

/** A picture as a leaded window with light behind it. Hair and clothes are panes, faces are painted on a whole one: lead on them would be cracks. */
export async function stainedGlass(
  people: People,
  { taken = people, finer, coarse = 1, seed = 1, leaded, panes = [], isPet }: GlassManner = {},
): Promise<Photo> {
  const { study, photo: portrait, skin: bare } = await inFlatColours(people, finer);
  const parts = await partsIn(taken, study);
  const { photo, mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const { hair, clothes } = parts;
  const kinds = new Uint8Array(w * h);
  for (let at = 0; at < w * h; at++) {
    if ((mask[at] as number) < 0.5) continue;
    kinds[at] = isPet || (hair[at] as number) > 0.5 ? 1 : (clothes[at] as number) > 0.5 ? 2 : 3;
  }
  joinGlasses(kinds, study);
  // Small pieces are nothing but lead in a whole place, and cracks in clothes and hair.
  const cell = clamp(faceWidth(study) * 0.7, 62 * unit, 74 * unit) * coarse * (leaded ? 1.75 : 1);
  const { ids, photo: pieces } = broken(leaded ? portrait : photo, flow, kinds, cell, seed);
  if (panes.length) stain(pieces, ids, kinds, panes);
  for (let at = 0; at < w * h; at++)
    if (kinds[at] === 3 || (isPet && kinds[at])) ids[at] = -1;
    else if (leaded && !kinds[at]) ids[at] = -2 - (leaded[at] as number);
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.0055, 0.9 * unit, 1.8 * unit);
  const lines = drawLines(light, flow, w, h, { thick, calm: 0.3, long: 8 * unit, fill: 0.05 });
  const lead = leadOf(ids, kinds, w, h, 3.1 * unit);
  const window = lighted({
    photo,
    portrait,
    pieces,
    ids,
    lead,
    unit,
    paint: (at) =>
      (lines[at] as number) *
      (kinds[at] === 3 ? 0.8 * (1 - (bare[at] as number)) : leaded ? 0.45 * (mask[at] as number) : 0.7),
    isHead: (at) => kinds[at] === 1 || kinds[at] === 3,
    hair: isPet ? mask : hair,
    isGround: (at) => kinds[at] === 0 && leaded !== undefined,
    isCloth: (at) => kinds[at] === 2,
  });
  return inOwnTone(window, taken.photo, taken);
}

/** A lens or an earring beside a face is told as cloth: in pieces of its own, it would be nothing but lead. */
function joinGlasses(kinds: Uint8Array, { photo: { width: w, height: h }, faces }: People): void {
  if (!faces.length) return;
  const step = 3;
  const [sw, sh] = [Math.floor(w / step), Math.floor(h / step)];
  const cloth = new Uint8Array(sw * sh);
  for (let y = 0, at = 0; y < sh; y++)
    for (let x = 0; x < sw; x++, at++) cloth[at] = Number(kinds[(y * w + x) * step] === 2);
  for (const piece of pieces(cloth, sw)) {
    const middle = piece[piece.length >> 1] as number;
    const [x, y] = [(middle % sw) * step, Math.floor(middle / sw) * step];
    const isBeside = faces.some(({ left, right, top, bottom }) => {
      const wide = right - left;
      const isSmall = piece.length * step ** 2 < 0.08 * wide ** 2;
      return isSmall && x > left - 0.3 * wide && x < right + 0.3 * wide && y > top && y < bottom;
    });
    for (const at of isBeside ? piece : []) {
      const from = (Math.floor(at / sw) * w + (at % sw)) * step;
      for (let down = -1; down <= step; down++)
        for (let across = -1; across <= step; across++) {
          const to = from + down * w + across;
          if (kinds[to] === 2) kinds[to] = 3;
        }
    }
  }
}

function stain({ data }: Photo, ids: Int32Array, kinds: Uint8Array, panes: readonly Ink[]): void {
  for (let at = 0; at < ids.length; at++) {
    if (kinds[at]) continue;
    const [r, g, b] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
    const share = 0.85 * smooth(120, 215, Math.min(r, g, b));
    const pane = panes[(ids[at] as number) % panes.length] as Ink;
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (data[at * 3 + part] as number) * (1 - share) + (pane[part] as number) * share;
  }
}

/** Strips of lead where two pieces meet. Broad ones hold people in their window. */
function leadOf(ids: Int32Array, kinds: Uint8Array, w: number, h: number, wide: number): Mask {
  const joints = new Float32Array(w * h);
  for (let y = 0; y < h - 1; y++)
    for (let x = 0; x < w - 1; x++) {
      const at = y * w + x;
      if (ids[at] === ids[at + 1] && ids[at] === ids[at + w]) continue;
      const isAround = !kinds[at] !== !kinds[at + 1] || !kinds[at] !== !kinds[at + w];
      joints[at] = isAround ? 1.9 : kinds[at] ? 0.8 : 1;
    }
  return soften(joints, w, h, wide);
}

interface Lighted {
  photo: Photo;
  /** The same with everybody's own face. */
  portrait: Photo;
  pieces: Photo;
  ids: Int32Array;
  lead: Mask;
  unit: number;
  paint: (at: number) => number;
  /** Skin and hair: a single piece, on which one runs into the other. */
  isHead: (at: number) => boolean;
  hair: Mask;
  isGround: (at: number) => boolean;
  isCloth: (at: number) => boolean;
}

function lighted({ photo, portrait, pieces, ids, lead, unit, paint, isHead, hair, isGround, isCloth }: Lighted): Photo {
  const { width: w, height: h } = photo;
  const data = new Uint8ClampedArray(w * h * 3);
  const step = Math.max(1, Math.round(1.5 * unit));
  const scale = 1 / (3.1 * unit);
  const waves = slowly(w, h, (x, y) => clouds(x / unit / 38, y / unit / 38, 2, 3));
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit;
      const strip = smooth(0.13 * scale * 1.6, 0.24 * scale * 1.6, lead[at] as number);
      const id = ids[at] as number;
      const head = isHead(at);
      const own = head ? 1 - (hair[at] as number) : 0;
      // Waves would be stains on a face, and on a white shirt.
      const cloth = isCloth(at);
      const wave = 0.8 + 0.3 * (waves[at] as number) + 0.1 * noise(u / 4, v / 14, 6);
      const wavy = own + (1 - own) * (cloth ? 0.65 + 0.35 * wave : wave);
      const behind = 1.2 - 0.42 * Math.hypot(x / w - 0.5, (y / h - 0.42) * 0.9);
      const isWhole = id === -1 || isGround(at);
      const chance = isWhole ? 1 : 0.86 + 0.28 * noise(id * 1.37, id * 0.71, 4);
      const shown = head || cloth ? portrait : isWhole ? photo : pieces;
      const [r, g, b] = [
        shown.data[at * 3] as number,
        shown.data[at * 3 + 1] as number,
        shown.data[at * 3 + 2] as number,
      ];
      const grey = r * 0.299 + g * 0.587 + b * 0.114;
      // Grey cloth in the shade of a brown one would be stained.
      const colourful = Math.max(r, g, b) - Math.min(r, g, b);
      const rich = head ? 1.5 - 0.38 * own : isGround(at) ? 1.1 : cloth ? 0.9 + 0.3 * smooth(14, 70, colourful) : 1.9;
      // White glass still has some tone, or its panes would be one blinding sheet.
      const glow =
        wavy * behind * chance * (1.1 - 0.15 * own - (isWhole ? 0 : (cloth ? 0.2 : 0.34) * smooth(150, 250, grey)));
      const line = 1 - 0.9 * paint(at);
      const back = Math.max(0, y - step) * w + Math.max(0, x - step);
      const shine = 26 + 620 * unit * clamp((lead[at] as number) - (lead[back] as number), 0, 0.12);
      // Even dark glass lets some of the day through.
      const lift = 16 - 12 * own;
      data[at * 3] = ((grey + (r - grey) * rich) * glow + lift) * line * (1 - strip) + shine * strip;
      data[at * 3 + 1] = ((grey + (g - grey) * rich) * glow + lift) * line * (1 - strip) + shine * strip;
      data[at * 3 + 2] = ((grey + (b - grey) * rich) * glow + lift * 1.3) * line * (1 - strip) + shine * 1.12 * strip;
    }
  }
  return { data, width: w, height: h };
}

import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { belowAt, edgeOf } from './below.ts';
import { type Head, seenAt, skull, type Vector } from './head.ts';
import type { Kind } from './kinds.ts';
import { type Fit, onHead } from './shapes.ts';
import { type Sheet, viewOf } from './surface.ts';

/** A hat's size: how it sits, and how high it is compared with a usual one. */
export interface Size {
  fit: Fit;
  high: number;
}

/** How much larger hats get for much hair, at the most. */
const sizes = [1, 1.05, 1.1, 1.16, 1.22];
const grown = (fit: Fit, by: number): Fit => {
  const deep = fit.half[1] * (1 + (by - 1) * 1.3);
  // The front stays on the forehead.
  return { ...fit, half: [fit.half[0] * by, deep], middle: fit.middle - (deep - fit.half[1]) * 0.75 };
};

/** Pixels of a centimetre that are enough to try a hat on. */
const fine = 3;
const coarse = (sheet: Sheet): Sheet => ({ ...sheet, parts: [36, Math.ceil(sheet.parts[1] / 4)] });

/** Points of the mesh at the upper edge of the brows. */
const brows = [105, 66, 296, 334];
/** In how many steps a hat is pushed back at the most, and how far in all: up, and in radians. */
const [steps, highest, farthest] = [7, 2, 0.42];

/** Tries hats on a head in a small copy of the photo. */
export class Fitting {
  readonly #by: number;
  readonly #near: Head;
  readonly #small: { width: number; height: number };

  constructor(
    private readonly kind: Kind,
    head: Head,
    private readonly photo: Photo,
  ) {
    this.#by = fine / head.scale;
    this.#small = { width: Math.ceil(photo.width * this.#by), height: Math.ceil(photo.height * this.#by) };
    this.#near = { ...head, scale: fine, x: head.x * this.#by, y: head.y * this.#by };
  }

  #tried({ fit, high }: Size) {
    const view = viewOf(this.kind.sheets(fit, high, 1).map(coarse), this.#near, this.#small, 1);
    const edge = view && edgeOf((at) => Number((view.near[at] as number) > -5), view, this.#near);
    return view && edge && { view, edge };
  }

  /** Pushed back as little as shows most of the brows: whoever looks down would hide their face behind a brim. */
  pushedBack({ points }: Face): Fit {
    const { fit: usual } = this.kind;
    let [best, most] = [usual, -1];
    for (let step = 0; step <= steps && most < brows.length; step++) {
      const share = step / steps;
      const fit = { ...usual, up: usual.up + highest * share, tilt: usual.tilt + farthest * share };
      const edge = this.#tried({ fit, high: 1 })?.edge;
      const free = brows.filter((index) => {
        const [x, y] = points[index] as Point;
        return !edge || belowAt(edge, x * this.#by, y * this.#by) > 0.5;
      }).length;
      if (free > most) [best, most] = [fit, free];
    }
    return best;
  }

  /** The smallest that hides most of the hair. */
  over(hair: Mask, usual: Fit): Size {
    let best: Size = { fit: usual, high: 1 };
    let least = Number.POSITIVE_INFINITY;
    for (const by of sizes.filter((one) => one <= (this.kind.most ?? 2))) {
      const size = { fit: grown(usual, by), high: 1 + (by - 1) * 1.6 };
      const open = this.#openWith(size, hair);
      if (open < least * 0.93 - 1) [best, least] = [size, open];
      if (least < 2) break;
    }
    return best;
  }

  /** Hair that shows above a hat's edge, in square centimetres. */
  #openWith(size: Size, hair: Mask): number {
    const tried = this.#tried(size);
    if (!tried) return Number.POSITIVE_INFINITY;
    const { view, edge } = tried;
    const { width, height } = this.photo;
    const { x: cx, y: cy } = this.#near;
    let open = 0;
    for (let y = Math.max(0, Math.round(cy - 25 * fine)); y < Math.min(this.#small.height, cy + 10 * fine); y++)
      for (let x = Math.max(0, Math.round(cx - 20 * fine)); x < Math.min(this.#small.width, cx + 20 * fine); x++) {
        const from = Math.min(height - 1, Math.round(y / this.#by)) * width;
        if ((hair[from + Math.min(width - 1, Math.round(x / this.#by))] as number) < 0.5) continue;
        const [u, v] = [x - view.left, y - view.top];
        const isHidden = u >= 0 && v >= 0 && u < view.width && v < view.height && view.sheet[v * view.width + u];
        if (!isHidden && belowAt(edge, x, y) < 0.5) open++;
      }
    return open / fine ** 2;
  }
}

/** What stands on hair stands higher on more of it. */
export function upon({ fit }: Kind, { scale, x, y, axes }: Head, { width: w, height: h }: Photo, hair: Mask): Size {
  const [, [ux, uy]] = axes;
  let top = 11;
  for (let up = 11; up < 22; up += 0.25) {
    const [px, py] = [Math.round(x + ux * up * scale), Math.round(y - uy * up * scale)];
    if (px < 0 || py < 0 || px >= w || py >= h || (hair[py * w + px] as number) < 0.5) break;
    top = up;
  }
  return { fit: { ...fit, up: fit.up + clamp(top - 14.2, -1, 6) }, high: 1 };
}

/** So far what stands on a head may lean to a side. */
const leans = [0, 0.25, -0.25, 0.5, -0.5];
/** A head is less wide than high. */
const leant = (fit: Fit, lean: number): Fit => ({ ...fit, lean, up: fit.up - 5.6 * lean ** 2 });

/** Leans as little as leaves most of these faces free. */
export function besideFaces(fit: Fit, head: Head, faces: Mask, { width, height }: Photo): Fit {
  const hidden = leans.map((lean) => {
    const put = onHead(leant(fit, lean));
    let sum = 40 * Math.abs(lean);
    for (let up = 0; up < 18; up++)
      for (let aside = -3; aside <= 3; aside++) {
        const [x, y] = seenAt(head, put(aside, up, 0));
        if (x >= 0 && y >= 0 && x < width && y < height) sum += faces[Math.floor(y) * width + Math.floor(x)] as number;
      }
    return sum;
  });
  return leant(fit, leans[hidden.indexOf(Math.min(...hidden))] as number);
}

/** The form of a head with its hair, by how wide that is at the height of the eyes. */
export function roundOf({ scale, x: cx, y: cy, axes }: Head, { width: w, height: h }: Photo, mask: Mask): Vector {
  const reach = Math.round(15 * scale);
  const [, [ux, uy]] = axes;
  let [all, rows] = [0, 0];
  for (let up = 1; up < 6; up += 0.5, rows++)
    for (let aside = -reach; aside <= reach; aside++) {
      const [x, y] = [cx + ux * up * scale + uy * aside, cy - uy * up * scale + ux * aside];
      if (x >= 0 && y >= 0 && x < w && y < h) all += mask[Math.floor(y) * w + Math.floor(x)] as number;
    }
  return [clamp(all / rows / 2 / scale, 8.5, 14) + 1, 15, skull.half[2] - 0.3];
}

import { smooth } from '../../art/kit/color.ts';
import { type Face, type Point, placedFace } from '../base/faces.ts';
import { type Flow, flowOf } from '../base/flow.ts';
import type { Parts } from '../base/parts.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { pieces, soften } from '../base/planes.ts';
import type { Box } from '../base/things.ts';
import { eachMark, type People } from '../places/frame.ts';
import { profileOf } from '../places/glasses.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { calmed } from './calm.ts';
import { longBeards } from './long-beards.ts';
import { withPaleCloth } from './pale-cloth.ts';
import { turnedHead } from './turned-head.ts';

/** What every drawn picture begins with: people and place in calm areas, and how their forms run. */
export interface Study extends People {
  flow: Flow;
  /** Pixels to a thousandth of the picture's size, so that twice the size gives the same picture, only finer. */
  unit: number;
}

/** People in a picture so many times as large. */
export async function scaled({ photo, mask, faces, marks }: People, by: number): Promise<People> {
  const [width, height] = [Math.round(photo.width * by), Math.round(photo.height * by)];
  const larger = (mark: Mask) => resizeMask(mark, photo, width, height);
  const [large, cover, others] = await Promise.all([
    resize(photo, width, height),
    larger(mask),
    eachMark(marks, larger),
  ]);
  return { photo: large, mask: cover, faces: faces.map((face) => placedFace(face, by)), marks: others };
}

export const unitOf = ({ width, height }: Photo) => Math.sqrt(width * height) / 1000;

/** Smoothing would leave nothing of a face that is only some dozens of pixels wide. */
function keepSmallFaces(calm: Photo, own: Photo, faces: readonly Face[], unit: number, small: number): void {
  const { width: w, height: h } = calm;
  for (const { left, right, top, bottom } of faces) {
    const share = smooth(small, small * 0.45, (right - left) / unit);
    if (share === 0) continue;
    const [cx, cy, rx, ry] = [(left + right) / 2, (top + bottom) / 2, (right - left) * 0.6, (bottom - top) * 0.6];
    for (let y = Math.max(0, Math.ceil(cy - ry)); y < Math.min(h, cy + ry); y++) {
      for (let x = Math.max(0, Math.ceil(cx - rx)); x < Math.min(w, cx + rx); x++) {
        const near = share * smooth(1, 0.75, Math.hypot((x - cx) / rx, (y - cy) / ry));
        for (let at = (y * w + x) * 3; at < (y * w + x) * 3 + 3; at++)
          calm.data[at] = (calm.data[at] as number) * (1 - near) + (own.data[at] as number) * near;
      }
    }
  }
}

/** Whether a piece of cloth lies at the height of somebody's eyes: in a lens the sky is seen, which no skin looks like. */
function isLens(piece: readonly number[], width: number, faces: readonly Face[]): boolean {
  const middle = piece.reduce((sum, at) => sum + (at % width), 0) / piece.length;
  const row = piece.reduce((sum, at) => sum + Math.floor(at / width), 0) / piece.length;
  return faces.some(({ left, right, top, bottom }) => {
    const [wide, tall] = [right - left, bottom - top];
    const isBeside = middle > left - 0.25 * wide && middle < right + 0.25 * wide;
    return isBeside && row > top + 0.1 * tall && row < top + 0.7 * tall && piece.length < 0.25 * wide * tall;
  });
}

/** A speck of cloth within hair is a lock in the shade: as cloth, it would be a hole. */
function withoutHoles({ hair, skin, clothes }: Parts, { photo: { width }, faces }: People): Parts {
  const [whole, bare, left] = [hair.slice(), skin.slice(), clothes.slice()];
  const most = Math.max(0, ...faces.map((face) => (face.right - face.left) ** 2 * 0.04));
  const cloth = new Uint8Array(clothes.length).map((_, at) => Number((clothes[at] as number) > 0.4));
  for (const piece of pieces(cloth, width)) {
    if (isLens(piece, width, faces))
      for (const at of piece) {
        bare[at] = (bare[at] as number) + (left[at] as number);
        left[at] = 0;
      }
    if (piece.length > most) continue;
    let [locks, others] = [0, 0];
    for (const at of piece)
      for (const beside of [at - 1, at + 1, at - width, at + width]) {
        if (cloth[beside]) continue;
        if ((hair[beside] ?? 0) > 0.3) locks++;
        else others++;
      }
    if (locks < others) continue;
    for (const at of piece) {
      whole[at] = (whole[at] as number) + (left[at] as number);
      left[at] = 0;
    }
  }
  return { hair: whole, skin: bare, clothes: left };
}

/** Between brows and chin, well within the jaw. */
const jaw = [93, 58, 136, 149, 152, 378, 365, 288, 323];
const brows = [300, 334, 336, 107, 105, 70];

/** The net takes half a face for hair where some curls or their shadows lie on it. In few colours there would be no face left. */
async function withFaces({ hair, skin, clothes }: Parts, { photo, faces }: People): Promise<Parts> {
  if (!faces.length) return { hair, skin, clothes };
  const shapes = faces.map(({ points }) => {
    const [x, y] = points[1] as Point;
    const lower = jaw.map((at) => {
      const [u, v] = points[at] as Point;
      return `${x + (u - x) * 0.84},${y + (v - y) * 0.84}`;
    });
    return `<polygon points="${[...lower, ...brows.map((at) => (points[at] as Point).slice(0, 2).join())].join(' ')}"/>`;
  });
  // A fringe hangs down over the brows: a clear edge would cut it off there.
  const near = Math.max(photo.width / 400, faceWidth({ photo, faces }) / 16);
  const inner = soften(await drawnMask(shapes.join(''), photo), photo.width, photo.height, near);
  // A long beard is hair below the face: as skin, it would be a smooth brown neck.
  const beards = longBeards(photo, skin, faces);
  const veils = hair.map((value, at) => {
    const face = inner[at] as number;
    return value * face - (beards ? (beards[at] as number) * (skin[at] as number) * (1 - face) : 0);
  });
  return {
    hair: hair.map((value, at) => value - (veils[at] as number)),
    skin: skin.map((value, at) => value + (veils[at] as number)),
    clothes,
  };
}

interface DrawnParts extends Parts {
  /** A whole head that has no face from the front. It is told as skin. */
  head?: Mask;
}

async function withHead(parts: Parts, people: People): Promise<DrawnParts> {
  const head = await turnedHead(people);
  if (!head) return parts;
  const rest = (one: Mask) => one.map((value, at) => value * (1 - (head[at] as number)));
  const skin = rest(parts.skin).map((value, at) => value + (head[at] as number));
  return { hair: rest(parts.hair), skin, clothes: rest(parts.clothes), head };
}

/** From the side, the net takes a nose behind pale glasses for cloth: it would be one grey patch with them. */
async function withNoses(parts: Parts, { photo, faces }: People): Promise<Parts> {
  const sides = faces.flatMap(
    (face) =>
      profileOf(face)
        ?.half.map(([x, y]) => `${x},${y}`)
        .join(' ') ?? [],
  );
  if (!sides.length) return parts;
  const inside = await drawnMask(sides.map((points) => `<polygon points="${points}"/>`).join(''), photo);
  return {
    ...parts,
    skin: parts.skin.map((value, at) => value + (parts.clothes[at] as number) * (inside[at] as number)),
    clothes: parts.clothes.map((value, at) => value * (1 - (inside[at] as number))),
  };
}

/** Looks for hair, skin and heads that are turned away, as marks that go where people go. */
export async function marked<T extends People>(people: T): Promise<T> {
  const found = await withFaces(
    withoutHoles(withPaleCloth(await partsOf(people.photo, people.mask, people.faces), people), people),
    people,
  );
  const { hair, skin, head } = await withHead(await withNoses(found, people), people);
  return { ...people, marks: { hair, skin, ...(head && { head }) } };
}

/** Hair, skin and clothes, as they are in the photo, in the size of what is drawn from it. */
export async function partsIn(people: People, { photo: drawn }: People): Promise<DrawnParts> {
  const [size, count] = [people.photo, drawn.width * drawn.height];
  if (!people.mask.some((value) => value > 0.5)) {
    const none = new Float32Array(count);
    return { hair: none, skin: none, clothes: none };
  }
  const { mask, marks } = people.marks?.skin ? people : await marked(people);
  const large = async (one: Mask) =>
    drawn.width === size.width ? one.slice() : resizeMask(one, size, drawn.width, drawn.height);
  const [cover, hair, skin, head] = await Promise.all([
    large(mask),
    large(marks?.hair as Mask),
    large(marks?.skin as Mask),
    marks?.head && large(marks.head),
  ]);
  const clothes = cover;
  for (let at = 0; at < count; at++) {
    const all = cover[at] as number;
    const locks = Math.min(all, hair[at] as number);
    const bare = Math.min(all - locks, skin[at] as number);
    hair[at] = locks;
    skin[at] = bare;
    clothes[at] = all - locks - bare;
  }
  return { hair, skin, clothes, ...(head && { head }) };
}

export interface Manner {
  /** How many times as large the picture becomes. */
  finer?: number;
  /** How far colours may differ and still flow into each other, in bytes. */
  range?: number;
  rounds?: number;
  /** How much skin falls into planes of light, from 0 to 1. */
  planes?: number;
  /** Faces that are less wide keep some detail, in thousandths of the picture's size. */
  smallFace?: number;
}

export async function studyOf(
  people: People,
  { finer = 1, range = 13, rounds = 3, smallFace = 150 }: Manner = {},
): Promise<Study> {
  const { photo, faces } = people;
  const unit = unitOf(photo);
  const { photo: calm, flow } = calmed(photo, unit, range, rounds);
  keepSmallFaces(calm, photo, faces, unit, smallFace);
  if (finer === 1) return { ...people, photo: calm, flow, unit };
  const large = await scaled({ ...people, photo: calm }, finer);
  return { ...large, flow: flowOf(large.photo, 4 * unit * finer), unit: unit * finer };
}

/** Where heads are, the largest first; of those without a face, where one would be. */
export function headsOf({ photo: { width }, mask, faces }: People): readonly Box[] {
  if (faces.length) return faces;
  const top = Math.floor(mask.findIndex((value) => value > 0.5) / width);
  const tall = 0.16 * (Math.floor(mask.findLastIndex((value) => value > 0.5) / width) - top);
  let [left, right] = [width, 0];
  for (let at = Math.max(0, top * width); at < (top + tall) * width; at++) {
    if ((mask[at] as number) <= 0.5) continue;
    left = Math.min(left, at % width);
    right = Math.max(right, at % width);
  }
  return left < right ? [{ left, right, top, bottom: top + tall }] : [];
}

/** How wide the largest face is, or what takes its place where nobody is. */
export const faceWidth = ({ faces: [face], photo }: Pick<People, 'faces' | 'photo'>) =>
  face ? face.right - face.left : Math.min(photo.width, photo.height) * 0.35;

import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { isWithin, rings } from '../base/mesh.ts';
import type { Area, Mask, Photo } from '../base/photo.ts';
import { lightness, partOf, pieces, soften } from '../base/planes.ts';
import type { People } from './frame.ts';
import { type Colour, colourIn, eyeBesideWall, profileOf } from './glasses.ts';

/** Lenses darker than this part of what is behind them are sunglasses. */
const darkest = 0.8;
/** How much of a lens stays before the new place: it is glass, and no hole. */
const glass = 0.14;

/** How far a colour is from any that a wall can have through a lens: a little darker, or with a veil of light over it. */
function offWall(r: number, g: number, b: number, [x, y, z]: Colour): number {
  const share = Math.min(1, Math.max(darkest, (r * x + g * y + b * z) / (x * x + y * y + z * z + 1)));
  const tinted = Math.hypot(r - share * x, g - share * y, b - share * z);
  const [u, v, w] = [255 - x, 255 - y, 255 - z];
  const veil = Math.min(0.9, Math.max(0, ((r - x) * u + (g - y) * v + (b - z) * w) / (u * u + v * v + w * w + 1)));
  return Math.min(tinted, Math.hypot(r - x - veil * u, g - y - veil * v, b - z - veil * w));
}

const boxAround = ([x, y]: Point, far: number, { width, height }: Size): Area => {
  const [left, top] = [Math.max(0, Math.round(x - far)), Math.max(0, Math.round(y - far))];
  return {
    left,
    top,
    width: Math.min(width, Math.round(x + far)) - left,
    height: Math.min(height, Math.round(y + far)) - top,
  };
};

/** What a lens beside somebody's face shows of the old place, and how far each colour around it is off that. */
interface Lens {
  area: Area;
  seen: Mask;
  off: Mask;
}

/** Where the wall may be seen through a lens: around a place beside which the wall is, and outside somebody's face. */
function besideFace(
  photo: Photo,
  face: Face,
): { from: Point; wall: Point; cheek: number; own: Point[]; isProfile: boolean } | undefined {
  const { points, top, bottom } = face;
  const far = (bottom - top) * 0.3;
  const profile = profileOf(face);
  if (profile) {
    const [from, tip] = [points[6], points[4]] as [Point, Point];
    const { half, isRight } = profile;
    return {
      from,
      wall: [tip[0] + (isRight ? far : -far), from[1], 0],
      cheek: isRight ? 205 : 425,
      own: half,
      isProfile: true,
    };
  }
  const eye = eyeBesideWall(photo, face);
  if (!eye) return undefined;
  const { outer, inner, isRight } = eye;
  const out = far / Math.hypot(outer[0] - inner[0], outer[1] - inner[1]);
  const wall: Point = [outer[0] + (outer[0] - inner[0]) * out, outer[1] + (outer[1] - inner[1]) * out, 0];
  const own = rings.oval.map((at) => points[at] as Point);
  return { from: outer, wall, cheek: isRight ? 425 : 205, own, isProfile: false };
}

function lensOf({ photo, mask, marks }: People, face: Face): Lens | undefined {
  const place = besideFace(photo, face);
  if (!place) return undefined;
  const { from: outer, wall: beside, cheek, own, isProfile } = place;
  const { data, width } = photo;
  const tall = face.bottom - face.top;
  const wall = colourIn(photo, beside, tall * 0.4, (at) => (mask[at] as number) < 0.05);
  if (wall.count < tall * tall * 0.01 || wall.spread > 22 || lightness(wall.colour, 0) < 40) return undefined;
  const skin = colourIn(photo, face.points[cheek] as Point, tall * 0.06, () => true).colour;
  // Before a wall like skin, a brow can't be told from it.
  if (isProfile && Math.hypot(...skin.map((value, part) => value - (wall.colour[part] as number))) < 80)
    return undefined;
  const reach = tall * 0.3;
  const area = boxAround(outer, reach, photo);
  const light = Math.hypot(...wall.colour);
  const off = new Float32Array(area.width * area.height).fill(1);
  const through = new Uint8Array(off.length);
  for (let at = 0; at < off.length; at++) {
    const [x, y] = [(at % area.width) + area.left, Math.floor(at / area.width) + area.top];
    if (Math.hypot(x - outer[0], y - outer[1]) > reach || isWithin(own, x, y)) continue;
    const from = y * width + x;
    const [r, g, b] = [data[from * 3] as number, data[from * 3 + 1] as number, data[from * 3 + 2] as number];
    const far = offWall(r, g, b, wall.colour) / light;
    // A lens mirrors a window: no skin is as pale.
    const isPale = g > skin[1] + 15 && b > skin[2] + 30;
    // Of the frame of a small profile, only specks would be left.
    if (isProfile && tall < 100 && r + g + b < 0.9 * (skin[0] + skin[1] + skin[2])) {
      off[at] = 0;
      continue;
    }
    if (!isPale && far * light > Math.hypot(r - skin[0], g - skin[1], b - skin[2]) * 0.7) continue;
    off[at] = isPale ? Math.min(far, 0.16) : far;
    if ((far < 0.12 || (isPale && isProfile)) && (mask[from] as number) > 0.3) through[at] = 1;
  }
  const seen = new Float32Array(off.length);
  const locks = marks?.locks && partOf(marks.locks, width, area);
  for (const piece of pieces(through, area.width)) {
    // Grey hair before a grey wall is no lens.
    const hair = locks ? piece.reduce((sum, at) => sum + (locks[at] as number), 0) : 0;
    if (piece.length < tall * tall * 0.004 || hair > piece.length * 0.35) continue;
    for (const at of piece) seen[at] = 1;
  }
  return seen.includes(1) ? { area, seen, off } : undefined;
}

/**
 * People behind whose glasses the new place shows: what a clear lens beside the cheek has of the old one would be a plate before the
 * eye. Its frame stays.
 */
export function withClearLenses(people: People): People {
  const { photo, mask, faces, marks } = people;
  let open: Mask | undefined;
  const fine = new Float32Array(mask.length);
  for (const face of faces) {
    const lens = lensOf(people, face);
    if (!lens) continue;
    open ??= mask.slice();
    const { area, seen, off } = lens;
    const tall = face.bottom - face.top;
    const near = soften(seen, area.width, area.height, Math.max(1.5, tall / 40));
    const within = soften(seen, area.width, area.height, Math.max(2, tall / 18));
    for (let at = 0; at < off.length; at++) {
      const share = smooth(0.03, 0.2, near[at] as number);
      if (!share) continue;
      const to = (Math.floor(at / area.width) + area.top) * photo.width + (at % area.width) + area.left;
      // What lies in the middle of a lens is a glint, or the earpiece behind it.
      const frame = smooth(0.06, 0.5, off[at] as number) * smooth(0.6, 0.45, within[at] as number);
      open[to] = Math.min(open[to] as number, 1 - share * (1 - Math.max(glass, frame)));
      // Frames are as thin as hairs.
      fine[to] = share;
    }
  }
  return open ? { ...people, mask: open, marks: { ...marks, fine } } : people;
}

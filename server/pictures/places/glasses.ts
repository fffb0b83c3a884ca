import type { Face, Point } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, middleOf } from '../base/planes.ts';

export type Colour = readonly [number, number, number];

/** Shadows and wrinkles between eyes are paler lines. */
const leastBridge = 0.4;
/** Behind sunglasses less contrast is left of an eye. */
const leastSeen = 0.2;
/** Smaller faces have glasses of a few pixels. */
const smallest = 60;

/** The middle colour of what `takes` within a square, and how much it differs there. */
export function colourIn(
  { data, width, height }: Photo,
  [cx, cy]: readonly number[],
  far: number,
  takes: (at: number) => boolean,
): { colour: Colour; spread: number; count: number } {
  const [x, y] = [cx as number, cy as number];
  let [r, g, b, square, count] = [0, 0, 0, 0, 0];
  for (let v = Math.max(0, Math.round(y - far)); v < Math.min(height, y + far); v++)
    for (let u = Math.max(0, Math.round(x - far)); u < Math.min(width, x + far); u++) {
      const at = v * width + u;
      if (!takes(at)) continue;
      const light = lightness(data, at * 3);
      r += data[at * 3] as number;
      g += data[at * 3 + 1] as number;
      b += data[at * 3 + 2] as number;
      square += light * light;
      count++;
    }
  const by = 1 / Math.max(1, count);
  const light = (0.299 * r + 0.587 * g + 0.114 * b) * by;
  return { colour: [r * by, g * by, b * by], spread: Math.sqrt(Math.max(0, square * by - light * light)), count };
}

/** How much light and dark there is where an eye has to be: behind sunglasses it is hardly seen. */
const contrastOf = (photo: Photo, from: Point, to: Point) => {
  const { colour, spread } = colourIn(
    photo,
    [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2],
    Math.hypot(from[0] - to[0], from[1] - to[1]) / 2,
    () => true,
  );
  return spread / Math.max(1, lightness(colour, 0));
};

/** How dark a line crosses the nose between the eyes, as the bridge of glasses does, beside the skin above and below it. */
function bridgeOf({ data, width, height }: Photo, { points, top, bottom }: Face): number {
  const tall = bottom - top;
  const [from, to] = [points[9], points[195]] as [Point, Point];
  const [across, down] = [to[0] - from[0], to[1] - from[1]];
  const length = Math.round(Math.hypot(across, down));
  const near = Math.max(2, Math.round(tall / 20));
  const lines = [-0.015, 0, 0.015].map((aside) => {
    const row = Array.from({ length: length + 1 }, (_, at) => {
      const x = Math.round(from[0] + (across * at - down * aside * tall) / length);
      const y = Math.round(from[1] + (down * at + across * aside * tall) / length);
      return lightness(data, (Math.min(height - 1, Math.max(0, y)) * width + Math.min(width - 1, Math.max(0, x))) * 3);
    });
    const dips = row.slice(near, -near).map((light, at) => {
      const above = Math.max(...row.slice(at, at + near));
      const below = Math.max(...row.slice(at + near + 1, at + 2 * near + 1));
      return 1 - light / Math.max(1, Math.min(above, below));
    });
    return Math.max(0, ...dips);
  });
  return middleOf(lines);
}

/** Where a nose lies between the eyes, from 0 to 1. */
function noseOf({ points }: Face): number {
  const [[x, y], [u, v], [a, b]] = [33, 263, 168].map((at) => points[at] as Point) as [Point, Point, Point];
  return ((a - x) * (u - x) + (b - y) * (v - y)) / ((u - x) ** 2 + (v - y) ** 2);
}

/** On which side a head is turned so far that a lens reaches beyond the cheek. Of a profile the mesh only guesses half. */
function sideOf(face: Face): 'left' | 'right' | undefined {
  const nose = noseOf(face);
  if (nose > 0.2 && nose < 0.43) return 'left';
  if (nose > 0.57 && nose < 0.8) return 'right';
  return undefined;
}

/** The back of the nose, from between the brows to the chin. */
const ridge = [8, 168, 6, 197, 195, 5, 4, 1, 2, 164, 0, 17, 152];
/** Smaller profiles are a few pixels. */
const smallestProfile = 40;

/** What of a face is seen from the side, with all above the brows, and whether it looks to the right. */
export function profileOf(face: Face): { half: Point[]; isRight: boolean } | undefined {
  const nose = noseOf(face);
  if (face.bottom - face.top < smallestProfile || (nose > 0.17 && nose < 0.83)) return undefined;
  const isRight = nose > 0.5;
  const chin = rings.oval.indexOf(152);
  const cheek = isRight ? rings.oval.slice(chin + 1) : rings.oval.slice(1, chin).reverse();
  // The mesh ends before the forehead does, which falls back to the bridge of the nose.
  const [[x, y], [u, v]] = [face.points[10], face.points[8]] as [Point, Point];
  const [out, down] = isRight ? [v - y, x - u] : [y - v, u - x];
  const forehead: Point[] = [
    [x, y, 0],
    [x + out, y + down, 0],
    [(x + u) / 2 + out, (y + v) / 2 + down, 0],
  ];
  // Of a small nose, the mesh has a little less than there is.
  const outline = ridge.map((at): Point => {
    const [a, b] = face.points[at] as Point;
    return [a + out * 0.12, b + down * 0.12, 0];
  });
  return { half: [...forehead, ...outline, ...cheek.map((at) => face.points[at] as Point)], isRight };
}

/** The corners of an eye behind whose glasses the wall is seen beside the cheek, the outer one first. */
export function eyeBesideWall(photo: Photo, face: Face): { outer: Point; inner: Point; isRight: boolean } | undefined {
  const side = face.bottom - face.top < smallest ? undefined : sideOf(face);
  if (!side || bridgeOf(photo, face) < leastBridge) return undefined;
  const isRight = side === 'right';
  const [left, leftInner, right, rightInner] = [33, 133, 263, 362].map((at) => face.points[at] as Point) as [
    Point,
    Point,
    Point,
    Point,
  ];
  // The other eye is seen from the front.
  const contrast = isRight ? contrastOf(photo, left, leftInner) : contrastOf(photo, right, rightInner);
  if (contrast < leastSeen) return undefined;
  return isRight ? { outer: right, inner: left, isRight } : { outer: left, inner: right, isRight };
}

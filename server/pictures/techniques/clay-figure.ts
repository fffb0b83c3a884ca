import { clamp } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { crop, type Photo, resize } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { mostTurned, turned } from '../tools/faces/face.ts';

const mid = (a: Point, b: Point, share = 0.5): Point => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];
const far = (a: Point, b: Point) => Math.hypot(a[0] - b[0], a[1] - b[1]);
const middle = <T>(values: readonly T[], by: (value: T) => number): T =>
  [...values].sort((a, b) => by(a) - by(b))[values.length >> 1] as T;

export type Rgb = readonly [number, number, number];
const css = (colour: Rgb, by = 1) => `rgb(${colour.map((value) => Math.round(clamp(value * by, 0, 255))).join()})`;

/** What a face has that its owner would miss. */
interface Own {
  glasses: boolean;
  /** Glasses that hide the eyes. */
  shades: boolean;
  moustache: Rgb | undefined;
  beard: boolean;
  brow: Rgb;
  /** Only where they are painted. */
  lips: Rgb | undefined;
}

/** How wide a face is made to look at it: so each is as soft as the others. */
const viewed = 90;

async function ownOf(photo: Photo, face: Face): Promise<Own> {
  const left = Math.round(clamp(face.left, 0, photo.width - 2));
  const top = Math.round(clamp(face.top, 0, photo.height - 2));
  const width = Math.max(1, Math.round(Math.min(face.right, photo.width) - left));
  const height = Math.max(1, Math.round(Math.min(face.bottom, photo.height) - top));
  const scale = viewed / (face.right - face.left);
  const near = await resize(await crop(photo, { left, top, width, height }), width * scale, height * scale);
  const colour = ([x, y]: Point): Rgb => {
    const column = Math.round(clamp((x - left) * scale, 0, near.width - 1));
    const at = (Math.round(clamp((y - top) * scale, 0, near.height - 1)) * near.width + column) * 3;
    return [near.data[at] as number, near.data[at + 1] as number, near.data[at + 2] as number];
  };
  const light = (one: Rgb) => lightness(one, 0);
  /** Neither the lightest nor the darkest of some points. */
  const usual = (places: readonly number[]) =>
    middle(
      places.map((place) => colour(face.points[place] as Point)),
      light,
    );

  const seen = usual([50, 280, 205, 425, 101, 330]);
  const cheek = light(seen);
  const aboveLip = usual([164, 167, 393, 165, 391, 92, 322]);
  const lips = usual([0, 37, 267, 17, 84, 314, 405, 181]);
  const hasMoustache = light(aboveLip) < cheek * 0.62;
  // Glasses cross the ridge of the nose as a line that is darker than what lies above and below.
  const ridge = Array.from({ length: 26 }, (_, step) =>
    light(colour(mid(face.points[8] as Point, face.points[195] as Point, step / 25))),
  );
  const isLine = (value: number, at: number) =>
    value < 0.6 * Math.min(Math.max(...ridge.slice(0, at)), Math.max(...ridge.slice(at + 1)));
  // Eyes in the shade of brows still have a lid that shines.
  const isDark = (places: readonly number[]) => {
    const lights = places.map((place) => light(colour(face.points[place] as Point))).sort((a, b) => a - b);
    return (lights.at(3) ?? 0) < cheek * 0.36 && (lights.at(-2) ?? 0) < cheek * 0.55;
  };
  return {
    shades: isDark([159, 145, 27, 23, 230, 22, 110]) && isDark([386, 374, 257, 253, 450, 252, 339]),
    glasses: ridge.some(isLine),
    moustache: hasMoustache ? aboveLip : undefined,
    beard: hasMoustache && light(usual([199, 200, 175, 176, 400, 18, 83, 313])) < cheek * 0.58,
    // One of them is often in the light.
    brow: [usual([63, 105, 52, 53]), usual([293, 334, 282, 283])].sort((a, b) => light(a) - light(b))[0] as Rgb,
    lips: lips[1] / lips[0] < Math.min(0.5, (0.74 * seen[1]) / seen[0]) ? lips : undefined,
  };
}

/**
 * A face as one makes it of clay: beads for eyes, rolls for brows, a ball for the nose. Each lies where the photo has it.
 * What photos have of eyes and lips looks like a mask on clay, and small faces have too little of it.
 */
export async function figureFace(photo: Photo, face: Face, skin: Rgb): Promise<string> {
  const at = (place: number) => face.points[place] as Point;
  const tall = far(at(10), at(152));
  const wide = tall * 0.76;
  const tilt = (face.roll * 180) / Math.PI;
  const [down, across]: [Point, Point] = [
    [-Math.sin(face.roll), Math.cos(face.roll), 0],
    [Math.cos(face.roll), Math.sin(face.roll), 0],
  ];
  const moved = ([x, y, z]: Point, right: number, below: number): Point => [
    x + (across[0] * right + down[0] * below) * wide,
    y + (across[1] * right + down[1] * below) * wide,
    z,
  ];
  const p = ([x, y]: Point) => `${x.toFixed(1)} ${y.toFixed(1)}`;
  const line = (path: string, colour: string, thick: number) =>
    `<path d="${path}" fill="none" stroke="${colour}" stroke-width="${(thick * wide).toFixed(1)}" stroke-linecap="round" stroke-linejoin="round"/>`;
  const ball = (centre: Point, rx: number, ry: number, fill: string, more = '') =>
    `<ellipse transform="translate(${p(centre)}) rotate(${tilt.toFixed(1)})" rx="${(rx * wide).toFixed(1)}" ry="${(ry * wide).toFixed(1)}" fill="${fill}" ${more}/>`;

  const own = await ownOf(photo, face);
  const corners = [
    [33, 133, 159, 145],
    [263, 362, 386, 374],
  ] as const;
  const widths = corners.map(([a, b]) => far(at(a), at(b)));
  const isAside = turned(face) > mostTurned;
  const isSeen = (side: number) => !isAside || (widths[side] as number) > (widths[1 - side] as number);
  const open = Math.max(...corners.map(([, , a, b], side) => far(at(a), at(b)) / (widths[side] as number)));

  const eyes = corners.map(([outer, inner], side) => {
    if (!isSeen(side) || own.shades) return '';
    const centre = mid(at(outer), at(inner));
    const narrow = clamp((widths[side] as number) / wide / 0.2, 0.6, 1);
    // Who laughs has eyes like bows.
    if (open < 0.2) {
      const [from, to, top] = [moved(centre, -0.075, 0.02), moved(centre, 0.075, 0.02), moved(centre, 0, -0.075)];
      return line(`M${p(from)}Q${p(top)} ${p(to)}`, '#2b2024', 0.034);
    }
    return (
      ball(centre, 0.066 * narrow, 0.09, '#2b2024') +
      ball(moved(centre, -0.02 * narrow, -0.036), 0.02, 0.024, '#ffffff')
    );
  });
  const brows = [
    [46, 52, 55],
    [276, 282, 285],
  ].map((places, side) => {
    if (!isSeen(side)) return '';
    const [outer, top, inner] = places.map((place) => moved(at(place), 0, -0.05)) as [Point, Point, Point];
    // The shade beside a nose pulls brows down, and a figure then looks angry.
    const fall = ((inner[0] - outer[0]) * down[0] + (inner[1] - outer[1]) * down[1]) / wide;
    const end = moved(inner, 0, -Math.max(0, fall + 0.015));
    return line(`M${p(outer)}Q${p(moved(top, 0, -0.03))} ${p(end)}`, css(own.brow, 0.6), 0.042);
  });

  const [left, right, upper, lower] = [at(61), at(291), at(13), at(14)];
  const isOpen = far(upper, lower) > far(left, right) * 0.1;
  const [from, to] = [moved(left, 0, -0.012), moved(right, 0, -0.012)];
  const centre = mid(from, to);
  const deep = clamp(far(centre, lower) / wide, 0.06, 0.3);
  const bow = (below: number) => `M${p(from)}Q${p(moved(centre, 0, below * 2))} ${p(to)}`;
  const painted = own.moustache ? undefined : own.lips;
  // In a beard, a mouth without lips would be a hole.
  const red = own.beard ? '#c46a5e' : painted && css([painted[0] * 1.05, painted[1] * 0.8, painted[2] * 0.85]);
  const near = moved(isSeen(0) ? left : right, 0, -0.02);
  const mouth = isAside
    ? line(`M${p(near)}Q${p(moved(mid(near, upper, 0.4), 0, 0.05))} ${p(upper)}`, '#5c2a2c', 0.034)
    : isOpen
      ? `<path d="${bow(0.025)}Q${p(moved(centre, 0, deep * 2))} ${p(from)}Z" fill="#7c2b33" stroke="${red ?? '#7c2b33'}" stroke-linejoin="round" stroke-width="${(red ? 0.06 : 0.02) * wide}"/>` +
        `<path d="${bow(0.028)}Q${p(moved(centre, 0, deep * 1.25))} ${p(from)}Z" fill="#fffaf2"/>`
      : (red ? line(bow(0.06), red, 0.07) : '') + line(bow(0.06), '#5c2a2c', red ? 0.014 : 0.034);

  // From the side, the outline has the nose.
  const nose = isAside ? '' : ball(at(4), 0.105, 0.088, css([skin[0] * 1.12, skin[1] * 0.95, skin[2] * 0.92]));
  const hair = isAside
    ? undefined
    : own.moustache && css(own.moustache.map((part) => 26 + part * 0.75) as unknown as Rgb);
  const jaw = rings.oval.slice(10, 27);
  const beard =
    own.beard && hair
      ? `<path d="M${jaw.map((place) => p(at(place))).join('L')}Q${p(moved(left, -0.1, 0.02))} ${p(at(164))}Q${p(moved(right, 0.1, 0.02))} ${p(at(jaw[0] as number))}Z" fill="${hair}"/>`
      : '';
  const under = mid(at(2), at(0), 0.6);
  const moustache = hair
    ? line(`M${p(moved(left, -0.05, -0.06))}Q${p(moved(under, -0.14, 0.02))} ${p(under)}`, hair, 0.085) +
      line(`M${p(moved(right, 0.05, -0.06))}Q${p(moved(under, 0.14, 0.02))} ${p(under)}`, hair, 0.085)
    : '';
  const rims = corners.map(([outer, inner]) => mid(at(outer), at(inner)));
  const frame = `stroke="#2f2529" stroke-width="${(0.026 * wide).toFixed(1)}"`;
  const glasses =
    (own.glasses || own.shades) && !isAside
      ? rims.map((one) => ball(moved(one, 0, 0.015), 0.19, 0.165, own.shades ? '#2b2430' : 'none', frame)).join('') +
        line(`M${p(moved(rims[0] as Point, 0.19, 0))}L${p(moved(rims[1] as Point, -0.19, 0))}`, '#2f2529', 0.026)
      : '';
  return [beard, ...brows, ...eyes, mouth, moustache, nose, glasses].join('');
}

/** The part of a face that is skin whatever the photo has there: eyes, lips, a beard, glasses. */
export function bareFace({ points, left, right, top, bottom }: Face): string {
  const [cx, cy] = [(left + right) / 2, (top + bottom) / 2];
  const sides = rings.oval.slice(8, 29).map((place): Point => {
    const [x, y, z] = points[place] as Point;
    return [cx + (x - cx) * 0.96, cy + (y - cy) * 0.98, z];
  });
  const above = [70, 63, 105, 66, 107, 336, 296, 334, 293, 300].map((place) => points[place] as Point);
  return `<polygon points="${[...sides, ...above].map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ')}"/>`;
}

/** All of a face up to the hair: it stands out from the neck. */
export const wholeHead = (face: Face): string => `<polygon points="${polygon(face, rings.oval)}"/>`;

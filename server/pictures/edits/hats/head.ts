import type { Face, Point } from '../../base/faces.ts';

/** To the right as the photo shows it, up, and towards whoever looks. */
export type Vector = readonly [right: number, up: number, ahead: number];

export const minus = (a: Vector, b: Vector): Vector => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
export const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
export const times = (a: Vector, by: number): Vector => [a[0] * by, a[1] * by, a[2] * by];
export const unit = (a: Vector): Vector => times(a, 1 / (Math.hypot(...a) || 1));
export const cross = (a: Vector, b: Vector): Vector => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];

/** A usual head in centimetres, from between the ears at the height of the cheekbones; some points of the mesh. */
const usual: readonly (readonly [at: number, x: number, y: number, z: number])[] = [
  [10, 0, 8.26, 4.48],
  [151, 0, 6.5, 5.1],
  [168, 0, 3.27, 5.24],
  [33, -4.45, 2.66, 3.17],
  [263, 4.45, 2.66, 3.17],
  [234, -7.66, 0.67, -2.44],
  [454, 7.66, 0.67, -2.44],
  [61, -2.46, -4.34, 4.28],
  [291, 2.46, -4.34, 4.28],
];
/** From ear to ear, and from the hairline to the chin. */
const [wide, tall] = [15.32, 17.67];

/** The skull with short hair: its middle and its half sizes. */
export const skull = { middle: [0, 3.4, -4.3], half: [7.9, 9.6, 10.1] } as const;

/** How somebody holds their head in a photo. */
export interface Head {
  /** Pixels of a centimetre. */
  scale: number;
  /** Where the middle of the head lies in the photo. */
  x: number;
  y: number;
  /** The head's own directions, as the photo sees them. */
  axes: readonly [Vector, Vector, Vector];
  /** How far away the camera is, in centimetres. */
  far: number;
}

const placeOf = ([x, y, z]: Point): Vector => [x, -y, -z];

export function headOf({ points }: Face, longest: number): Head {
  const at = (index: number) => placeOf(points[index] as Point);
  const pairs = [
    [234, 454],
    [33, 263],
    [127, 356],
    [61, 291],
  ] as const;
  const across = pairs.map(([left, right]) => minus(at(right), at(left)));
  const right = unit([0, 1, 2].map((part) => across.reduce((sum, one) => sum + (one[part] as number), 0)) as never);
  const along = minus(at(10), at(152));
  const up = unit(minus(along, times(right, dot(along, right))));
  const ahead = cross(right, up);
  // An open mouth makes a face longer.
  const scale = (0.65 * Math.hypot(...(across[0] as Vector))) / wide + (0.35 * Math.hypot(...along)) / (tall * 1.02);
  let [x, y] = [0, 0];
  for (const [index, a, b, c] of usual) {
    const [px, py] = at(index);
    x += px - scale * (right[0] * a + up[0] * b + ahead[0] * c);
    y += py - scale * (right[1] * a + up[1] * b + ahead[1] * c);
  }
  const far = Math.max(45, (1.5 * longest) / scale);
  return { scale, x: x / usual.length, y: -y / usual.length, axes: [right, up, ahead], far };
}

/** Where a place on a head is seen, and how near it is. */
export function seenAt({ scale, x, y, axes: [right, up, ahead], far }: Head, [a, b, c]: Vector): Vector {
  const near = right[2] * a + up[2] * b + ahead[2] * c;
  const size = (scale * far) / (far - near);
  return [
    x + size * (right[0] * a + up[0] * b + ahead[0] * c),
    y - size * (right[1] * a + up[1] * b + ahead[1] * c),
    near,
  ];
}

/**
 * The front of a round shape around the middle of a head, where a pixel of the photo shows it: on the head, and how near that is.
 * Beside it, the nearest place in its middle.
 */
export function frontAt(head: Head, px: number, py: number, half: Vector, into: Float32Array): void {
  const { scale, x, y, axes, far } = head;
  const [xx, xy, xz] = axes[0];
  const [yx, yy, yz] = axes[1];
  const [zx, zy, zz] = axes[2];
  let near = 0;
  // What is near seems larger.
  for (let round = 0; round < 2; round++) {
    const size = (far - near) / far / scale;
    const [right, up] = [(px - x) * size, (y - py) * size];
    const [a, b, c] = [xx * right + xy * up, yx * right + yy * up, zx * right + zy * up];
    const [dx, dy, dz] = [xz / half[0], yz / half[1], zz / half[2]];
    const [ox, oy, oz] = [a / half[0], (b - 0.6) / half[1], (c - skull.middle[2]) / half[2]];
    const along = dx * dx + dy * dy + dz * dz;
    const both = ox * dx + oy * dy + oz * dz;
    const root = Math.max(0, both * both - along * (ox * ox + oy * oy + oz * oz - 1));
    near = (Math.sqrt(root) - both) / along;
    into[0] = a + xz * near;
    into[1] = b + yz * near;
    into[2] = c + zz * near;
  }
  into[3] = near;
}

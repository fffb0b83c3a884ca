import type { GraphModel } from '@tensorflow/tfjs-converter';
import { type Tensor, tidy } from '@tensorflow/tfjs-core';
import type { Point } from '../detection';
import type { Rect } from '../window';
import { squareTensor } from './tensors';

type Point3 = [x: number, y: number, z: number];

/** A square of the picture, turned around its middle. */
interface View {
  x: number;
  y: number;
  side: number;
  angle: number;
}

interface MeasuredFace {
  score: number;
  /** 468 places in the picture, in the usual order of such meshes. */
  points: Point3[];
  /** How far the head is tilted to its side. */
  roll: number;
}

/** Where some points stand in the mesh; of each pair, first the one on the picture's left. */
const leftEye = [33, 133] as const;
const rightEye = [362, 263] as const;
const nose = 1;
const mouth = [61, 291] as const;
const ears = [234, 454] as const;
const foreheadAndChin = [10, 152] as const;

const at = (points: readonly Point3[], place: number) => points[place] as Point3;
const between = ([ax, ay]: Point3, [bx, by]: Point3): Point => [(ax + bx) / 2, (ay + by) / 2];

function squareAround({ left, top, right, bottom }: Rect, growth: number, angle: number): View {
  const side = Math.max(right - left, bottom - top) * growth;
  return { x: (left + right) / 2, y: (top + bottom) / 2, side, angle };
}

function boundsOf(points: readonly Point3[]): Rect {
  const xs = points.map(([x]) => x);
  const ys = points.map(([, y]) => y);
  return { left: Math.min(...xs), top: Math.min(...ys), right: Math.max(...xs), bottom: Math.max(...ys) };
}

/** Shows a view to a model and gives the model's points as places in the picture, and its score if it has one. */
function look(model: GraphModel, picture: ImageBitmap, modelSide: number, view: View, isMirrored = false) {
  const scale = modelSide / view.side;
  const flip = isMirrored ? -1 : 1;
  const outputs = tidy(() => {
    const input = squareTensor(modelSide, [1 / 255, 0], (canvas) => {
      canvas.translate(modelSide / 2, modelSide / 2);
      canvas.scale(flip * scale, scale);
      canvas.rotate(-view.angle);
      canvas.translate(-view.x, -view.y);
      canvas.drawImage(picture, 0, 0);
    });
    const tensors = [model.execute(input)].flat() as Tensor[];
    return tensors.map((tensor) => tensor.dataSync<'float32'>());
  });
  const [values = new Float32Array()] = outputs.toSorted((a, b) => b.length - a.length);
  const [cos, sin] = [Math.cos(view.angle), Math.sin(view.angle)];
  const points: Point3[] = [];
  for (let place = 0; place < values.length; place += 3) {
    const [x = 0, y = 0, z = 0] = values.subarray(place, place + 3);
    const across = (flip * (x - modelSide / 2)) / scale;
    const down = (y - modelSide / 2) / scale;
    points.push([view.x + across * cos - down * sin, view.y + across * sin + down * cos, z / scale]);
  }
  return { points, score: outputs.find(({ length }) => length === 1)?.[0] ?? 0 };
}

/** Measures the face in a box. The first look has to hold the whole head, so it needs a box that has grown. */
export function measureFace(model: GraphModel, picture: ImageBitmap, face: Rect, growth: number): MeasuredFace {
  const { points } = look(model, picture, 192, squareAround(face, growth, 0));
  const [[left, top], [right, bottom]] = [at(points, leftEye[0]), at(points, rightEye[1])];
  const roll = Math.atan2(bottom - top, right - left);
  // The second look is closer and upright, which is what the model knows best.
  return { ...look(model, picture, 192, squareAround(boundsOf(points), 1.35, roll)), roll };
}

/** The middles of the eyes, the tip of the nose and the corners of the mouth. */
export function keyPoints({ points }: MeasuredFace): Point[] {
  const [eyes, others] = [
    [leftEye, rightEye],
    [nose, ...mouth],
  ];
  return [
    ...eyes.map(([a, b]) => between(at(points, a), at(points, b))),
    ...others.map((place): Point => [at(points, place)[0], at(points, place)[1]]),
  ];
}

/** The ten points of both irises; the first of each five is the middle. */
export function irisPoints(model: GraphModel, picture: ImageBitmap, { points, roll }: MeasuredFace): Point[] {
  return [leftEye, rightEye].flatMap((eye, side) => {
    const [a, b] = [at(points, eye[0]), at(points, eye[1])];
    const [x, y] = between(a, b);
    const view = { x, y, side: Math.hypot(a[0] - b[0], a[1] - b[1]) * 2.3, angle: roll };
    // The model knows one eye only, with the outline of 71 points before the iris.
    const { points: found } = look(model, picture, 64, view, side === 1);
    return found.slice(71).map(([px, py]): Point => [px, py]);
  });
}

/** How far the line between two points of the mesh leans out of the picture. */
function lean({ points }: MeasuredFace, [from, to]: readonly [number, number]): number {
  const [[ax, ay, az], [bx, by, bz]] = [at(points, from), at(points, to)];
  return Math.atan2(bz - az, Math.hypot(bx - ax, by - ay));
}
export const yawOf = (face: MeasuredFace): number => lean(face, ears);
export const pitchOf = (face: MeasuredFace): number => lean(face, foreheadAndChin);

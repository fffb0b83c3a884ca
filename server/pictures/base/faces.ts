import { smooth } from '../../art/kit/color.ts';
import type { Photo } from './photo.ts';
import { ask, look, outputOf, type View } from './vision.ts';

export type Point = [x: number, y: number, z: number];
export interface Face {
  /** From 0 to 1, of the mesh: cups and cats have little. */
  score: number;
  /** 468 places in the photo, in the usual order of such meshes; a higher z is farther away. */
  points: Point[];
  /** How far the head is tilted to its side, in radians. */
  roll: number;
  left: number;
  top: number;
  right: number;
  bottom: number;
}

const side = 256;
/** The face finder answers for every cell of two grids, several times for each. */
const grids = [
  { answers: 512, cell: 16, perCell: 2 },
  { answers: 384, cell: 32, perCell: 6 },
];

interface Box extends View {
  score: number;
}

async function candidates(photo: Photo, view: View): Promise<Box[]> {
  const outputs = await ask('blazeface', side, look(photo, view, side), [1 / 127.5, -1]);
  const scale = view.width / side;
  return grids.flatMap(({ answers, cell, perCell }) => {
    const scores = outputOf(outputs, answers);
    const boxes = outputOf(outputs, answers * 16);
    return [...scores].flatMap((value, answer): Box[] => {
      const score = 1 / (1 + Math.exp(-value));
      if (score < 0.45) return [];
      const place = Math.floor(answer / perCell);
      const [dx, dy, w, h] = boxes.subarray(answer * 16) as unknown as [number, number, number, number];
      const x = view.x + (((place % (side / cell)) + 0.5) * cell + dx - side / 2) * scale;
      const y = view.y + ((Math.floor(place / (side / cell)) + 0.5) * cell + dy - side / 2) * scale;
      return [{ x, y, width: w * scale, height: h * scale, score }];
    });
  });
}

/** Keeps the surest of several answers for one face. */
function withoutDoubles<T extends Box>(found: T[]): T[] {
  const kept: T[] = [];
  for (const one of [...found].sort((a, b) => b.score - a.score))
    if (!kept.some((other) => Math.hypot(one.x - other.x, one.y - other.y) < 0.5 * Math.max(one.width, other.width)))
      kept.push(one);
  return kept;
}

async function mesh(photo: Photo, view: View): Promise<{ score: number; points: Point[] }> {
  const outputs = await ask('facemesh', 192, look(photo, view, 192));
  const values = outputOf(outputs, 1404);
  const scale = view.width / 192;
  const [cos, sin] = [Math.cos(view.angle ?? 0), Math.sin(view.angle ?? 0)];
  const points = Array.from({ length: 468 }, (_, at): Point => {
    const [x, y] = [((values[at * 3] as number) - 96) * scale, ((values[at * 3 + 1] as number) - 96) * scale];
    return [view.x + x * cos - y * sin, view.y + x * sin + y * cos, (values[at * 3 + 2] as number) * scale];
  });
  return { points, score: outputOf(outputs, 1)[0] ?? 0 };
}

const boundsOf = (points: Point[]) => {
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)];
  return { left: Math.min(...xs), top: Math.min(...ys), right: Math.max(...xs), bottom: Math.max(...ys) };
};

/** A look that is closer and upright, which is what the mesh knows best. `room` is how much of the photo it sees, in faces. */
function lookClosely(
  photo: Photo,
  { left, top, right, bottom }: ReturnType<typeof boundsOf>,
  roll: number,
  room = 1.35,
) {
  const close = Math.max(right - left, bottom - top) * room;
  return mesh(photo, { x: (left + right) / 2, y: (top + bottom) / 2, width: close, height: close, angle: roll });
}

const rollOf = (points: Point[]) => {
  const [from, to] = [points[33] as Point, points[263] as Point];
  return Math.atan2(to[1] - from[1], to[0] - from[0]);
};

/** Heads that are tilted by more are looked at again until no look finds more than so much, in radians. */
const [strongly, mostTilted] = [0.3, 0.08];

/** So close, the mesh has laughing and turned mouths too high: their lower lip lay on the teeth. With more room it finds them. */
async function withMouth(photo: Photo, face: Face): Promise<Face> {
  const { points } = await lookClosely(photo, face, face.roll, 1.7);
  const [[a, b], [c, d], [x, y]] = [61, 291, 14].map((at) => points[at] as Point) as [Point, Point, Point];
  const wide = Math.max(Math.hypot(c - a, d - b), 0.3 * (face.right - face.left));
  return {
    ...face,
    points: face.points.map((own, at): Point => {
      const found = points[at] as Point;
      const share = smooth(1.1, 0.65, Math.hypot(found[0] - x, found[1] - y) / wide);
      return [0, 1, 2].map((axis) => {
        const from = own[axis] as number;
        return from + ((found[axis] as number) - from) * share;
      }) as Point;
    }),
  };
}

/** Drawn heads are rounder than real ones: they need a wider first look. */
async function measure(photo: Photo, box: Box): Promise<Face> {
  let best: Face = { score: -1, points: [], roll: 0, left: 0, top: 0, right: 0, bottom: 0 };
  for (const growth of [1.5, 1.9, 2.2]) {
    const wide = Math.max(box.width, box.height) * growth;
    const first = await mesh(photo, { ...box, width: wide, height: wide });
    let roll = rollOf(first.points);
    let second = await lookClosely(photo, boundsOf(first.points), roll);
    // Of a strongly tilted head, the first look only sees some of the tilt.
    for (let more = 3; more; more--) {
      const seen = rollOf(second.points);
      if (Math.abs(seen) < strongly || Math.abs(seen - roll) < mostTilted) break;
      roll = seen;
      second = await lookClosely(photo, boundsOf(second.points), roll);
    }
    if (second.score > best.score) best = { ...second, roll, ...boundsOf(second.points) };
    if (best.score > 0.8) break;
  }
  return best.score > 0.5 ? withMouth(photo, best) : best;
}

/** How far the mesh may move when it looks again, as a share of a face's width. Behind curls or a hand it is a guess, and moves farther. */
const steady = 0.065;

/** Whether eyes and mouth really are where the mesh has them. */
export async function isSteady(photo: Photo, face: Face): Promise<boolean> {
  const { left, right, points } = face;
  const again = await lookClosely(photo, face, face.roll);
  const features = [33, 133, 362, 263, 13, 1, 152];
  const moved = features.map((at) => {
    const [[x, y], [u, v]] = [points[at] as Point, again.points[at] as Point];
    return Math.hypot(x - u, y - v);
  });
  return moved.reduce((sum, far) => sum + far, 0) / features.length < steady * (right - left);
}

/** All faces of a photo, the largest first. */
export async function findFaces(photo: Photo): Promise<Face[]> {
  const { width, height } = photo;
  const longest = Math.max(width, height);
  const whole = { x: width / 2, y: height / 2, width: longest, height: longest };
  const sure = async (boxes: Box[], least: number) => {
    const faces: Face[] = [];
    for (const box of withoutDoubles(boxes)) faces.push(await measure(photo, box));
    return faces.filter(({ score }) => score > least);
  };
  let faces = await sure(await candidates(photo, whole), 0.5);
  // A face that fills the photo is only seen with some room around it.
  for (const room of [1.7, 1.4, 2.2]) {
    if (faces.length) break;
    faces = await sure(await candidates(photo, { ...whole, width: longest * room, height: longest * room }), 0.5);
  }
  if (!faces.some(({ top, bottom }) => bottom - top > longest / 10)) {
    // Small faces only show up in a closer look, which is also wrong more often.
    const tile = longest / 2;
    const near: Box[] = [];
    for (let y = tile / 2; y < height; y += tile / 2)
      for (let x = tile / 2; x < width; x += tile / 2)
        near.push(...(await candidates(photo, { x, y, width: tile, height: tile })));
    faces = [...faces, ...(await sure(near, 0.9))];
  }
  const placed = faces.map((face) => ({
    face,
    x: (face.left + face.right) / 2,
    y: (face.top + face.bottom) / 2,
    width: face.right - face.left,
    height: face.bottom - face.top,
    score: face.score,
  }));
  return withoutDoubles(placed)
    .sort((a, b) => b.width - a.width)
    .map(({ face }) => face);
}

/** The same face in a copy of its photo, so many times as large and then moved. */
export function placedFace(face: Face, scale: number, x = 0, y = 0): Face {
  return {
    ...face,
    points: face.points.map(([across, down, near]): Point => [across * scale + x, down * scale + y, near * scale]),
    left: face.left * scale + x,
    top: face.top * scale + y,
    right: face.right * scale + x,
    bottom: face.bottom * scale + y,
  };
}

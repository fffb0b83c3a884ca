import type { GraphModel } from '@tensorflow/tfjs-converter';
import { type Tensor, tidy } from '@tensorflow/tfjs-core';
import type { FaceBox } from '../detection';
import { wholeOf } from '../rects';
import type { Rect } from '../window';
import { type Candidate, withoutDoubles } from './candidates';
import { keyPoints, measureFace } from './face-mesh';
import { fitIntoSquare, squareTensor } from './tensors';

interface FaceModels {
  blazeface: GraphModel;
  facemesh: GraphModel;
}

const side = 256;
const leastScore = 0.45;
/** The model answers for every cell of two grids, several times for each. */
const grids = [
  { answers: 512, cell: 16, perCell: 2 },
  { answers: 384, cell: 32, perCell: 6 },
];

/** Where faces may be in a part of the picture. The model also takes some cups and cats for one. */
function findCandidates(model: GraphModel, picture: ImageBitmap, part: Rect): Candidate[] {
  const { paint, toPicture } = fitIntoSquare(picture, part, side);
  const outputs = tidy(() => {
    const tensors = model.execute(squareTensor(side, [1 / 127.5, -1], paint)) as Tensor[];
    return tensors.map((tensor) => tensor.dataSync<'float32'>());
  });
  const found: Candidate[] = [];
  for (const { answers, cell, perCell } of grids) {
    const scores = outputs.find(({ length }) => length === answers);
    const boxes = outputs.find(({ length }) => length === answers * 16);
    scores?.forEach((value, answer) => {
      const score = 1 / (1 + Math.exp(-value));
      if (score < leastScore) return;
      const place = Math.floor(answer / perCell);
      const [dx = 0, dy = 0, width = 0, height = 0] = boxes?.subarray(answer * 16) ?? [];
      const x = ((place % (side / cell)) + 0.5) * cell + dx;
      const y = (Math.floor(place / (side / cell)) + 0.5) * cell + dy;
      const box = { left: x - width / 2, top: y - height / 2, right: x + width / 2, bottom: y + height / 2 };
      found.push({ ...toPicture(box), score, classId: 0 });
    });
  }
  return withoutDoubles(found, 0.5);
}

/** Where squares of half the picture's length begin, so that they overlap by half or more and cover all of it. */
function tileStarts(length: number, tile: number): number[] {
  const steps = Math.max(0, Math.ceil((length - tile) / (tile / 2)));
  return Array.from({ length: steps + 1 }, (_, step) => (steps ? (step * (length - tile)) / steps : 0));
}

function tilesOf({ width, height }: ImageBitmap): Rect[] {
  const tile = Math.max(width, height) / 2;
  return tileStarts(height, tile).flatMap((top) =>
    tileStarts(width, tile).map((left) => {
      return { left, top, right: Math.min(width, left + tile), bottom: Math.min(height, top + tile) };
    }),
  );
}

/** All faces of a picture, the surest first. */
export function findFaces(models: FaceModels, picture: ImageBitmap): FaceBox[] {
  /** Keeps those in which the mesh also sees a face. */
  const confirmed = (candidates: Candidate[], isFace: (candidate: Candidate, meshScore: number) => boolean) =>
    candidates.flatMap((candidate) => {
      const face = measureFace(models.facemesh, picture, candidate, 1.5);
      return isFace(candidate, face.score) ? [{ ...candidate, points: keyPoints(face) }] : [];
    });

  const atOnce = confirmed(
    findCandidates(models.blazeface, picture, wholeOf(picture)),
    // The mesh is never sure of drawn faces, but what is none leaves it at a thousandth.
    ({ score }, meshScore) => meshScore > (score > 0.7 ? 0.01 : 0.5),
  );
  const longerSide = Math.max(picture.width, picture.height);
  let found = atOnce;
  if (!atOnce.some(({ top, bottom }) => bottom - top > longerSide / 10)) {
    // Small faces only show up in a closer look, which is also wrong more often.
    const near = tilesOf(picture).flatMap((tile) => findCandidates(models.blazeface, picture, tile));
    found = withoutDoubles(
      [...atOnce, ...confirmed(withoutDoubles(near, 0.5), (_, meshScore) => meshScore > 0.9)],
      0.5,
    );
  }
  return found.map(({ classId: _, ...face }) => face);
}

import { type ReadonlySignal, signal } from '../common/signals';
import type { ModelProgress } from './vision/models';
import type { Rect } from './window';
import { WorkerQueue } from './worker-queue';

export type Point = [x: number, y: number];

export interface FaceBox extends Rect {
  score: number;
  /** Both eyes, the tip of the nose and both corners of the mouth; of each pair, first the one on the picture's left. */
  points: Point[];
}
export interface FaceMesh {
  /** What is not loaded says nothing about the face. */
  state: 'successful' | 'failed' | 'notLoaded';
  score: number;
  tongue: number;
  /** Radians. */
  pitch: number;
  yaw: number;
  roll: number;
  /** 478 points, those at 468 and 473 the middles of the irises; none when the measurement failed. */
  landmarks: Point[];
}
export const failedMesh: FaceMesh = { state: 'failed', score: 0, tongue: 0, pitch: 0, yaw: 0, roll: 0, landmarks: [] };

export interface FoundObject extends Rect {
  score: number;
  /** 0 is a person. */
  classId: number;
}

export interface DetectionCalls {
  faces(picture: ImageBitmap): Promise<FaceBox[] | null>;
  mesh(picture: ImageBitmap, face: Rect): Promise<FaceMesh | null | undefined>;
  objects(picture: ImageBitmap): Promise<FoundObject[] | null>;
}

const fetched = signal(1);

function start(): Worker {
  const worker = new Worker(new URL('./detection.worker.ts', import.meta.url), { type: 'module' });
  worker.addEventListener('message', ({ data }: MessageEvent<Partial<ModelProgress>>) => {
    fetched.value = data.fetched ?? fetched.peek();
  });
  worker.addEventListener('error', () => {
    fetched.value = 1;
  });
  return worker;
}

const queue = new WorkerQueue<DetectionCalls>(start, { restAfter: 5 * 60_000 });

/**
 * Finds faces and things in pictures, one picture at a time; the rest wait. What it needs is loaded with the first
 * picture. All places are in the picture's pixels. An aborted signal rejects with its reason.
 */
export const detection = {
  /** How much of the models that are being fetched is here, from 0 to 1. */
  fetched: fetched as ReadonlySignal<number>,
  /** The surest face first; nothing when its models can't be loaded. */
  faces: (picture: ImageBitmap, signal?: AbortSignal): Promise<FaceBox[] | null> =>
    queue.ask('faces', [picture], signal),
  /** Measures the one face within the rectangle. */
  mesh: async (picture: ImageBitmap, face: Rect, signal?: AbortSignal): Promise<FaceMesh> => {
    const found = await queue.ask('mesh', [picture, face], signal);
    return found ?? { ...failedMesh, state: found === null ? 'notLoaded' : 'failed' };
  },
  /** Nothing when its model can't be loaded. */
  objects: (picture: ImageBitmap, signal?: AbortSignal): Promise<FoundObject[] | null> =>
    queue.ask('objects', [picture], signal),
};

import { detection, type FaceBox, type FaceMesh, failedMesh } from '../../platform/detection';
import { clipped, grown } from '../../platform/rects';
import type { Rect } from '../../platform/window';

const personClass = 0;
const leastScore = 0.5;

/** The faces in a picture. Whoever asks while another detection runs waits for it; nothing means that it failed. */
export const detectFacesShared = (picture: ImageBitmap, signal?: AbortSignal): Promise<FaceBox[] | null> =>
  detection.faces(picture, signal);

/** The persons in a picture; nothing means that it failed. */
export async function detectBodies(picture: ImageBitmap, signal?: AbortSignal): Promise<Rect[] | null> {
  const found = await detection.objects(picture, signal);
  if (!found) return null;
  return found
    .filter(({ classId, score }) => classId === personClass && score >= leastScore)
    .map(({ left, top, right, bottom }) => ({ left, top, right, bottom }));
}

/** Measures the face in a box that `detectFacesShared` gave. Never fails, but may give a failed mesh. */
export async function meshInFaceBox(picture: ImageBitmap, face: Rect, signal?: AbortSignal): Promise<FaceMesh> {
  try {
    return await detection.mesh(picture, clipped(grown(face, 1.1), picture), signal);
  } catch {
    return failedMesh;
  }
}

import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { ask, look, outputOf } from '../../base/vision.ts';
import { tallOf } from './face.ts';

const viewed = 224;

interface Reading {
  male: number;
  /** How likely it is a child's. */
  young: number;
}
const known = new WeakMap<Face, Reading>();

/** How a net reads a face: from 0 to 1 each. It decides about makeup and builds, and about nothing else. */
async function readingOf(photo: Photo, face: Face): Promise<Reading> {
  const found = known.get(face) ?? (await read(photo, face));
  known.set(face, found);
  return found;
}

async function read(photo: Photo, face: Face): Promise<Reading> {
  const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2 - tallOf(face) * 0.05];
  // In dim photos its idea of an age depends on how close it looks: two looks are surer than one.
  const looks: Reading[] = [];
  for (const room of [1.35, 1.6]) {
    const width = tallOf(face) * room;
    const seen = look(photo, { x, y, width, height: width, angle: face.roll }, viewed);
    const answers = await ask('faceres', viewed, seen, [1, 0]);
    // It gives a share for each year of age.
    const young = outputOf(answers, 100).reduce((sum, share, years) => sum + (years < 17 ? share : 0), 0);
    looks.push({ male: outputOf(answers, 1)[0] as number, young });
  }
  const [near, far] = looks as [Reading, Reading];
  return { male: near.male, young: (near.young + far.young) / 2 };
}

/** Whom bright lips would hardly please, but a broad chest: men. */
export const wantsLess = async (photo: Photo, face: Face, least = 0.6): Promise<boolean> =>
  (await readingOf(photo, face)).male > least;

/** Whoever may be a child gets a little gloss and blush, no makeup of grown-ups. */
export const isYoung = async (photo: Photo, face: Face): Promise<boolean> =>
  (await readingOf(photo, face)).young > 0.32;

/** Those who are together: whoever stands behind somebody is a passer-by. */
export const together = async (_photo: Photo, faces: readonly Face[]): Promise<readonly Face[]> =>
  faces.filter((face) => tallOf(face) > 0.72 * tallOf(faces[0] as Face));

import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { ask, look, outputOf } from '../../base/vision.ts';
import { tallOf } from './face.ts';

const viewed = 224;

interface Reading {
  male: number;
  age: number;
}
const known = new WeakMap<Face, Reading>();

/** How a net reads a face: `male` from 0 to 1, and years. It decides about makeup and builds, and about nothing else. */
async function readingOf(photo: Photo, face: Face): Promise<Reading> {
  const found = known.get(face) ?? (await read(photo, face));
  known.set(face, found);
  return found;
}

async function read(photo: Photo, face: Face): Promise<Reading> {
  const width = tallOf(face) * 1.35;
  const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2 - tallOf(face) * 0.05];
  const seen = look(photo, { x, y, width, height: width, angle: face.roll }, viewed);
  const answers = await ask('faceres', viewed, seen, [1, 0]);
  const age = outputOf(answers, 100).reduce((sum, share, years) => sum + share * years, 0);
  return { male: outputOf(answers, 1)[0] as number, age };
}

/** Whom bright lips would hardly please, but a broad chest: men. */
export const wantsLess = async (photo: Photo, face: Face): Promise<boolean> =>
  (await readingOf(photo, face)).male > 0.6;

/** Who of a group gets makeup: grown women, or children among themselves. Men side by side would be clowns. */
export async function whomToMakeUp(photo: Photo, faces: readonly Face[]): Promise<readonly Face[]> {
  if (faces.length < 2) return faces;
  const seen: (Reading & { face: Face })[] = [];
  for (const face of faces) seen.push({ face, ...(await readingOf(photo, face)) });
  const grown = seen.filter(({ age }) => age > 15);
  if (!grown.length) return faces;
  // Where nobody surely is a woman, whoever may be one gets it, too.
  const most = grown.some(({ male }) => male < 0.4) ? 0.6 : 0.75;
  return grown.filter(({ male }) => male < most).map(({ face }) => face);
}

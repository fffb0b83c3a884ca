import { clamp } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Photo } from '../base/photo.ts';
import type { Pose } from '../base/pose.ts';
import type { Recipe } from '../recipe.ts';
import { type Reason, Refusal } from '../refusal.ts';
import { isAskew, isDrawn, tallOf } from './faces/face.ts';
import { gladnessOf } from './faces/gladness.ts';
import { mimic } from './faces/mimic.ts';
import { isGrin } from './faces/mouth.ts';
import { onFaces } from './faces/on-faces.ts';
import { gapOf, leastGap } from './faces/parting.ts';
import type { Mimic } from './faces/pulls.ts';
import { leastLips, trueLips } from './faces/true-lips.ts';
import { type Upright, upright } from './faces/upright.ts';

type Joint = Pose['nose'];

/** Pixels of a face whose look can be told; fewer are enough where it fills so much of a small photo. */
const [smallest, least, fills] = [120, 70, 0.15];

/** How far apart lips may be that are to meet. From farther, the mouth would be crooked. */
const mostClosed = 0.145;

interface Expression extends Mimic {
  /** Who looks so already. */
  already?: { reason: Reason; isSo(photo: Photo, face: Face): boolean };
}

/** Whether a mouth is closed and hardly smiles: nobody would see that it gets calmer. */
const isAtRest = (face: Upright, least: number) => gapOf(face) < 0.06 && gladnessOf(face) < least;

/** By the names that the app sends. */
const expressions: Record<string, Expression> = {
  Smile: {
    ...{ glad: 1.3, by: [0.6, 1.2], smiles: true, eyes: 0.75, meet: 0.15 },
    already: { reason: 'There is a smile in this photo already.', isSo: (_photo, face) => isGrin(upright(face)) },
  },
  Calm: {
    ...{ glad: 0.1, by: [-2, 0.3], frown: -0.04, eyes: 1, relaxed: true },
    already: {
      reason: 'This face looks calm already. Choose a photo with a smile.',
      isSo: (_photo, face) => isAtRest(upright(face), 0.55),
    },
  },
  Surprise: {
    ...{ glad: -0.2, by: [-0.35, 0], jaw: 0.045, brows: 0.095, eyes: 1.18, meet: 0.7 },
    parted: { tall: 0.11, upper: 0.35, arch: 0.6 },
  },
  Serious: {
    ...{ glad: -0.35, by: [-2, -0.35], leastClosed: -0.85, brows: -0.06, frown: 0.085, eyes: 0.84, meet: 0.6 },
    already: {
      reason: 'This face looks serious already. Choose a photo with a smile.',
      isSo: (_photo, face) => isAtRest(upright(face), 0.1),
    },
  },
};

/** Whether a hand lies on the mouth, as far as it reaches beyond its wrist: fingers would be pulled along with the lips. */
function isBefore(face: Face, elbow: Joint, wrist: Joint): boolean {
  if (wrist.score < 0.2) return false;
  const [x = 0, y = 0] = face.points[13] ?? [];
  const forearm = Math.max(1, Math.hypot(wrist.x - elbow.x, wrist.y - elbow.y));
  const long = Math.min(0.7 * tallOf(face), 0.6 * forearm);
  return [0, 0.25, 0.5, 0.75, 1].some((share) => {
    const by = (share * long) / forearm;
    const [u, v] = [wrist.x + (wrist.x - elbow.x) * by, wrist.y + (wrist.y - elbow.y) * by];
    return Math.hypot(u - x, v - y) < tallOf(face) * 0.4;
  });
}

/** Changes how everybody looks at us whose face is large enough. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  const { leftElbow, rightElbow, leftWrist, rightWrist } = await photo.pose(4096);
  const { already } = wanted;
  const others = async (whole: Photo, faces: readonly Face[]) => {
    const isSo = await Promise.all(
      faces.map(
        async (face) =>
          !isAskew(face) && !(await isDrawn(whole, face)) && already?.isSo(whole, trueLips(whole, face).face),
      ),
    );
    const left = faces.filter((_, at) => !isSo[at]);
    if (already && !left.length) throw new Refusal(already.reason);
    return left;
  };
  const change = async (whole: Photo, face: Face) => {
    if (isBefore(face, leftElbow, leftWrist) || isBefore(face, rightElbow, rightWrist))
      throw new Refusal('Choose a photo that shows the lips.');
    if (await isDrawn(whole, face)) return mimic(whole, face, wanted);
    const { face: own, clear } = trueLips(whole, face);
    const gap = gapOf(upright(own));
    // An open mouth whose lips are only guessed would tear.
    if (clear < leastLips && gap > leastGap) throw new Refusal('Choose a photo that shows the lips.');
    // The wider it is open, the surer both lips have to be that are to meet.
    if (!wanted.smiles && !wanted.parted && gap > leastGap && (gap > mostClosed || clear < 0.75 * gap))
      throw new Refusal('Choose a photo with the mouth closed.');
    return mimic(whole, own, wanted);
  };
  const { width, height } = await photo.at(4096);
  return onFaces(photo, change, others, clamp(fills * Math.max(width, height), least, smallest));
};

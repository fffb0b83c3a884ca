import type { Face } from '../base/faces.ts';
import type { Photo } from '../base/photo.ts';
import type { Pose } from '../base/pose.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { isDrawn, tallOf } from './faces/face.ts';
import { mimic } from './faces/mimic.ts';
import { smilesOpenly } from './faces/mouth.ts';
import { onFaces } from './faces/on-faces.ts';
import type { Mimic } from './faces/pulls.ts';
import { upright } from './faces/upright.ts';

type Joint = Pose['nose'];

/** Pixels of a face whose look can be told. */
const smallest = 44;

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: { glad: 1, by: [0.5, 1], teeth: true, eyes: 0.8, meet: 0.15 },
  Calm: { glad: 0.35, by: [-2, 0.6], frown: -0.04, eyes: 1, asleep: true },
  Surprise: {
    glad: -0.4,
    by: [-2, -0.1],
    jaw: 0.05,
    brows: 0.09,
    eyes: 1.25,
    meet: 0.8,
    parted: { tall: 0.115, upper: 0.35, arch: 0.5, teeth: 'edges' },
  },
  Serious: { glad: -0.35, by: [-2, -0.25], leastClosed: -0.6, brows: -0.052, frown: 0.065, eyes: 0.82, meet: 0.6 },
};

/** Those who don't smile yet. */
async function gloomy(photo: Photo, faces: readonly Face[]): Promise<readonly Face[]> {
  const smile = await Promise.all(
    faces.map(async (face) => smilesOpenly(upright(face)) && !(await isDrawn(photo, face))),
  );
  const others = faces.filter((face, at) => !smile[at] && tallOf(face) > smallest);
  if (!others.length && smile.includes(true)) throw new Refusal('There is a smile in this photo already.');
  return others;
}

/** Changes how everybody looks at us whose face is large enough. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  const { leftWrist, rightWrist } = await photo.pose(4096);
  const change = (whole: Photo, face: Face) => {
    // Fingers would be pulled along with the lips below them.
    const [x = 0, y = 0] = face.points[13] ?? [];
    const isBefore = (hand: Joint) => hand.score > 0.2 && Math.hypot(hand.x - x, hand.y - y) < tallOf(face) * 0.82;
    if ([leftWrist, rightWrist].some(isBefore)) throw new Refusal('Choose a photo that shows the lips.');
    return mimic(whole, face, wanted);
  };
  return onFaces(photo, change, expression === 'Smile' ? gloomy : undefined, smallest);
};

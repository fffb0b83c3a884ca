import type { Pose } from '../base/pose.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { tallOf } from './faces/face.ts';
import { mimic } from './faces/mimic.ts';
import { onFaces } from './faces/on-faces.ts';
import type { Mimic } from './faces/pulls.ts';

type Joint = Pose['nose'];

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: {
    smile: [0.1, 0.15],
    lift: 0.075,
    wide: [0.74, 0.84],
    lips: 0.85,
    cheeks: 0.06,
    eyes: 0.8,
    meet: 0.15,
    laugh: 0.023,
  },
  Calm: { smile: [0.06, 0.08], wide: [0.58, 0.66], frown: -0.04, eyes: 1, closed: true, asleep: true },
  Surprise: {
    smile: [-0.02, 0],
    wide: [0.36, 0.42],
    jaw: 0.05,
    brows: 0.09,
    eyes: 1.25,
    meet: 0.8,
    laugh: 0.07,
    parted: { tall: 0.14, upper: 0.35, arch: 0.5, teeth: 'edges' },
  },
  Serious: {
    smile: [-0.035, -0.02],
    wide: [0.46, 0.52],
    cheeks: -0.025,
    brows: -0.055,
    frown: 0.115,
    eyes: 0.82,
    meet: 0.6,
    closed: true,
  },
};

/** Changes how everybody looks at us whose face is large enough. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  const { leftWrist, rightWrist } = await photo.pose(4096);
  return onFaces(photo, (whole, face) => {
    // Fingers would be pulled along with the lips below them.
    const [x = 0, y = 0] = face.points[13] ?? [];
    const isBefore = (hand: Joint) => hand.score > 0.2 && Math.hypot(hand.x - x, hand.y - y) < tallOf(face) * 0.82;
    if ([leftWrist, rightWrist].some(isBefore)) throw new Refusal('Choose a photo that shows the lips.');
    return mimic(whole, face, wanted);
  });
};

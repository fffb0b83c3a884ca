import type { Photo } from './photo.ts';
import { ask, look, outputOf, type View } from './vision.ts';

const joints = [
  'nose',
  'leftEye',
  'rightEye',
  'leftEar',
  'rightEar',
  'leftShoulder',
  'rightShoulder',
  'leftElbow',
  'rightElbow',
  'leftWrist',
  'rightWrist',
  'leftHip',
  'rightHip',
  'leftKnee',
  'rightKnee',
  'leftAnkle',
  'rightAnkle',
] as const;
export type Pose = Record<(typeof joints)[number], { x: number; y: number; score: number }>;

/** The joints of one body; left and right are the person's own. Below a score of about 0.3 a joint is guessed. */
export async function findPose(photo: Photo, view?: View): Promise<Pose> {
  const longest = Math.max(photo.width, photo.height);
  const { x, y, width } = view ?? { x: photo.width / 2, y: photo.height / 2, width: longest };
  const outputs = await ask('movenet-lightning', 192, look(photo, { x, y, width, height: width }, 192), [1, 0]);
  const found = outputOf(outputs, joints.length * 3);
  const joint = (at: number) => ({
    x: x + ((found[at * 3 + 1] as number) - 0.5) * width,
    y: y + ((found[at * 3] as number) - 0.5) * width,
    score: found[at * 3 + 2] as number,
  });
  return Object.fromEntries(joints.map((name, at) => [name, joint(at)])) as Pose;
}

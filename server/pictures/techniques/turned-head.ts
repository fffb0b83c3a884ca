import { smooth } from '../../art/kit/color.ts';
import type { Mask } from '../base/photo.ts';
import { findPose } from '../base/pose.ts';
import { boxOf, type People } from '../places/frame.ts';

/** How sure a joint has to be. */
const sure = 0.3;

/**
 * The head of somebody who is seen from the side or from behind, down to the neck: nets that know faces from the front find
 * nothing there, and few tones and lines would leave nothing of it.
 */
export async function turnedHead(people: People): Promise<Mask | undefined> {
  const { photo, mask, faces } = people;
  if (faces.length) return;
  const { left, right, top, bottom } = boxOf(people);
  const side = Math.max(right - left, bottom - top) * 1.15;
  const pose = await findPose(photo, { x: (left + right) / 2, y: (top + bottom) / 2, width: side, height: side });
  const middleOf = (joints: readonly (keyof typeof pose)[]) => {
    const seen = joints.map((joint) => pose[joint]).filter(({ score }) => score > sure);
    const all = seen.reduce((sum, { x, y }) => ({ x: sum.x + x, y: sum.y + y }), { x: 0, y: 0 });
    return seen.length ? { x: all.x / seen.length, y: all.y / seen.length } : undefined;
  };
  const head = middleOf(['nose', 'leftEye', 'rightEye', 'leftEar', 'rightEar']);
  const shoulders = middleOf(['leftShoulder', 'rightShoulder']);
  if (!head || !shoulders) return;
  const reach = Math.hypot(shoulders.x - head.x, shoulders.y - head.y) * 0.95;
  return mask.map((cover, at) => {
    const far = Math.hypot((at % photo.width) - head.x, Math.floor(at / photo.width) - head.y);
    return cover && cover * smooth(reach, reach * 0.8, far);
  });
}

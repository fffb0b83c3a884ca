/*
 * Saves a work's clip to the gallery and then reports it to the backend and to tracking. The
 * attempt is tracked before the saving, the success only after it.
 */
import { appLogWarning } from '../../common/logger';
import { saveVideoToGallery } from '../../media/saving';
import { reportVideoSaved } from '../../net/api/rendering';
import { track } from '../../tracking/events';
import { modelIdOf } from './services';
import type { VideoTaskState } from './task';

/** Hands a finished clip to the device's gallery. Gives false when that has failed. */
export async function saveWorkToGallery(work: VideoTaskState): Promise<boolean> {
  const clip = work.clip.peek();
  if (clip.kind !== 'ready') return false;
  track('NU_preset_save', { position: 'AI VIDEO' });
  if (!(await saveVideoToGallery(clip.path))) return false;
  const item = work.item.peek();
  const model_id = modelIdOf(item);
  // Not waited for: the clip is in the gallery by now, so a failed report is logged and the result
  // stays true.
  if (item.id) reportVideoSaved(item.id).catch((error) => appLogWarning('The backend was not told of the save', error));
  if (model_id !== undefined) {
    track('AInewuser_video_save', { model_id });
    track('video_save', { model_id });
  }
  if (item.drawType === 'text2-video') track('NU_Sora2_save');
  return true;
}

import { messaging } from '../../platform/messaging';
import { track } from '../../tracking/events';
import { startVideoNotices } from './notices';
import { type TextToVideoInput, textToVideoOrder } from './order';
import { openRenderPush } from './push-taps';
import { videoWorks } from './video-works';

export type { TextToVideoInput } from './order';
export { VideoPreviewPage } from './player/VideoPreviewPage';
export { VideoResultPage } from './result/VideoResultPage';
export type { VideoStatus, VideoTaskState } from './task';
export { videoWorks } from './video-works';
export { WorksPage } from './works-page/WorksPage';

/** Goes on with the clips that were being made when the app was closed, and tells what becomes of each. */
export async function startVideoWorks(): Promise<void> {
  startVideoNotices();
  messaging.onOpened(({ data }) => openRenderPush(data, videoWorks));
  await videoWorks.restore();
}

/**
 * Starts a clip; its prompt has passed `checkPromptBlockedWords`. Gives true as soon as the backend has taken it, which the
 * page waits for. Otherwise the user has been told what went wrong.
 */
export async function submitTextToVideo(input: TextToVideoInput): Promise<boolean> {
  const params = { model_id: input.template.id };
  track('AInewuser_video_drawclick', params);
  track('video_drawclick', params);
  const isStarted = await videoWorks.start(textToVideoOrder(input));
  if (isStarted) track('NU_Sora2_drawstart');
  return isStarted;
}

import { track } from '../../tracking/events';
import { type TextToVideoInput, textToVideoOrder } from './order';
import { openRenderPush } from './push-taps';
import { offerReadyClips } from './ready-notice';
import { videoWorks } from './video-works';

export { VideoRenderFailedEvent, VideoRenderSucceededEvent } from './events';
export type { TextToVideoInput } from './order';
export { VideoPreviewPage } from './player/VideoPreviewPage';
export { VideoResultPage } from './result/VideoResultPage';
export { saveWorkToGallery } from './save';
export { modelIdOf } from './services';
export type { ClipState, VideoStatus, VideoTaskState } from './task';
export { videoWorks } from './video-works';
export { WorksPage } from './works-page/WorksPage';

/** Goes on with the clips that were being made when the app was closed, and offers each one that gets ready. */
export async function startVideoWorks(): Promise<void> {
  offerReadyClips((work) => videoWorks.list.peek().includes(work));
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

/** Follows a tap on a push message about a clip; does nothing for any other message. */
export const onRenderPushTapped = (data: Record<string, string>): void => openRenderPush(data, videoWorks);

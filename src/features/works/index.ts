import { lazyView } from '../../navigation/page-table';
import { removeLostClips } from './lost-clips';
import { videoWorks } from './video-works';

export { VideoRenderFailedEvent, VideoRenderSucceededEvent } from './events';
export { remake } from './generate-again';
export { endDeleteMode } from './page/delete-mode';
export { hearOfClip, openClips } from './push-taps';
export { modelIdOf } from './services';
export type { VideoStatus, VideoTaskState } from './task';
export { minutesAndSeconds } from './times';
export { trackReview } from './track-review';
export { videoWorks } from './video-works';
export { WorkCover } from './WorkCover';

export const WorksPage = lazyView(async () => (await import('./page/WorksPage')).WorksPage);

/** Goes on with the clips that were being made when the app was closed. */
export async function startVideoWorks(): Promise<void> {
  await removeLostClips(async () => {
    await videoWorks.restore();
    return videoWorks.list.peek().map(({ item }) => item.peek());
  });
}

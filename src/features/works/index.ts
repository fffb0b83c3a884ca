import { lazyView } from '../../navigation/page-table';
import { messaging } from '../../platform/messaging';
import { openRenderPush } from './push-taps';
import { videoWorks } from './video-works';

export { VideoRenderFailedEvent, VideoRenderSucceededEvent } from './events';
export { remake } from './generate-again';
export { endDeleteMode } from './page/delete-mode';
export { modelIdOf } from './services';
export type { VideoStatus, VideoTaskState } from './task';
export { minutesAndSeconds } from './times';
export { trackReview } from './track-review';
export { videoWorks } from './video-works';
export { WorkCover } from './WorkCover';
export { NotStoredError } from './works';

export const WorksPage = lazyView(async () => (await import('./page/WorksPage')).WorksPage);

/** Goes on with the clips that were being made when the app was closed. */
export async function startVideoWorks(): Promise<void> {
  messaging.onOpened(({ data }) => openRenderPush(data, videoWorks));
  await videoWorks.restore();
}

import { onAppEvent } from '../../common/event-bus';
import { appLogError } from '../../common/logger';
import { until } from '../../common/signals';
import { appRouter, splashRoute, videoResultRoute } from '../../navigation/routes';
import { showVideoReadyDialog } from '../../ui/CreationReadySheet';
import { VideoRenderSucceededEvent } from './events';
import type { VideoTaskState } from './task';
import { trackReview } from './track-review';

/** Tells that a clip is ready and shows it to a user who wants to see it. */
async function offer(work: VideoTaskState, isThere: (work: VideoTaskState) => boolean): Promise<void> {
  // The splash page takes everything along that lies on it.
  await until(appRouter.layers, ([page]) => page !== undefined && page.name !== splashRoute.path);
  if (!isThere(work)) return;
  const item = work.item.peek();
  if (!(await showVideoReadyDialog(item.coverPath, item.modelName))) return;
  trackReview(item);
  await appRouter.push(videoResultRoute, { 'only-preview': true }, work);
}

/** Offers every clip that gets ready, one after the other. */
export function offerReadyClips(isThere: (work: VideoTaskState) => boolean): void {
  let last = Promise.resolve();
  onAppEvent(VideoRenderSucceededEvent, ({ work }) => {
    last = last.then(() => offer(work, isThere)).catch((error) => appLogError('A ready clip was not offered', error));
  });
}

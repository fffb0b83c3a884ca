import { onAppEvent } from '../../../common/event-bus';
import { appLogError } from '../../../common/logger';
import { until } from '../../../common/signals';
import { appRouter, splashRoute } from '../../../navigation/routes';
import { VideoRenderFailedEvent, VideoRenderSucceededEvent } from '../events';
import { tellOfFailure } from './failure';
import { offerReadyClip } from './ready';

let last = Promise.resolve();

/** Clips may end at the same time; what they have to say comes one after the other. */
function enqueue(tell: () => Promise<void>): void {
  last = last
    // The splash page takes everything along that lies on it.
    .then(() => until(appRouter.layers, ([page]) => page !== undefined && page.name !== splashRoute.path))
    .then(tell)
    .catch((error) => appLogError('What became of a clip was not told', error));
}

/** Tells the user what has become of a clip, wherever in the app that reaches them. */
export function startVideoNotices(): void {
  onAppEvent(VideoRenderSucceededEvent, ({ work }) => enqueue(() => offerReadyClip(work)));
  onAppEvent(VideoRenderFailedEvent, (event) => enqueue(() => tellOfFailure(event)));
}

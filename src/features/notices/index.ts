import { onAppEvent } from '../../common/event-bus';
import { PortraitsFinishedEvent, PortraitsStartedEvent } from '../portraits';
import { VideoRenderFailedEvent, VideoRenderSucceededEvent } from '../works';
import { senderOf, tellOfFailure } from './failure';
import { takeTurn } from './line';
import { offerReadyPortraits, tellOfStart } from './portraits';
import { offerReadyClip } from './ready';

export { useRequestFailure } from './failure';
export { takeTurn } from './line';

/** Tells the user what has become of a work, wherever in the app that reaches them. */
export function startNotices(): void {
  onAppEvent(VideoRenderSucceededEvent, ({ work }) => takeTurn(() => offerReadyClip(work)));
  onAppEvent(PortraitsStartedEvent, ({ work }) => takeTurn(() => tellOfStart(work)));
  onAppEvent(PortraitsFinishedEvent, ({ work }) => takeTurn(() => offerReadyPortraits(work)));
  onAppEvent(VideoRenderFailedEvent, (event) => {
    const sender = senderOf(event);
    takeTurn(() => tellOfFailure(event, sender));
  });
}

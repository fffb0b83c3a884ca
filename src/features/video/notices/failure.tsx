import { useEffect, useEffectEvent } from 'react';
import { systemClock } from '../../../common/clock';
import { onAppEvent } from '../../../common/event-bus';
import { until } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { appRouter, homeRoute, textToVideoRoute } from '../../../navigation/routes';
import { AppImage } from '../../../ui/AppImage';
import { AppButton } from '../../../ui/buttons';
import { CloseButton } from '../../../ui/CloseButton';
import { type Close, showAppDialog } from '../../../ui/dialogs';
import { showFailureSheet } from '../../../ui/FailureSheet';
import { AdaptiveDialogBox } from '../../../ui/frames';
import { homeCatalog } from '../../catalog';
import { QueueFullError } from '../../jobs';
import { VideoRenderFailedEvent } from '../events';
import { generateAgain } from '../generate-again';
import { modelIdOf } from '../services';
import type { VideoTaskState } from '../task';
import { videoWorks } from '../video-works';
import styles from './failure.module.css';

function VideoFailedDialog({ picture, close }: { picture: string; close: Close<boolean> }) {
  return (
    <AdaptiveDialogBox>
      <div className={styles.card}>
        <CloseButton onTap={() => close()} />
        <div className={styles.picture}>
          <AppImage source={picture} />
          <img src="/assets/images/ic_video.png" width={30} height={30} alt="" />
        </div>
        <h2>{fixedTexts.videoFailed}</h2>
        <p>{fixedTexts.videoFailedHint}</p>
        <AppButton label={fixedTexts.remake} onTap={() => close(true)} />
      </div>
    </AdaptiveDialogBox>
  );
}

/** A request that didn't get through, as opposed to a clip that did not work out; a full queue passes by itself. */
const isLostRequest = ({ wasAccepted, error }: VideoRenderFailedEvent) =>
  !wasAccepted && !(error instanceof QueueFullError);

/** Long enough for the page to lead home that the clip was made on. */
const pause = 500;

/** Dialogs and overlays have no name. */
const untilNothingCovers = () => until(appRouter.layers, (layers) => layers.at(-1)?.name !== '');

/** A work that is still in the list goes on there, unless the backend has given it up; any other begins on its page. */
async function remake(work: VideoTaskState): Promise<void> {
  if (work.status.peek() === 'errored' && videoWorks.list.peek().includes(work)) return videoWorks.retry(work);
  const item = work.item.peek();
  const template = homeCatalog.templateById(modelIdOf(item));
  if (template) await generateAgain(item, template);
}

/** Stops nobody who is busy on another page: there the toast will do. */
export async function tellOfFailure(event: VideoRenderFailedEvent): Promise<void> {
  if (event.error instanceof QueueFullError) return;
  await systemClock.sleep(pause);
  await untilNothingCovers();
  if (appRouter.currentRouteName !== homeRoute.path) return;
  const isToRemake = isLostRequest(event)
    ? await showFailureSheet('service_exception')
    : await showAppDialog((close) => <VideoFailedDialog picture={event.work.item.peek().coverPath} close={close} />);
  if (isToRemake) await remake(event.work);
}

/** For the page that is sending a request: offers to send it again. */
export function useRequestFailure(isSending: () => boolean, sendAgain: () => void): void {
  const isOwn = useEffectEvent(isSending);
  const send = useEffectEvent(sendAgain);
  useEffect(() => {
    async function offer(): Promise<void> {
      await systemClock.sleep(pause);
      await untilNothingCovers();
      if (appRouter.currentRouteName !== textToVideoRoute.path) return;
      if (await showFailureSheet('service_exception')) send();
    }
    return onAppEvent(VideoRenderFailedEvent, (event) => isLostRequest(event) && isOwn() && void offer());
  }, []);
}

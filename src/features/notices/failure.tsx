import { useEffect, useEffectEvent } from 'react';
import { fixedTexts } from '../../l10n/fixed-texts';
import { texts } from '../../l10n/texts';
import type { AnyRoute } from '../../navigation/route';
import { appRouter, homeRoute } from '../../navigation/routes';
import { NotStoredError, UploadFailedException } from '../../net/errors';
import { AppImage } from '../../ui/AppImage';
import { AppButton } from '../../ui/buttons';
import { CloseButton } from '../../ui/CloseButton';
import { type Close, showAppDialog } from '../../ui/dialogs';
import { showFailureSheet } from '../../ui/FailureSheet';
import { AdaptiveDialogBox } from '../../ui/frames';
import { showIconToast, showToast } from '../../ui/toasts';
import { homeCatalog } from '../catalog';
import { DrawRefusedError, isOffline, QueueFullError } from '../jobs';
import { modelIdOf, remake, type VideoRenderFailedEvent, type VideoTaskState, videoWorks } from '../works';
import styles from './failure.module.css';

interface FailedClip {
  picture: string;
  /** What was in the way, where the backend has said it. */
  reason: string | undefined;
  close: Close<boolean>;
}

function VideoFailedDialog({ picture, reason = fixedTexts.videoFailedHint, close }: FailedClip) {
  return (
    <AdaptiveDialogBox>
      <div className={styles.card}>
        <CloseButton onTap={() => close()} />
        <div className={styles.picture}>
          <AppImage source={picture} />
          <img src="/assets/images/ic_video.png" width={30} height={30} alt="" />
        </div>
        <h2>{fixedTexts.videoFailed}</h2>
        <p>{reason}</p>
        <AppButton label={fixedTexts.remake} onTap={() => close(true)} />
      </div>
    </AdaptiveDialogBox>
  );
}

/** A page that sends requests. */
interface Sender {
  path: string;
  isSending(): boolean;
  sendAgain(): void;
}
const senders = new Set<Sender>();

/** The page that hears in front of everybody why its request failed; there is none for a clip that was accepted. */
export const senderOf = ({ wasAccepted }: VideoRenderFailedEvent): Sender | undefined =>
  wasAccepted ? undefined : [...senders].find((sender) => sender.isSending());

/** For the page that is sending a request: offers to send it again. */
export function useRequestFailure({ path }: AnyRoute, isSending: () => boolean, sendAgain: () => void): void {
  const isOwn = useEffectEvent(isSending);
  const send = useEffectEvent(sendAgain);
  useEffect(() => {
    const sender = { path, isSending: () => isOwn(), sendAgain: () => send() };
    senders.add(sender);
    return () => void senders.delete(sender);
  }, [path]);
}

/** A work that is still in the list goes on there, unless the backend has given it up; any other begins on its page. */
async function goOnWith(work: VideoTaskState): Promise<void> {
  if (work.status.peek() === 'errored' && videoWorks.list.peek().includes(work)) return videoWorks.retry(work);
  const item = work.item.peek();
  const template = homeCatalog.templateById(modelIdOf(item));
  if (template) await remake(item, template);
}

type Teller = 'page' | 'home' | 'toast';

/** A dialog stops nobody who is busy elsewhere in the app. */
export function tellerOf({ error }: VideoRenderFailedEvent, sender: Sender | undefined, path?: string): Teller {
  // It passes by itself.
  if (error instanceof QueueFullError || error instanceof NotStoredError) return 'toast';
  if (sender && sender.path === path)
    return error instanceof UploadFailedException && !isOffline(error) ? 'toast' : 'page';
  return path === homeRoute.path ? 'home' : 'toast';
}

const reasonOf = (error: unknown) => (error instanceof DrawRefusedError ? error.message : undefined);

const kindOf = (error: unknown) => (isOffline(error) ? 'network_error' : 'service_exception');

function showFailureToast(error: unknown): void {
  const { noRoomOnDevice, queueFullWait, somethingWentWrong, videoCreationFailed } = texts.value;
  const seconds = error instanceof QueueFullError && error.retryAfterSeconds;
  if (seconds) showToast(queueFullWait(seconds), 3000);
  else if (error instanceof NotStoredError) showToast(noRoomOnDevice, 3000);
  else if (error instanceof UploadFailedException) showToast(somethingWentWrong);
  else
    showIconToast(reasonOf(error) ?? videoCreationFailed, {
      icon: '/assets/images/ic_video_fail.png',
      iconSize: 13,
      duration: 3000,
    });
}

/** Tells once why there is no clip, and goes on with it when the user wants that. */
export async function tellOfFailure(event: VideoRenderFailedEvent, sender?: Sender): Promise<void> {
  const { work, error, wasAccepted } = event;
  const teller = tellerOf(event, sender, appRouter.currentRouteName);
  if (teller === 'toast') showFailureToast(error);
  else if (wasAccepted) {
    const clip = { picture: work.item.peek().coverPath, reason: reasonOf(error) };
    if (await showAppDialog((close) => <VideoFailedDialog {...clip} close={close} />)) await goOnWith(work);
  } else if (await showFailureSheet(kindOf(error))) {
    if (teller === 'page') sender?.sendAgain();
    else await goOnWith(work);
  }
}

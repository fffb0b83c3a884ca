import { systemClock } from '../../common/clock';
import { appLogError } from '../../common/logger';
import type { Disposable } from '../../common/scope';
import { computed, signal } from '../../common/signals';
import type { RenderOrder } from '../../data/gallery-item';
import { texts } from '../../l10n/texts';
import { usePageSignal } from '../../navigation/NavigatorView';
import type { AnyRoute } from '../../navigation/route';
import { aiVideosRoute, appRouter, type CreatePageExtra, homeRoute } from '../../navigation/routes';
import { haptics } from '../../platform/haptics';
import { offerNotifications } from '../../services/notifications';
import { track } from '../../tracking/events';
import { showNoticeDialog } from '../../ui/choices';
import { showLoadingDialog } from '../../ui/dialogs';
import { showIconToast, showToast } from '../../ui/toasts';
import { checkPromptBlockedWords } from '../jobs';
import { takeTurn, useRequestFailure } from '../notices';
import { videoWorks } from '../works';
import { dropInputs } from './input-files';

/** What makes a page's inputs; back ends it. */
interface Preparation {
  signal: AbortSignal;
  /** Hears how much is done, from 0 to 1. */
  onProgress(share: number): void;
}

/** A clip as its page wants it. */
export interface WantedClip {
  prompt?: string;
  message: string;
  /** Makes the files that are sent, and says what becomes of them. */
  prepare(preparation: Preparation): Promise<RenderOrder>;
  /** Whether the page still shows what was sent. Without it, it does unless back has closed the overlay. */
  isStillShown?(): boolean;
  /** The backend has taken it, and the page is out of sight. */
  onTaken?(): void;
}

/** Where a clip is sent from. */
interface Sender {
  route: AnyRoute;
  extra: CreatePageExtra;
  page: AbortSignal;
  close(result: true): void;
}

const filesOf = ({ item }: RenderOrder) => (item.drawType === 'text2-video' ? [] : [item.originPath, item.coverPath]);

/** A clip on its way to the backend. */
interface SentClip {
  clip: WantedClip;
  /** Back has closed its overlay. */
  back: AbortSignal;
}

const isStillShown = ({ clip, back }: SentClip) => clip.isStillShown?.() ?? !back.aborted;

/** Sends the clips of a page, each once. What the backend refuses is kept until the page goes or sends another. */
export class ClipSending implements Disposable {
  /** The latest one. */
  readonly #sent = signal<SentClip | undefined>(undefined);
  readonly isSending = computed(() => this.#sent.value !== undefined);
  #refused: { clip: WantedClip; order: RenderOrder } | undefined;

  /** Whether what the page shows is on its way already. */
  isSendingShown(): boolean {
    const sent = this.#sent.peek();
    return sent !== undefined && isStillShown(sent);
  }

  async send(clip: WantedClip, sender: Sender): Promise<void> {
    if (this.isSendingShown()) return;
    if (clip.prompt?.trim() && !(await checkPromptBlockedWords(clip.prompt))) return;
    // Without a network that may have taken a while, and nothing kept the user on the page or from another tap.
    if (sender.page.aborted || this.isSendingShown()) return;
    this.#dropRefused();
    await this.#run(clip, sender, clip.prepare);
  }

  /** Tries once more with what was refused. */
  async sendAgain(sender: Sender): Promise<void> {
    const refused = this.#refused;
    if (!refused) return;
    this.#refused = undefined;
    await this.#run(refused.clip, sender, async () => refused.order);
  }

  dispose(): void {
    this.#dropRefused();
  }

  #dropRefused(): void {
    if (this.#refused) void dropInputs(filesOf(this.#refused.order));
    this.#refused = undefined;
  }

  async #run(clip: WantedClip, sender: Sender, prepare: WantedClip['prepare']): Promise<void> {
    haptics.light();
    const params = { model_id: sender.extra.template.id };
    track('AInewuser_video_drawclick', params);
    track('video_drawclick', params);

    const back = new AbortController();
    const progress = signal(0);
    const sent = { clip, back: back.signal };
    this.#sent.value = sent;
    const closeOverlay = showLoadingDialog({ message: clip.message, progress, onClosed: () => back.abort() });
    const order = await this.#prepare(prepare, {
      signal: back.signal,
      onProgress: (share) => {
        progress.value = share;
      },
    });
    const isTaken = order !== undefined && (await videoWorks.start(order));
    const isShown = isStillShown(sent);
    closeOverlay();
    if (this.#sent.peek() === sent) this.#sent.value = undefined;
    if (isTaken) leave(clip, sender, isShown);
    // Whoever has left the page may still go on with it from home. The next start removes what nobody needed.
    else if (order) this.#refused = { clip, order };
  }

  /** Gives nothing when that failed, of which the user is told, or when the user has gone back. */
  async #prepare(prepare: WantedClip['prepare'], preparation: Preparation): Promise<RenderOrder | undefined> {
    const { signal } = preparation;
    try {
      // Beside works that can't be read, none can be begun.
      await videoWorks.restore();
      const order = await prepare(preparation);
      if (!signal.aborted || order.item.drawType === 'text2-video') return order;
      await dropInputs(filesOf(order));
    } catch (error) {
      if (signal.aborted) return undefined;
      appLogError('The clip was not started', error);
      showToast(texts.value.somethingWentWrong);
    }
    return undefined;
  }
}

/** Leads the user back to where they came from. Whatever was changed meanwhile stays, and so does its page. */
function leave({ onTaken }: WantedClip, { route, extra, page, close }: Sender, isShown: boolean): void {
  const isSeen = !page.aborted && appRouter.currentRouteName === route.path;
  if (isSeen && isShown) {
    if (extra.isForCaller) close(true);
    else appRouter.popUntil((extra.source === 'list' ? aiVideosRoute : homeRoute).path);
  }
  // What becomes of the clip is told after this.
  takeTurn(async () => {
    // The page that closes keeps its words as long as it is seen.
    await systemClock.sleep(500);
    onTaken?.();
    if (!isSeen) return showIconToast(texts.value.renderLaunched);
    await showNoticeDialog(texts.value.renderLaunched);
    await offerNotifications('clipStarted');
  });
}

/** Lets a page send its clips, and offers to try again when a request has failed. */
export function useClipSending(
  sending: ClipSending,
  { route, extra, close }: Omit<Sender, 'page'>,
): (clip: WantedClip) => void {
  const page = usePageSignal();
  const sender = { route, extra, page, close };
  useRequestFailure(
    route,
    () => sending.isSending.peek(),
    () => void sending.sendAgain(sender),
  );
  return (clip) => void sending.send(clip, sender);
}

/*
 * Draws one clip as a tile whose layers follow its status: veil, status line and progress while it
 * is being made, a retry button after an error, the moving clip once it is finished. A long press
 * puts the clip's id into the shared workToDelete signal, and the tile with that id shows the
 * delete button over the rest. Taps are read in that light: they end the delete mode first and
 * open a clip otherwise. The download of a finished clip has a state of its own, apart from the
 * status, and is shown by FinishedClip.
 */
import { useRef } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { isLowEndDevice } from '../../../media/low-end';
import { PooledVideoPreview } from '../../../media/players/PooledVideoPreview';
import { appRouter, videoResultRoute } from '../../../navigation/routes';
import { track } from '../../../tracking/events';
import { useFlight } from '../../../ui/flight';
import { DownloadIcon } from '../../../ui/icons';
import { useLongPress } from '../../../ui/long-press';
import { deleteWorkWhenSure } from '../delete-work';
import type { VideoTaskState } from '../task';
import { minutesAndSeconds } from '../times';
import { trackReview } from '../track-review';
import { videoWorks } from '../video-works';
import { WorkCover } from '../WorkCover';
import { endDeleteMode, workToDelete } from './delete-mode';
import { useIsJustDone } from './just-done';
import { RenderProgress } from './RenderProgress';
import { WorkStatusLine } from './WorkStatusLine';
import styles from './WorkTile.module.css';

interface WorkTileProps {
  work: VideoTaskState;
  /** Its place among the clips. */
  index: number;
}

/** One clip in the list, from its first moment in the queue on. */
export function WorkTile({ work, index }: WorkTileProps) {
  const texts = useTexts();
  const item = useValue(work.item);
  const status = useValue(work.status);
  // The signal holds a single id, so a long press on another tile moves the delete mode there.
  const isDeleting = useValue(workToDelete) === work.id;
  const isJustDone = useIsJustDone(status);
  const isRunning = status === 'waiting' || status === 'rendering';
  // For the second after the success the tile keeps its veil and says that it is done; the clip
  // and its duration come afterwards. A clip that had succeeded before the tile was mounted skips
  // this.
  const isFinished = status === 'succeeded' && !isJustDone;
  const tile = useRef<HTMLElement>(null);
  useFlight(tile, work, 'cover');

  const press = useLongPress(() => {
    // A clip in the queue or in the making can't be put into delete mode; one that succeeded,
    // failed or errored can.
    if (isRunning) return;
    track('delete_project_show');
    workToDelete.value = work.id;
  });

  function open(): void {
    // In delete mode a tap on the tile just leaves that mode, even when the clip could be opened.
    if (isDeleting) endDeleteMode();
    else if (status === 'succeeded' && acceptTap()) {
      if (!item.isRead) trackReview(item);
      // A download that failed is started again while the result page opens. The peek is enough
      // here, as a handler needs the present value and no subscription.
      if (work.clip.peek().kind === 'failed') void videoWorks.loadClip(work);
      void appRouter.push(videoResultRoute, { index }, work);
    }
  }

  // The click on the delete button also rises to the layer around it, which ends the delete mode
  // right away, while the user is still being asked.
  async function remove(): Promise<void> {
    // The event counts deletions that took place; a false result, as after a refusal, leaves it
    // out.
    if (await deleteWorkWhenSure(work)) track('delete_project_success');
    endDeleteMode();
  }

  return (
    <article ref={tile} className={styles.tile} {...press}>
      <WorkCover item={item} isVeiled={!isFinished} />
      {isFinished && <FinishedClip work={work} />}
      <button className={styles.open} aria-label={item.modelName} onClick={open} />
      <header>
        <span className={styles.chip}>{item.modelName}</span>
        {status === 'succeeded' && !item.isRead && <i className={styles.unread} />}
      </header>
      {isFinished && item.originDuration > 0 && (
        <span className={`${styles.chip} ${styles.duration}`}>{minutesAndSeconds(item.originDuration / 1000)}</span>
      )}
      {!isFinished && !isDeleting && <WorkStatusLine work={work} />}
      {isRunning && <RenderProgress progress={work.progress} />}
      {status === 'errored' && !isDeleting && (
        <button className={styles.retry} aria-label={texts.retry} onClick={() => acceptTap() && videoWorks.retry(work)}>
          <img src="/assets/images/ic_video_refresh.webp" width={30} height={30} alt="" />
        </button>
      )}
      {isDeleting && (
        <div className={styles.delete} onClick={endDeleteMode}>
          <button aria-label={texts.deleteAction} onClick={() => void remove()}>
            <img src="/assets/images/ic_project_delete.png" width={60} height={60} alt="" />
          </button>
        </div>
      )}
    </article>
  );
}

/** The clip moves above its cover; until it has arrived, a sign says how far that is. */
function FinishedClip({ work }: { work: VideoTaskState }) {
  const texts = useTexts();
  const clip = useValue(work.clip);
  // On a low-end device a play sign stands over the cover and no video is played. Elsewhere the
  // same sign is the placeholder of the moving preview.
  if (clip.kind === 'ready') {
    const still = <img className={styles.sign} src="/assets/images/ic_play_white.png" alt="" />;
    return isLowEndDevice() ? (
      still
    ) : (
      <PooledVideoPreview source={clip.path} placeholder={still} className={styles.clip} />
    );
  }
  // Every kind besides 'ready' and 'failed' counts as still loading. After a failure the sign
  // becomes a button that starts the download again.
  if (clip.kind !== 'failed') return <i className={styles.loading} />;
  return (
    <button className={styles.sign} aria-label={texts.retryDownload} onClick={() => void videoWorks.loadClip(work)}>
      <DownloadIcon size={18} />
    </button>
  );
}

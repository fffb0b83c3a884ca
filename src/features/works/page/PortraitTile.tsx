/*
 * Draws one set of portraits as a tile that is redrawn when the batch's signal changes. The status
 * decides both the look and what a tap does: a finished set opens its result page, a failed one is
 * asked for again, and in between a tap does nothing. The cover is the first photo or, as long as
 * there is none, the profile's cover. When the picture of a finished set can't be shown, a
 * component without output takes its place and asks for the set to be mended.
 */
import { useEffect, useRef } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { aiPhotoResultRoute, appRouter } from '../../../navigation/routes';
import { AppImage } from '../../../ui/AppImage';
import { useFlight } from '../../../ui/flight';
import { BatchStatus, type PortraitWork, portraitBatches } from '../../portraits';
import coverStyles from '../WorkCover.module.css';
import { RenderProgress } from './RenderProgress';
import { StatusLine } from './WorkStatusLine';
import styles from './WorkTile.module.css';

/** Stands there until the picture has come anew. */
function Lost({ work }: { work: PortraitWork }) {
  // This runs as an effect, so rendering itself starts nothing. The void drops the result, because
  // React takes what an effect returns for its cleanup.
  useEffect(() => void portraitBatches.mend(work), [work]);
  return null;
}

/** The portraits of one set in the list, from the moment in which they were asked for. */
export function PortraitTile({ work }: { work: PortraitWork }) {
  const texts = useTexts();
  const { groupName, photoPaths, photoCount, profileCoverUrl, isUnread, taskState } = useValue(work.batch);
  // A negative timeLeft keeps the progress bar away, even while the set is being made.
  const { status, inLine, timeLeft } = taskState;
  const isDone = status === BatchStatus.done;
  const hasFailed = status === BatchStatus.failed;
  const tile = useRef<HTMLElement>(null);
  useFlight(tile, work, 'cover');

  function open(): void {
    if (!acceptTap()) return;
    if (isDone) void appRouter.push(aiPhotoResultRoute, {}, work);
    else if (hasFailed) void portraitBatches.retry(work);
  }

  // Failure goes before the place in line: a failed set with inLine 3 shows 'failed'. Otherwise 1
  // or more is 'waiting' and 0 is 'rendering'.
  const shown = hasFailed ? 'failed' : inLine >= 1 ? 'waiting' : 'rendering';
  const words = { failed: texts.failed, waiting: texts.queuing, rendering: texts.rendering };
  return (
    <article ref={tile} className={styles.tile}>
      <div className={coverStyles.cover} data-veiled={!isDone || undefined}>
        <AppImage source={photoPaths?.[0] ?? profileCoverUrl} failed={() => isDone && <Lost work={work} />} />
      </div>
      <button className={styles.open} aria-label={groupName} onClick={open} />
      <header>
        <span className={styles.chip}>{groupName}</span>
        {isUnread && <i className={styles.unread} />}
      </header>
      {!isDone && (
        <StatusLine key={shown} status={shown} hint={hasFailed && texts.tapToRestart}>
          {words[shown]}
        </StatusLine>
      )}
      {!isDone && !hasFailed && timeLeft >= 0 && <RenderProgress progress={work.progress} />}
      {isDone && photoCount >= 1 && (
        <span className={`${styles.chip} ${styles.duration}`}>{texts.photoCount(photoCount)}</span>
      )}
    </article>
  );
}

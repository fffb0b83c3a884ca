import { type CSSProperties, type ReactNode, useState } from 'react';
import { useValue } from '../../../common/signals';
import { TemplateId } from '../../../data/codes';
import type { PhotoPager } from '../../../editor/viewers/photo-pager';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { LoadingStars } from '../../../ui/LoadingStars';
import { DrawingRing, SensitiveVeil } from '../../creation';
import type { Backdrops } from './backdrops';
import styles from './EntryCover.module.css';
import type { EntryView, ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import { WishPhraseTicker } from './WishPhraseTicker';

interface EntryCoverProps {
  page: ResultPageState;
  entry: ResultEntry;
  /** Among the pages. */
  place: number;
  pager: PhotoPager;
  backdrops: Backdrops;
}

/** Stands in the place of a picture that isn't there yet, or mustn't be seen, and gives way to it. */
export function EntryCover(props: EntryCoverProps) {
  const isOpen = useValue(props.entry.open) !== undefined;
  /** Whoever comes back to a picture sees it at once. */
  const [wasOpen] = useState(isOpen);
  return !(isOpen && wasOpen) && <Cover {...props} isOpen={isOpen} />;
}

function Cover({ page, entry, place, pager, backdrops, isOpen }: EntryCoverProps & { isOpen: boolean }) {
  const view = useValue(entry.view);
  const { values, job } = useValue(entry.draw);
  const tellsFuture = values.template.id === TemplateId.crystalBall;
  const photo = useValue(pager.viewerOf(place).photo);
  const isVeiled = view.kind === 'ready' && view.isCovered;
  const { width, height } = isVeiled ? view.file.size : values.size;
  const backdrop = useValue(backdrops.of(isVeiled ? view.file.path : entry.before, isVeiled));
  return (
    <div className={styles.cover} data-gone={(isOpen && photo.kind !== 'loading') || undefined}>
      <div className={styles.frame} style={{ '--ratio': width / height } as CSSProperties}>
        {backdrop && <img src={backdrop} alt="" />}
      </div>
      <div key={view.kind} className={styles.state}>
        {view.kind === 'drawing' ? (
          <DrawingRing job={job} tips={entry.original && noTips} />
        ) : (
          contentOf(view, entry, page)
        )}
        {view.kind === 'drawing' && tellsFuture && <WishPhraseTicker />}
      </div>
    </div>
  );
}

/** For a picture that only becomes larger. */
const noTips = () => [];

function contentOf(view: EntryView, entry: ResultEntry, page: ResultPageState): ReactNode {
  if (view.kind === 'arriving') return <LoadingStars />;
  if (view.kind === 'refused') return <Refusal reason={view.reason} />;
  if (view.kind === 'failed') return <Failure why={view.why} entry={entry} page={page} />;
  return view.kind === 'ready' && view.isCovered && <SensitiveVeil />;
}

const Refusal = ({ reason }: { reason: string }) => (
  <div className={styles.failure}>
    <img src="/assets/images/ic_failed_tips.png" alt="" />
    <p>{reason}</p>
  </div>
);

function Failure({
  why,
  entry,
  page,
}: {
  why: 'draw' | 'picture' | 'sensitive';
  entry: ResultEntry;
  page: ResultPageState;
}) {
  const texts = useTexts();
  if (why === 'sensitive') return <Refusal reason={texts.sensitiveContentTryAnother} />;
  const { results } = page;
  return (
    <button
      className={styles.failure}
      onClick={() => {
        haptics.light();
        if (why === 'draw') results.retry(entry);
        else results.reload(entry);
      }}
    >
      <img src="/assets/images/ic_redo.png" alt="" />
      <p>{why === 'draw' ? texts.tapToRestart : texts.tapToReload}</p>
    </button>
  );
}

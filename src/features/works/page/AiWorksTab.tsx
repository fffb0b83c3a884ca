import { type CSSProperties, type ReactNode, useEffect, useRef } from 'react';
import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { homeTabs, selectHomeTab } from '../../home-tabs';
import { portraitBatches } from '../../portraits';
import { videoWorks } from '../video-works';
import styles from './AiWorksTab.module.css';
import { PortraitTile } from './PortraitTile';
import { useRowsInSight } from './rows-in-sight';
import { WorksEmptyCard } from './WorksEmptyCard';
import { WorkTile } from './WorkTile';

interface Work {
  id: string;
  /** Milliseconds since the epoch. */
  createdAt: number;
  tile: ReactNode;
}

/** The user's clips and portraits, or the way to a first one. */
export function AiWorksTab() {
  const texts = useTexts();
  const clips = useValue(videoWorks.list).map((work, index): Work => {
    const { createdAt } = work.item.peek();
    return { id: work.id, createdAt, tile: <WorkTile work={work} index={index} /> };
  });
  const portraits = useValue(portraitBatches.list).map((work): Work => {
    const { createdAt, taskState } = work.batch.peek();
    return { id: taskState.id, createdAt, tile: <PortraitTile work={work} /> };
  });
  const works = [...portraits, ...clips].sort((a, b) => b.createdAt - a.createdAt);
  if (works.length) return <WorksList works={works} />;
  return (
    <WorksEmptyCard
      title={texts.noProjectYet}
      message={texts.tryAiVideoEmpty}
      action={texts.letsCreate}
      onTap={() => selectHomeTab(0)}
    />
  );
}

/** Newest first. However many there are, only tiles in sight exist. */
function WorksList({ works }: { works: readonly Work[] }) {
  const list = useRef<HTMLDivElement>(null);
  const { columns, first, end } = useRowsInSight(list);
  const newest = works[0]?.id;
  const calls = useValue(homeTabs.callsToClips);
  const shown = useRef({ newest, calls });

  // A new work is what the user wants to see. Whoever merely comes back finds the list as it was.
  useEffect(() => {
    if (newest === shown.current.newest && calls === shown.current.calls) return;
    shown.current = { newest, calls };
    list.current?.scrollTo({ top: 0, behavior: 'smooth' });
  }, [newest, calls]);

  return (
    <div
      ref={list}
      className={styles.list}
      style={{ '--columns': columns, '--rows': Math.ceil(works.length / columns) } as CSSProperties}
    >
      <div className={styles.tiles}>
        {works.slice(first, end).map(({ id, tile }, place) => {
          const index = first + place;
          return (
            <div
              key={id}
              className={styles.place}
              style={{ '--column': index % columns, '--row': Math.floor(index / columns) } as CSSProperties}
            >
              {tile}
            </div>
          );
        })}
      </div>
    </div>
  );
}

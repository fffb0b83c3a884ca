import { type CSSProperties, useEffect, useRef } from 'react';
import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { homeTabs, selectHomeTab } from '../../home-tabs';
import type { VideoTaskState } from '../task';
import { videoWorks } from '../video-works';
import styles from './AiWorksTab.module.css';
import { useRowsInSight } from './rows-in-sight';
import { WorksEmptyCard } from './WorksEmptyCard';
import { WorkTile } from './WorkTile';

/** The user's clips, or the way to a first one. */
export function AiWorksTab() {
  const texts = useTexts();
  const works = useValue(videoWorks.list);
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
function WorksList({ works }: { works: readonly VideoTaskState[] }) {
  const list = useRef<HTMLDivElement>(null);
  const { columns, first, end } = useRowsInSight(list);
  const newest = works[0];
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
        {works.slice(first, end).map((work, place) => {
          const index = first + place;
          return (
            <div
              key={work.id}
              className={styles.place}
              style={{ '--column': index % columns, '--row': Math.floor(index / columns) } as CSSProperties}
            >
              <WorkTile work={work} index={index} />
            </div>
          );
        })}
      </div>
    </div>
  );
}

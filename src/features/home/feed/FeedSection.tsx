import { type CSSProperties, memo, useEffect, useRef } from 'react';
import { onAppEvent } from '../../../common/event-bus';
import { acceptTap } from '../../../common/tap';
import { EntrySource, spotlightLayout } from '../../../data/codes';
import type { DrawModel } from '../../../data/draw-model';
import { featureAreaOfTab } from '../../../data/feature-area';
import type { HomeTabModel } from '../../../data/home-config';
import { useTexts } from '../../../l10n/texts';
import { entrySourceArg, PageArgs } from '../../../navigation/page-args';
import { track } from '../../../tracking/events';
import { ArrowForwardIcon } from '../../../ui/icons';
import { NearBox } from '../../../ui/NearBox';
import { feedCardName, IndexSyncScrollEvent } from '../../home-tabs';
import { openModelItem, runTabHeaderAction } from '../../open';
import { featureAreaLabel, TemplateCoverCard } from '../../templates';
import { CardRow, scrollToMiddle } from './CardRow';
import styles from './FeedSection.module.css';
import { arrangementOf } from './layouts';

interface FeedSectionProps {
  tab: HomeTabModel;
  /** All that the feed has, this one included. */
  sections: readonly HomeTabModel[];
  /** The user sees it as soon as the page is there. */
  atFirst: boolean;
}

const sixCardsLayout = 9;

/** A titled group of templates. Far from the screen only its size is there. */
export const FeedSection = memo(({ tab, sections, atFirst }: FeedSectionProps) => {
  const arrangement = arrangementOf(tab);
  const { pattern, across, ratio, cards, blocks, narrowColumns, scrolls } = arrangement;
  const section = useRef<HTMLElement>(null);
  const row = useRef<HTMLDivElement>(null);
  const middle = useRef<number>(undefined);
  const isSpotlight = tab.layout === spotlightLayout;
  const look = {
    '--across': across,
    '--ratio': ratio,
    '--wide': blocks,
    '--narrow': narrowColumns,
    '--border': across > 3 || isSpotlight ? '1px' : '1.5px',
    '--shade': isSpotlight ? '0%' : ratio > 1 ? '30%' : '50%',
  } as CSSProperties;

  useEffect(
    () =>
      onAppEvent(IndexSyncScrollEvent, ({ target, groupId, index }) => {
        if (target !== 'home' || groupId !== tab.tabId) return;
        section.current?.scrollIntoView({ block: 'center' });
        middle.current = (Math.floor(index / cards) + 0.5) / blocks;
        if (row.current) scrollToMiddle(row.current, middle.current);
      }),
    [tab, cards, blocks],
  );

  return (
    <section
      ref={section}
      className={styles.section}
      data-pattern={pattern}
      data-filled={!scrolls || undefined}
      style={look}
    >
      <SectionHeader tab={tab} sections={sections} hasMore={!isSpotlight} />
      <NearBox className={styles.place} atFirst={atFirst}>
        <CardRow
          arrangement={arrangement}
          row={row}
          middle={middle}
          card={(template, position) => (
            <button
              key={position}
              aria-label={template.name}
              data-card={feedCardName(tab.tabId, position)}
              onClick={() => acceptTap() && openFrom(tab, template, sections)}
            >
              <TemplateCoverCard template={template} hasLogo={!isSpotlight} />
            </button>
          )}
        />
      </NearBox>
    </section>
  );
});

interface SectionHeaderProps extends Pick<FeedSectionProps, 'tab' | 'sections'> {
  hasMore: boolean;
}

function SectionHeader({ tab, sections, hasMore }: SectionHeaderProps) {
  const texts = useTexts();
  const title = tab.localTabName ?? tab.name;
  const [first] = tab.models;

  function act(): void {
    if (!acceptTap()) return;
    if (tab.layout === sixCardsLayout && first) openFrom(tab, first, sections);
    else runTabHeaderAction(tab);
  }

  return (
    <header className={styles.header}>
      <p>{featureAreaLabel(featureAreaOfTab(tab), texts)}</p>
      <h2>
        {hasMore ? (
          <button onClick={act}>
            <span>{title}</span>
            <ArrowForwardIcon size={16} className={styles.arrow} />
          </button>
        ) : (
          title
        )}
      </h2>
    </header>
  );
}

function openFrom(tab: HomeTabModel, template: DrawModel, sections: readonly HomeTabModel[]): void {
  track('NU_filter_choosetype', { model_id: template.id });
  const args = new PageArgs().set(entrySourceArg, EntrySource.homeSection);
  openModelItem(template, { args, group: tab, sections });
}

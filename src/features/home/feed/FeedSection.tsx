import { type CSSProperties, memo, useRef } from 'react';
import { acceptTap } from '../../../common/tap';
import { EntrySource } from '../../../data/codes';
import type { DrawModel } from '../../../data/draw-model';
import { featureAreaOfTab } from '../../../data/feature-area';
import type { HomeTabModel } from '../../../data/home-config';
import { useTexts } from '../../../l10n/texts';
import { entrySourceArg, PageArgs } from '../../../navigation/page-args';
import { track } from '../../../tracking/events';
import { ArrowForwardIcon } from '../../../ui/icons';
import { NearBox } from '../../../ui/NearBox';
import { InTurn } from '../../../ui/turns';
import { openModelItem, runTabHeaderAction } from '../../open';
import { featureAreaLabel, TemplateCoverCard } from '../../templates';
import { CardRow } from './CardRow';
import styles from './FeedSection.module.css';
import { arrangementOf } from './layouts';

interface FeedSectionProps {
  tab: HomeTabModel;
  /** The user sees it as soon as the page is there. */
  atFirst: boolean;
}

const spotlightLayout = 8;

/** A titled group of templates. Far from the screen only its size is there. */
export const FeedSection = memo(({ tab, atFirst }: FeedSectionProps) => {
  const arrangement = arrangementOf(tab);
  const { pattern, across, ratio, blocks, narrowColumns, scrolls } = arrangement;
  const place = useRef(0);
  const isSpotlight = tab.layout === spotlightLayout;
  const look = {
    '--across': across,
    '--ratio': ratio,
    '--wide': blocks,
    '--narrow': narrowColumns,
    '--border': across > 3 || isSpotlight ? '1px' : '1.5px',
    '--shade': isSpotlight ? '0%' : ratio > 1 ? '30%' : '50%',
  } as CSSProperties;
  return (
    <section className={styles.section} data-pattern={pattern} data-filled={!scrolls || undefined} style={look}>
      <SectionHeader tab={tab} hasMore={!isSpotlight} />
      <NearBox className={styles.place} atFirst={atFirst}>
        <CardRow
          arrangement={arrangement}
          place={place}
          card={(template, position, gridColumnStart) => (
            <button
              key={position}
              style={{ gridColumnStart }}
              aria-label={template.name}
              onClick={() => acceptTap() && openFrom(tab, template)}
            >
              <InTurn atOnce={atFirst}>
                <TemplateCoverCard template={template} />
              </InTurn>
            </button>
          )}
        />
      </NearBox>
    </section>
  );
});

function SectionHeader({ tab, hasMore }: { tab: HomeTabModel; hasMore: boolean }) {
  const texts = useTexts();
  const title = tab.localTabName ?? tab.name;
  return (
    <header className={styles.header}>
      <p>{featureAreaLabel(featureAreaOfTab(tab), texts)}</p>
      <h2>
        {hasMore ? (
          <button onClick={() => acceptTap() && runTabHeaderAction(tab)}>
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

function openFrom(tab: HomeTabModel, template: DrawModel): void {
  track('NU_filter_choosetype', { model_id: template.id });
  openModelItem(template, { args: new PageArgs().set(entrySourceArg, EntrySource.homeSection), group: tab });
}

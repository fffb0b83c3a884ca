import { type CSSProperties, memo } from 'react';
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
import { openModelItem, runTabHeaderAction } from '../../open';
import { featureAreaLabel, TemplateCoverCard } from '../../templates';
import styles from './FeedSection.module.css';
import { columnsOf, layoutOf } from './layouts';

interface FeedSectionProps {
  tab: HomeTabModel;
  /** The user sees it as soon as the page is there. */
  atFirst: boolean;
}

/** A titled group of templates. Far from the screen only its size is there. */
export const FeedSection = memo(({ tab, atFirst }: FeedSectionProps) => {
  const { arrangement, across, ratio, limit } = layoutOf(tab);
  const templates = tab.models.slice(0, limit);
  const { wide, narrow } = columnsOf(arrangement, templates.length);
  const sizes = {
    '--across': across,
    '--ratio': ratio,
    '--wide': wide,
    '--narrow': narrow,
    '--border': across > 3 ? '1px' : '1.5px',
    '--shade': ratio > 1 ? '30%' : '50%',
  } as CSSProperties;
  return (
    <section className={styles.section} data-arrangement={arrangement} style={sizes}>
      <SectionHeader tab={tab} hasMore={arrangement !== 'spotlight'} />
      <div className={styles.row}>
        <NearBox className={styles.track} atFirst={atFirst}>
          {templates.map((template, index) => (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: a section may hold a template twice
              key={index}
              aria-label={template.name}
              onClick={() => acceptTap() && openFrom(tab, template)}
            >
              <TemplateCoverCard template={template} atFirst={atFirst && index < 5} />
            </button>
          ))}
        </NearBox>
      </div>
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

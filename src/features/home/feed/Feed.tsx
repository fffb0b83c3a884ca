import { useEffect, useMemo } from 'react';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { track } from '../../../tracking/events';
import { type HomeContent, type HomeEntry, homeEntries } from '../../catalog';
import { HomeMissing } from '../HomeMissing';
import { ToolsGrid } from '../ToolsGrid';
import { Banners } from './Banners';
import styles from './Feed.module.css';
import { FeedSection } from './FeedSection';
import { InspirationStrip } from './InspirationStrip';

/** The home page's long list. */
export function Feed({ content }: { content: HomeContent }) {
  const entries = useMemo(() => homeEntries(content.tabs), [content.tabs]);
  useEffect(() => track('AInewuser_list_success'), []);
  if (!entries.length) return <HomeMissing />;

  function viewOf(entry: HomeEntry, index: number) {
    if (entry.kind === 'tools') return <ToolsGrid content={content} />;
    if (entry.kind === 'banners') return <Banners cards={entry.cards} isOnTop={index === 0} />;
    if (entry.kind === 'inspiration') return <InspirationStrip tab={entry.tab} cards={entry.cards} />;
    return entry.kind === 'section' && <FeedSection tab={entry.tab} atFirst={index < 4} />;
  }
  return (
    <div className={styles.feed} data-pictures-first={entries[0]?.kind === 'banners' || undefined}>
      {entries.map((entry, index) => (
        <div
          // biome-ignore lint/suspicious/noArrayIndexKey: several tabs may have the same id
          key={`${index} ${'tab' in entry ? entry.tab.tabId : entry.kind}`}
        >
          {viewOf(entry, index)}
        </div>
      ))}
      <p className={styles.end}>{fixedTexts.moreIsComing}</p>
    </div>
  );
}

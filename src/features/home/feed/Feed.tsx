import { useEffect, useMemo } from 'react';
import { track } from '../../../tracking/events';
import { type HomeContent, type HomeEntry, homeEntries } from '../../catalog';
import { HomeMissing } from '../HomeMissing';
import { ToolsGrid } from '../ToolsGrid';
import { Banners } from './Banners';
import styles from './Feed.module.css';
import { FeedSection } from './FeedSection';
import { InspirationStrip } from './InspirationStrip';
import { WishFooter } from './WishFooter';

/** What the user looks at stays where it is when a newer list has more above it. Several tabs may have the same id. */
function withKeys(entries: readonly HomeEntry[]): readonly (HomeEntry & { key: string })[] {
  const counts = new Map<string, number>();
  return entries.map((entry) => {
    const id = 'tab' in entry ? entry.tab.tabId : entry.kind;
    const count = counts.get(id) ?? 0;
    counts.set(id, count + 1);
    return { ...entry, key: `${id} ${count}` };
  });
}

/** The home page's long list. */
export function Feed({ content }: { content: HomeContent }) {
  const entries = useMemo(() => withKeys(homeEntries(content.tabs)), [content.tabs]);
  const sections = useMemo(() => entries.flatMap((entry) => (entry.kind === 'section' ? [entry.tab] : [])), [entries]);
  useEffect(() => track('AInewuser_list_success'), []);
  if (!entries.length) return <HomeMissing />;

  function viewOf(entry: HomeEntry, index: number) {
    if (entry.kind === 'tools') return <ToolsGrid content={content} />;
    if (entry.kind === 'banners') return <Banners cards={entry.cards} isOnTop={index === 0} />;
    if (entry.kind === 'inspiration') return <InspirationStrip tab={entry.tab} cards={entry.cards} />;
    return entry.kind === 'section' && <FeedSection tab={entry.tab} sections={sections} atFirst={index < 4} />;
  }
  return (
    <div className={styles.feed} data-pictures-first={entries[0]?.kind === 'banners' || undefined}>
      {entries.map((entry, index) => (
        <div key={entry.key}>{viewOf(entry, index)}</div>
      ))}
      <WishFooter />
    </div>
  );
}

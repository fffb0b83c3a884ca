import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { clamp } from '../common/numbers';
import styles from './TabStrip.module.css';

interface TabStripProps {
  tabs: readonly ReactNode[];
  /** None is chosen when this is the place of no tab: of two strips, one may have the chosen one. */
  selected: number;
  onSelect: (index: number) => void;
  /** What shows the chosen tab: a line as wide as the tab or shorter, a ground behind it, a small dash. */
  mark: 'short' | 'full' | 'pill' | 'dash';
  className?: string | undefined;
}

/** Tabs in a row that scrolls when they don't fit; a mark slides to the chosen one. */
export function TabStrip({ tabs, selected, onSelect, mark, className = '' }: TabStripProps) {
  const strip = useRef<HTMLDivElement>(null);
  const line = useRef<HTMLDivElement>(null);
  /** The tab that the strip was scrolled to last. */
  const inMiddle = useRef(-1);

  // Drawn without a state of its own. The observer knows the tabs' widths before anything is painted; to ask for them here
  // would lay out the whole page once more.
  useLayoutEffect(() => {
    const tabs = strip.current?.querySelectorAll('button') ?? [];
    const observer = new ResizeObserver(() => {
      const tab = tabs[selected];
      if (!line.current || !strip.current) return;
      const { offsetLeft = 0, offsetWidth = 0 } = tab ?? {};
      line.current.style.translate = `${offsetLeft}px`;
      line.current.style.width = `${offsetWidth}px`;
      if (!tab || inMiddle.current === selected) return;
      inMiddle.current = selected;
      strip.current.scrollTo({ left: offsetLeft - (strip.current.clientWidth - offsetWidth) / 2, behavior: 'smooth' });
    });
    for (const tab of tabs) observer.observe(tab);
    return () => observer.disconnect();
  });

  function walk({ key }: KeyboardEvent): void {
    if (key !== 'ArrowLeft' && key !== 'ArrowRight') return;
    const next = clamp(selected + (key === 'ArrowRight' ? 1 : -1), 0, tabs.length - 1);
    strip.current?.querySelectorAll('button')[next]?.focus();
    onSelect(next);
  }

  return (
    <div ref={strip} className={`${styles.strip} ${className}`} role="tablist" data-scrolls onKeyDown={walk}>
      <div ref={line} className={styles.mark} data-kind={mark} />
      {tabs.map((tab, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: a tab is known by its place
          key={index}
          role="tab"
          aria-selected={index === selected}
          tabIndex={index === clamp(selected, 0, tabs.length - 1) ? 0 : -1}
          onClick={() => onSelect(index)}
        >
          {tab}
        </button>
      ))}
    </div>
  );
}

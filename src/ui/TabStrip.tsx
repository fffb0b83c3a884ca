import { type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { clamp } from '../common/numbers';
import styles from './TabStrip.module.css';

interface TabStripProps {
  tabs: readonly ReactNode[];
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

  // Drawn without a state of its own: the tabs' widths are known only once they stand there.
  useLayoutEffect(() => {
    const place = () => {
      const tab = strip.current?.querySelectorAll('button')[selected];
      if (!tab || !line.current) return;
      line.current.style.translate = `${tab.offsetLeft}px`;
      line.current.style.width = `${tab.offsetWidth}px`;
    };
    place();
    const observer = new ResizeObserver(place);
    for (const tab of strip.current?.querySelectorAll('button') ?? []) observer.observe(tab);
    return () => observer.disconnect();
  });

  useEffect(() => {
    const tab = strip.current?.querySelectorAll('button')[selected];
    if (!strip.current || !tab) return;
    const left = tab.offsetLeft - (strip.current.clientWidth - tab.offsetWidth) / 2;
    strip.current.scrollTo({ left, behavior: 'smooth' });
  }, [selected]);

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
          tabIndex={index === selected ? 0 : -1}
          onClick={() => onSelect(index)}
        >
          {tab}
        </button>
      ))}
    </div>
  );
}

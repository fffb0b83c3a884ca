import type { CSSProperties } from 'react';
import styles from './PageDots.module.css';

interface PageDotsProps {
  count: number;
  current: number;
  /** How long a page stands that turns by itself, in milliseconds; a dot shows how much of that has passed. */
  duration?: number;
}

/** Shows which of some pages is seen. */
export function PageDots({ count, current, duration }: PageDotsProps) {
  return (
    <div
      className={styles.dots}
      data-runs={duration !== undefined || undefined}
      style={{ '--duration': `${duration}ms` } as CSSProperties}
    >
      {Array.from({ length: count }, (_, page) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
        <i key={page} aria-current={page === current || undefined} />
      ))}
    </div>
  );
}

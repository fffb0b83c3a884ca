import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react';
import { appLogWarning } from '../common/logger';
import styles from './LoadMoreScrollArea.module.css';

interface LoadMoreScrollAreaProps {
  /** Loads the next page; does nothing when there is none. */
  loadMore: () => Promise<unknown>;
  enabled?: boolean;
  className?: string | undefined;
  children: ReactNode;
}

/** A list that scrolls and asks for more shortly before its end. */
export function LoadMoreScrollArea({ loadMore, enabled = true, className = '', children }: LoadMoreScrollAreaProps) {
  const area = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const isLoading = useRef(false);

  function ask(): void {
    const { current: list } = area;
    if (!enabled || isLoading.current || !list) return;
    if (list.scrollHeight - list.clientHeight - list.scrollTop > 250) return;
    isLoading.current = true;
    void loadMore()
      .catch((error) => appLogWarning('More of a list could not be loaded', error))
      .finally(() => {
        isLoading.current = false;
      });
  }

  // Pages too short to fill the screen can't be scrolled, so each that arrives asks for the next one.
  const grown = useEffectEvent(() => {
    const { current: list } = area;
    if (content.current?.offsetHeight && list && list.scrollHeight <= list.clientHeight) ask();
  });
  useEffect(() => {
    const observer = new ResizeObserver(() => grown());
    if (content.current) observer.observe(content.current);
    return () => observer.disconnect();
  }, []);

  return (
    <div ref={area} className={`${styles.area} ${className}`} data-scrolls onScroll={ask}>
      <div ref={content}>{children}</div>
    </div>
  );
}

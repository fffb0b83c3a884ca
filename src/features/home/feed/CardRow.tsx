import { type ReactNode, type RefObject, useLayoutEffect, useState } from 'react';
import type { DrawModel } from '../../../data/draw-model';
import { hostWindow } from '../../../platform/window';
import styles from './FeedSection.module.css';
import type { CardArrangement } from './layouts';

interface CardRowProps {
  arrangement: CardArrangement;
  row: RefObject<HTMLDivElement | null>;
  /**
   * Which part of its length stands in the middle, from 0 to 1. It outlives the row, which is gone while the section is far
   * from the screen.
   */
  middle: RefObject<number | undefined>;
  card: (template: DrawModel, position: number) => ReactNode;
}

/** How many blocks are in sight before anybody scrolls; a wide window shows more than a phone. */
function firstBlocks({ pattern, across }: CardArrangement): number {
  const wideness = Math.max(1, hostWindow.metrics().size.width / 640);
  return Math.ceil((pattern === 'fives' ? 1.2 : across + 0.5) * wideness);
}

export function scrollToMiddle(row: HTMLElement, middle: number): void {
  row.scrollLeft = middle * row.scrollWidth - row.clientWidth / 2;
}

/** Cards that scroll sideways. Only those in sight and a few beside them exist. */
export function CardRow({ arrangement, row, middle, card }: CardRowProps) {
  const { templates, cards, columns, blocks } = arrangement;
  const [[from, to], setRange] = useState<readonly [number, number]>(() => [0, firstBlocks(arrangement)]);

  function look(): void {
    if (!row.current) return;
    const { scrollLeft, clientWidth, scrollWidth } = row.current;
    middle.current = (scrollLeft + clientWidth / 2) / scrollWidth;
    const blockAt = (left: number) => (left / scrollWidth) * blocks;
    const first = Math.max(0, Math.floor(blockAt(scrollLeft - clientWidth / 2)));
    const last = Math.ceil(blockAt(scrollLeft + 1.5 * clientWidth));
    if (first !== from || last !== to) setRange([first, last]);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the row comes back
  useLayoutEffect(() => {
    if (!row.current || middle.current === undefined) return;
    scrollToMiddle(row.current, middle.current);
    look();
  }, []);

  return (
    <div ref={row} className={styles.row} onScroll={look} onPointerDown={look}>
      <div className={styles.track}>
        {from > 0 && <i style={{ gridColumn: `1 / span ${from * columns}` }} />}
        {templates.slice(from * cards, to * cards).map((template, index) => card(template, from * cards + index))}
      </div>
    </div>
  );
}

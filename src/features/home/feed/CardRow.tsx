import { type ReactNode, type RefObject, useLayoutEffect, useRef, useState } from 'react';
import type { DrawModel } from '../../../data/draw-model';
import { hostWindow } from '../../../platform/window';
import styles from './FeedSection.module.css';
import type { CardArrangement } from './layouts';

interface CardRowProps {
  arrangement: CardArrangement;
  /** How far it is scrolled. It outlives the row, which is gone while the section is far from the screen. */
  place: RefObject<number>;
  card: (template: DrawModel, position: number, column: number | undefined) => ReactNode;
}

/** How many blocks are in sight before anybody scrolls; a wide window shows more than a phone. */
function firstBlocks({ pattern, across }: CardArrangement): number {
  const wideness = Math.max(1, hostWindow.metrics().size.width / 640);
  return Math.ceil((pattern === 'fives' ? 1.2 : across + 0.5) * wideness);
}

/** Cards that scroll sideways. Only those in sight and a few beside them exist. */
export function CardRow({ arrangement, place, card }: CardRowProps) {
  const { templates, cards, columns, blocks } = arrangement;
  const row = useRef<HTMLDivElement>(null);
  const [[from, to], setRange] = useState<readonly [number, number]>(() => [0, firstBlocks(arrangement)]);

  function look(): void {
    if (!row.current) return;
    const { scrollLeft, clientWidth, scrollWidth } = row.current;
    place.current = scrollLeft;
    const blockAt = (left: number) => (left / scrollWidth) * blocks;
    const first = Math.max(0, Math.floor(blockAt(scrollLeft - clientWidth / 2)));
    const last = Math.ceil(blockAt(scrollLeft + 1.5 * clientWidth));
    if (first !== from || last !== to) setRange([first, last]);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the row comes back
  useLayoutEffect(() => {
    if (!row.current || !place.current) return;
    row.current.scrollLeft = place.current;
    look();
  }, []);

  return (
    <div ref={row} className={styles.row} onScroll={look} onPointerDown={look}>
      <div className={styles.track}>
        {templates.slice(from * cards, to * cards).map((template, index) => {
          // The others follow the first one by themselves.
          const column = index === 0 ? from * columns + 1 : undefined;
          return card(template, from * cards + index, column);
        })}
      </div>
    </div>
  );
}

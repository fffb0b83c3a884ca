import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { Off } from '../common/scope';
import { atLeisure, inTurn } from './turns';

const listeners = new WeakMap<Element, (isNear: boolean) => void>();

/** One for all: a screen's height above and below, half a width to either side, also in lists that scroll sideways. */
const observer = new IntersectionObserver(
  (entries) => {
    for (const { target, isIntersecting } of entries) listeners.get(target)?.(isIntersecting);
  },
  { rootMargin: '100% 50%', scrollMargin: '100% 50%' },
);

/** Boxes far from the screen that still have their content, those that left first in front. */
const keeping = new Set<() => void>();
const mostKept = 60;

/** Scrolling back and forth costs next to nothing while the content stays, so only the oldest has to go. */
function emptyLater(empty: () => void): Off {
  keeping.add(empty);
  const [oldest] = keeping;
  if (oldest && keeping.size > mostKept) {
    keeping.delete(oldest);
    oldest();
  }
  return () => keeping.delete(empty);
}

interface NearBoxProps {
  /** Gives the box its size, whether its content is there or not. */
  className?: string | undefined;
  /** The user sees it as soon as the page is there. */
  atFirst?: boolean | undefined;
  children: ReactNode;
}

/** A box that gets its content when it comes near the screen and loses it far away, so that a list may be as long as it likes. */
export function NearBox({ className, atFirst = false, children }: NearBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  const [isFilled, setFilled] = useState(atFirst);
  useEffect(() => {
    const { current: element } = box;
    if (!element) return;
    let stop: Off = () => undefined;
    listeners.set(element, (isNear) => {
      stop();
      if (isNear && !isFilled) stop = inTurn(() => setFilled(true));
      if (!isNear && !isFilled && keeping.size < mostKept) stop = atLeisure(() => setFilled(true));
      if (!isNear && isFilled) stop = emptyLater(() => setFilled(false));
    });
    observer.observe(element);
    return () => {
      stop();
      observer.unobserve(element);
    };
  }, [isFilled]);
  return (
    <div ref={box} className={className}>
      {isFilled && children}
    </div>
  );
}

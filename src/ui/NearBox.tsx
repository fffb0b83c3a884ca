import { type ReactNode, useEffect, useRef, useState } from 'react';
import type { Off } from '../common/scope';
import { inTurn } from './turns';

const listeners = new WeakMap<Element, (isNear: boolean) => void>();

/** One for all: a screen's height above and below, half a width to either side, also in lists that scroll sideways. */
const observer = new IntersectionObserver(
  (entries) => {
    for (const { target, isIntersecting } of entries) listeners.get(target)?.(isIntersecting);
  },
  { rootMargin: '100% 50%', scrollMargin: '100% 50%' },
);

interface NearBoxProps {
  /** Gives the box its size, whether its content is there or not. */
  className?: string | undefined;
  /** The user sees it as soon as the page is there. */
  atFirst?: boolean | undefined;
  children: ReactNode;
}

/** A box whose content exists only while it is on the screen or about to be, so that a list may be as long as it likes. */
export function NearBox({ className, atFirst = false, children }: NearBoxProps) {
  const box = useRef<HTMLDivElement>(null);
  const [isNear, setNear] = useState(atFirst);
  useEffect(() => {
    const { current: element } = box;
    if (!element) return;
    let stop: Off = () => undefined;
    listeners.set(element, (isNow) => {
      stop();
      if (isNow) stop = inTurn(() => setNear(true));
      else setNear(false);
    });
    observer.observe(element);
    return () => {
      stop();
      observer.unobserve(element);
    };
  }, []);
  return (
    <div ref={box} className={className}>
      {isNear && children}
    </div>
  );
}

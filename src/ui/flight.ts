import { type RefObject, useLayoutEffect } from 'react';
import { hostWindow } from '../platform/window';
import { motionTime } from './motion';

interface Place {
  element: HTMLElement;
  /** Whether all of the picture shows there, or as much as fills the place. */
  fit: 'contain' | 'cover';
}

/** Where each thing's picture stands. While pages change it stands on both; then this is the newer place. */
const places = new WeakMap<object, Place>();

/** The picture of a thing flies from page to page, when both have a place for it. */
export function useFlight(ref: RefObject<HTMLElement | null>, thing: object, fit: Place['fit']): void {
  useLayoutEffect(() => {
    if (!ref.current) return;
    const before = places.get(thing);
    const place = { element: ref.current, fit };
    places.set(thing, place);
    if (before?.element.isConnected && before.element !== place.element) void fly(before, place);
    return () => {
      if (places.get(thing) === place) places.delete(thing);
    };
  }, [ref, thing, fit]);
}

/** Lets the picture in one place fly to another. Nothing flies to or from where nobody sees it. */
export async function fly(from: Place, to: Place, ms = 300): Promise<void> {
  const duration = motionTime(to.element, ms);
  // The last of those that fill the place lies on top; others are signs, or belong to pages beside the one in front.
  const picture = [...from.element.querySelectorAll('img')].findLast(
    (image) =>
      image.naturalWidth > 0 &&
      image.width > from.element.clientWidth / 2 &&
      !from.element.contains(image.closest('[inert]')),
  );
  if (!picture || duration < 50) return;
  const ratio = picture.naturalWidth / picture.naturalHeight;
  const ways = [from, to].map((place) => pictureIn(place, ratio));
  if (!ways.every(isSeen)) return;

  const flying = new Image();
  flying.src = picture.currentSrc;
  flying.alt = '';
  // Laid out once, whole and as large as it gets; after that it is only moved.
  const wholeWidths = ways.map(({ width, height }) => Math.max(width, height * ratio));
  const width = Math.max(...wholeWidths);
  flying.style.cssText = `position:fixed;z-index:5;inset:0 auto auto 0;width:${width}px;height:${width / ratio}px;transform-origin:0 0;pointer-events:none`;
  document.body.append(flying);
  for (const { element } of [from, to]) element.animate({ visibility: ['hidden', 'hidden'] }, duration);

  const options = { duration, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)', fill: 'forwards' } as const;
  const frames = ways.map((shown, index) => {
    const scale = (wholeWidths[index] as number) / width;
    const cutX = (width * scale - shown.width) / 2;
    const cutY = ((width / ratio) * scale - shown.height) / 2;
    return {
      transform: `translate(${shown.left - cutX}px, ${shown.top - cutY}px) scale(${scale})`,
      clipPath: `inset(${cutY / scale}px ${cutX / scale}px round ${8 / scale}px)`,
    };
  });
  // Apart from each other, since the browser moves things by itself only while nothing else changes with them.
  flying.animate({ clipPath: frames.map(({ clipPath }) => clipPath) }, options);
  await flying.animate({ transform: frames.map(({ transform }) => transform) }, options).finished;
  // There a large picture may still be on its way. Whoever leaves meanwhile takes this one along.
  for (const end = performance.now() + 1000; isInFront(to) && isEmpty(to) && performance.now() < end; ) {
    await new Promise(requestAnimationFrame);
  }
  // The place may have a shade or an edge that the picture lacks.
  await flying.animate({ opacity: 0 }, 100).finished;
  flying.remove();
}

const isInFront = ({ element }: Place): boolean => !element.closest('[inert]');

const isEmpty = ({ element }: Place): boolean =>
  element.querySelector('[data-state="loading"]') !== null && !element.querySelector('[data-state="shown"]');

/** Where the picture lies once its page stands still. */
function pictureIn({ element, fit }: Place, ratio: number): DOMRect {
  const { left, top, width, height } = hostWindow.placeOf(element);
  const page = element.closest('[data-phase]');
  const moved = page ? hostWindow.placeOf(page).left : 0;
  const shownWidth = fit === 'contain' ? Math.min(width, height * ratio) : width;
  const shownHeight = fit === 'contain' ? shownWidth / ratio : height;
  return new DOMRect(
    left - moved + (width - shownWidth) / 2,
    top + (height - shownHeight) / 2,
    shownWidth,
    shownHeight,
  );
}

const isSeen = ({ top, bottom, width }: DOMRect): boolean =>
  width > 0 && bottom > 0 && top < hostWindow.metrics().size.height;

import { type ReactNode, type RefCallback, useCallback } from 'react';
import { hostWindow } from '../platform/window';
import { type Close, showPopupRoute } from './dialogs';
import styles from './Spotlight.module.css';

/** What guides can point at, while it is mounted. */
const targets = new Map<string, HTMLElement>();

/** Lets guides point at an element by a name. */
export function useSpotlightTarget<E extends HTMLElement>(name: string): RefCallback<E> {
  return useCallback(
    (element) => {
      if (!element) return;
      targets.set(name, element);
      return () => {
        if (targets.get(name) === element) targets.delete(name);
      };
    },
    [name],
  );
}

interface SpotlightOptions {
  /** How much larger than the target the hole is, on each side. */
  padding?: number;
  radius?: number;
  barrierColor?: string;
  duration?: number;
}

/**
 * Darkens the screen but for a hole over the target, which the view beside it explains. Taps reach the view only.
 * Shows nothing when the target isn't on screen.
 */
export async function showSpotlight<Result = boolean>(
  name: string,
  view: (close: Close<Result>, hole: DOMRect) => ReactNode,
  { padding = 0, radius = 0, barrierColor = '#000000b3', duration = 200 }: SpotlightOptions = {},
): Promise<Result | undefined> {
  const target = targets.get(name);
  const { x, y, width, height, right, bottom } = target ? hostWindow.placeOf(target) : new DOMRect();
  const { size } = hostWindow.metrics();
  if (width === 0 || height === 0 || right <= 0 || bottom <= 0 || x >= size.width || y >= size.height) return undefined;

  const hole = new DOMRect(x - padding, y - padding, width + 2 * padding, height + 2 * padding);
  return showPopupRoute<Result>(
    (close) => (
      <>
        <div
          className={styles.hole}
          style={{
            left: hole.x,
            top: hole.y,
            width: hole.width,
            height: hole.height,
            borderRadius: radius,
            color: barrierColor,
          }}
        />
        <div className={styles.view}>{view(close, hole)}</div>
      </>
    ),
    { barrierColor: 'transparent', duration },
  );
}

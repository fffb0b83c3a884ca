import { type PointerEvent, type ReactNode, useRef } from 'react';
import type { Source } from '../../platform/pictures';
import styles from './CropPanel.module.css';
import { CropPhoto } from './CropPhoto';
import type { CropView } from './crop-view';

interface Slot {
  photo?: Source | undefined;
  view: CropView;
  isMirrored?: boolean;
}

type ForSlot = (isFirst: boolean) => ReactNode;

interface CropPanelProps {
  slots: readonly [Slot, Slot];
  /** The photos change places, in a short while. */
  isSwapped?: boolean;
  onTap(isFirst: boolean): void;
  /** Stands where there is no photo yet. */
  placeholder: ForSlot;
  /** Above each photo. */
  label?: ForSlot;
  /** On each photo. */
  overlay?: ForSlot;
  /** Below each photo; it moves with it. */
  below?: ForSlot;
}

/** Two photos side by side, each to be moved and zoomed under its window. */
export function CropPanel({ slots, isSwapped = false, onTap, placeholder, label, overlay, below }: CropPanelProps) {
  return (
    <div className={styles.panel}>
      {label && (
        <div className={styles.labels}>
          {label(true)}
          {label(false)}
        </div>
      )}
      <div className={styles.slots} data-swapped={isSwapped || undefined}>
        {slots.map(({ photo, view, isMirrored = false }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the places are fixed
          <div key={index} className={styles.slot}>
            <Window onTap={() => onTap(index === 0)}>
              {photo ? <CropPhoto view={view} photo={photo} isMirrored={isMirrored} /> : placeholder(index === 0)}
              {photo && overlay && <div className={styles.overlay}>{overlay(index === 0)}</div>}
            </Window>
            {below?.(index === 0)}
          </div>
        ))}
      </div>
    </div>
  );
}

function Window({ onTap, children }: { onTap(): void; children: ReactNode }) {
  const start = useRef({ x: 0, y: 0 });
  /** With a mouse, a photo that was dragged counts as clicked too. */
  const isTap = ({ clientX, clientY }: Pick<PointerEvent, 'clientX' | 'clientY'>) =>
    Math.hypot(clientX - start.current.x, clientY - start.current.y) < 8;
  return (
    <div
      className={styles.window}
      onPointerDown={({ clientX: x, clientY: y }) => {
        start.current = { x, y };
      }}
      onClick={(event) => isTap(event) && onTap()}
    >
      {children}
    </div>
  );
}

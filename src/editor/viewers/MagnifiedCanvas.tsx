import { useMemo, useRef } from 'react';
import { CanvasView, type DrawsItself } from '../CanvasView';
import type { ZoomCanvas } from '../core/zoom-canvas';
import { followWithLens } from './lens';
import styles from './MagnifiedCanvas.module.css';

interface MagnifiedCanvasProps {
  canvas: ZoomCanvas;
  name?: string;
  /** How far the lens stays away from the edges. */
  side?: number;
  top?: number;
}

/** A canvas to paint on, with a lens that shows what the finger covers. */
export function MagnifiedCanvas({ canvas, name, side = 16, top = 16 }: MagnifiedCanvasProps) {
  const lens = useRef<HTMLCanvasElement>(null);
  const magnified = useMemo<DrawsItself>(
    () => ({
      attach(element) {
        const leave = canvas.attach(element);
        const stop = followWithLens(canvas, element, lens.current as HTMLCanvasElement, { side, top });
        return () => {
          stop();
          leave();
        };
      },
    }),
    [canvas, side, top],
  );
  return (
    <div className={styles.box}>
      <canvas ref={lens} className={styles.lens} hidden aria-hidden />
      <CanvasView canvas={magnified} {...(name && { name })} />
    </div>
  );
}

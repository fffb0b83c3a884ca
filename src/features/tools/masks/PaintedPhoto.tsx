import type { ReactNode } from 'react';
import { useValue } from '../../../common/signals';
import type { StrokeBoard } from '../../../editor/boards/stroke-board';
import { PhotoBox } from '../../../editor/PhotoBox';
import { MagnifiedCanvas } from '../../../editor/viewers/MagnifiedCanvas';
import { fixedTexts } from '../../../l10n/fixed-texts';
import type { Brushes } from './brushes';
import styles from './PaintedPhoto.module.css';

interface PaintedPhotoProps {
  board: StrokeBoard;
  brushes: Brushes;
  /** Of the next stroke, where its size is shown. */
  color: string;
  /** Lies on the photo, below the sample of the brush. */
  children?: ReactNode;
}

/** A photo under the brush, which shows while it is being set. */
export function PaintedPhoto({ board, brushes, color, children }: PaintedPhotoProps) {
  const { width, opacity } = useValue(brushes.brush);
  const isSetting = useValue(brushes.isSetting);
  const ground = `color-mix(in srgb, ${color} ${100 * Math.min(opacity, 0.7)}%, transparent)`;
  return (
    <div className={styles.photo}>
      <PhotoBox photo={board.photo}>
        <MagnifiedCanvas canvas={board.canvas} name={fixedTexts.image} top={72} />
      </PhotoBox>
      {children}
      <div
        className={styles.size}
        data-shown={isSetting || undefined}
        style={{ width, height: width, background: ground }}
      />
    </div>
  );
}

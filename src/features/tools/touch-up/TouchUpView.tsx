import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { maskPreview, touchedUp } from '../../../editor/boards/looks';
import type { StrokeBoard } from '../../../editor/boards/stroke-board';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { CompareButton, PictureBefore } from '../../creation';
import { PaintedPhoto } from '../masks/PaintedPhoto';
import type { ToolViewProps } from '../table';
import { EraserPanel } from './EraserPanel';
import styles from './TouchUpView.module.css';
import { touchUpOf } from './touch-up';

/** Covers the page while a result is touched up. */
export function TouchUpView({ session }: ToolViewProps) {
  const texts = useTexts();
  const { brushes, open } = touchUpOf(session);
  const retouched = useValue(open);
  const isPen = useValue(brushes.chosen) === 1;
  const [isHeld, setHeld] = useState(false);
  /** The board that shows what is painted. */
  const [previewed, setPreviewed] = useState<StrokeBoard>();
  if (!retouched) return null;
  const { board, before } = retouched;
  const isPreview = board === previewed;
  const hold = () => {
    haptics.light();
    setHeld(true);
  };
  function look(): void {
    if (!acceptTap()) return;
    haptics.light();
    board.look = isPreview ? touchedUp : maskPreview;
    setPreviewed(isPreview ? undefined : board);
  }
  return (
    <div className={styles.view}>
      <div className={styles.stage}>
        <PaintedPhoto board={board} brushes={brushes} color={isPen ? '#ffffff' : '#ff66c3'}>
          <PictureBefore viewer={{ photo: board.photo, view: board.canvas.view }} source={before} isShown={isHeld} />
        </PaintedPhoto>
        <div className={styles.bar}>
          <button aria-label={fixedTexts.showPainted} aria-pressed={isPreview} onClick={look}>
            <img src={`/assets/images/${isPreview ? 'ic_mosaic2' : 'ic_mosaic'}.webp`} width={33} alt="" />
          </button>
          <UndoButtons board={board} undo={texts.undo} />
          <CompareButton onHold={hold} onLetGo={() => setHeld(false)} />
        </div>
      </div>
      <EraserPanel session={session} retouched={retouched} />
    </div>
  );
}

function UndoButtons({ board, undo }: { board: StrokeBoard; undo: string }) {
  const { kept, undone } = useValue(board.strokes);
  return (
    <span>
      <button aria-label={undo} disabled={!kept.length} onClick={() => board.undo()}>
        <img src={`/assets/images/${kept.length ? 'ic_withdraw_white' : 'ic_withdraw'}.png`} width={20} alt="" />
      </button>
      <button aria-label={fixedTexts.redo} disabled={!undone.length} onClick={() => board.redo()}>
        <img src={`/assets/images/${undone.length ? 'ic_forward_white' : 'ic_forward'}.png`} width={20} alt="" />
      </button>
    </span>
  );
}

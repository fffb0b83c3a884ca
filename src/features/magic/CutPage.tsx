import { useState } from 'react';
import type { StrokeBoard } from '../../editor/boards/stroke-board';
import { CanvasView } from '../../editor/CanvasView';
import { CutBox } from '../../editor/crop/cut-box';
import { fixedTexts } from '../../l10n/fixed-texts';
import { useTexts } from '../../l10n/texts';
import type { Rect } from '../../platform/window';
import { BackAppBar } from '../../ui/BackAppBar';
import { RoundIconButton } from '../../ui/buttons';
import { type Close, showPopupRoute } from '../../ui/dialogs';
import { CheckIcon, CloseIcon } from '../../ui/icons';
import styles from './CutPage.module.css';

function CutPage({ board, cut, close }: { board: StrokeBoard; cut: Rect; close: Close<Rect> }) {
  const texts = useTexts();
  const [box] = useState(() => new CutBox(board, cut));
  return (
    <div className={styles.page}>
      <BackAppBar title={texts.cropRatio} leading={<span />} />
      <main className={styles.area} style={{ height: board.canvas.area?.height }}>
        <CanvasView canvas={box} name={fixedTexts.image} />
        <svg ref={(element) => element?.append(box.shapes)} aria-hidden="true" />
      </main>
      <footer className={styles.answers}>
        <RoundIconButton name={texts.cancel} icon={<CloseIcon />} onTap={() => close()} />
        <RoundIconButton name={texts.done} icon={<CheckIcon />} onTap={() => close(box.cut)} />
      </footer>
    </div>
  );
}

/** Lets the user choose the part of a photo that is drawn; nothing when it stays as it is. */
export const askForCut = (board: StrokeBoard, cut: Rect): Promise<Rect | undefined> =>
  showPopupRoute<Rect>((close) => <CutPage board={board} cut={cut} close={close} />, { barrierColor: 'transparent' });

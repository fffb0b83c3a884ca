import { useEffect, useMemo, useState } from 'react';
import { lassoBrush, markingBrush, newMaskBoard, renderStrokeMask } from '../../src/editor/boards/mask-board';
import { CanvasView } from '../../src/editor/CanvasView';
import type { Source } from '../../src/platform/pictures';
import { BoardControls } from '../board-controls';
import { Result, useTrialPhoto } from '../trial-photos';

function Mask({ photo }: { photo: Source }) {
  const board = useMemo(() => newMaskBoard(photo), [photo]);
  useEffect(() => () => board.dispose(), [board]);
  const [mask, setMask] = useState<ImageBitmap>();
  return (
    <>
      <div style={{ height: 520, marginInline: -16 }}>
        <CanvasView canvas={board.canvas} name="mask board" />
      </div>
      <BoardControls board={board} brushes={{ lasso: lassoBrush, marking: markingBrush }} widths={[10, 40]} />
      <button onClick={async () => setMask(await renderStrokeMask(board))}>Export</button>
      <Result picture={mask} name="mask" />
    </>
  );
}

export default function MaskSection() {
  const { photo, choice } = useTrialPhoto();
  return (
    <>
      {choice}
      {photo && <Mask photo={photo} />}
    </>
  );
}

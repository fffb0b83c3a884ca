import { useEffect, useMemo, useState } from 'react';
import { newMagicBoard } from '../../src/editor/boards/magic-board';
import { lassoBrush, markingBrush, renderStrokeMask } from '../../src/editor/boards/mask-board';
import { CanvasView } from '../../src/editor/CanvasView';
import { PhotoBox } from '../../src/editor/PhotoBox';
import type { Source } from '../../src/platform/pictures';
import { grown, wholeOf } from '../../src/platform/rects';
import { BoardControls } from '../board-controls';
import { Result, useTrialPhoto } from '../trial-photos';

function Magic({ photo }: { photo: Source }) {
  const board = useMemo(() => newMagicBoard(photo), [photo]);
  useEffect(() => () => board.dispose(), [board]);
  const [mask, setMask] = useState<ImageBitmap>();
  const { canvas } = board;
  const cut = (part: number) => canvas.photo && canvas.showPart(grown(wholeOf(canvas.photo), part));
  return (
    <>
      <div style={{ height: 520, marginInline: -16 }}>
        <PhotoBox photo={board.photo}>
          <CanvasView canvas={canvas} name="magic board" />
        </PhotoBox>
      </div>
      <BoardControls
        board={board}
        brushes={{ marking: markingBrush, lasso: lassoBrush, eraser: { ...markingBrush, erases: true } }}
        widths={[8, 32]}
      />
      <label>
        <input type="checkbox" onChange={({ target }) => cut(target.checked ? 0.6 : 1)} /> cut
      </label>{' '}
      <button onClick={() => board.invert()}>Invert</button>{' '}
      <button onClick={async () => setMask(await renderStrokeMask(board, canvas.part))}>Export</button>
      <Result picture={mask} name="mask" />
    </>
  );
}

export default function MagicSection() {
  const { photo, count, choice } = useTrialPhoto();
  return (
    <>
      {choice}
      {photo && <Magic key={count} photo={photo} />}
    </>
  );
}

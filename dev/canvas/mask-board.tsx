import { useEffect, useMemo, useState } from 'react';
import { marked, veiled } from '../../src/editor/boards/looks';
import { lassoBrush, markingBrush, newMaskBoard, renderStrokeMask } from '../../src/editor/boards/mask-board';
import { PhotoBox } from '../../src/editor/PhotoBox';
import { MagnifiedCanvas } from '../../src/editor/viewers/MagnifiedCanvas';
import type { Source } from '../../src/platform/pictures';
import { BoardControls } from '../board-controls';
import { Result, useTrialPhoto } from '../trial-photos';

const veil = veiled(12);

function Mask({ photo }: { photo: Source }) {
  const board = useMemo(() => newMaskBoard(photo), [photo]);
  useEffect(() => () => board.dispose(), [board]);
  const [mask, setMask] = useState<ImageBitmap>();
  return (
    <>
      <div style={{ height: 520, marginInline: -16 }}>
        <PhotoBox photo={board.photo}>
          <MagnifiedCanvas canvas={board.canvas} name="mask board" />
        </PhotoBox>
      </div>
      <BoardControls board={board} brushes={{ lasso: lassoBrush, marking: markingBrush }} widths={[10, 40]} />
      <label>
        <input type="checkbox" onChange={({ target }) => (board.look = target.checked ? veil : marked)} /> veiled
      </label>{' '}
      <button onClick={async () => setMask(await renderStrokeMask(board))}>Export</button>
      <Result picture={mask} name="mask" />
    </>
  );
}

export default function MaskSection() {
  const { photo, count, choice } = useTrialPhoto();
  return (
    <>
      {choice}
      {photo && <Mask key={count} photo={photo} />}
    </>
  );
}

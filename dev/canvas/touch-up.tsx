import { useEffect, useMemo, useState } from 'react';
import { hiddenOnly, maskPreview, touchedUp } from '../../src/editor/boards/looks';
import {
  exportBoardImage,
  newTouchUpBoard,
  repairBrush,
  revealBrush,
  saveResultImage,
} from '../../src/editor/boards/touch-up';
import { CanvasView } from '../../src/editor/CanvasView';
import { PhotoBox } from '../../src/editor/PhotoBox';
import type { Path } from '../../src/platform/files';
import { pictures, type Source } from '../../src/platform/pictures';
import { AppImage } from '../../src/ui/AppImage';
import { BoardControls } from '../board-controls';
import { Result, useTrialPhoto } from '../trial-photos';

const looks = { normal: touchedUp, maskPreview, imageOnly: hiddenOnly };

/** Stands for what a tool has made of the photo. */
async function makeResult(photo: Source, path: Path): Promise<void> {
  const picture = await pictures.decode(photo);
  const result = await pictures.draw(picture, (context) => {
    context.filter = 'grayscale(1) contrast(1.2) brightness(0.8)';
    context.drawImage(picture, 0, 0);
  });
  picture.close();
  await pictures.writeJpeg(result, path, 95);
  result.close();
}

function TouchUp({ photo, path }: { photo: Source; path: Path }) {
  const [round, setRound] = useState(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: opens the saved file again
  const board = useMemo(() => newTouchUpBoard(photo, path), [photo, path, round]);
  useEffect(() => () => board.dispose(), [board]);
  const [result, setResult] = useState<ImageBitmap>();
  const [note, setNote] = useState('');
  return (
    <>
      <div style={{ height: 520, marginInline: -16 }}>
        <PhotoBox photo={board.photo}>
          <CanvasView canvas={board.canvas} name="touch-up" />
        </PhotoBox>
      </div>
      <BoardControls
        key={round}
        board={board}
        brushes={{ reveal: revealBrush, repair: repairBrush }}
        widths={[12, 36]}
        hasOpacity
      />
      <select aria-label="look" onChange={({ target }) => (board.look = looks[target.value as keyof typeof looks])}>
        {Object.keys(looks).map((one) => (
          <option key={one}>{one}</option>
        ))}
      </select>{' '}
      <button onClick={async () => setResult(await exportBoardImage(board))}>Export</button>{' '}
      <button onClick={async () => setNote((await saveResultImage(board, path)) ? 'saved' : 'not saved')}>Save</button>{' '}
      <button onClick={() => setRound(round + 1)}>Open again</button> <output>{note}</output>
      <Result picture={result} name="result" />
      <AppImage source={path} alt="file" fit="contain" style={{ height: 200 }} />
    </>
  );
}

export default function TouchUpSection() {
  const { photo, choice } = useTrialPhoto();
  const [shown, setShown] = useState<{ photo: Source; path: Path }>();
  useEffect(() => {
    if (!photo) return;
    const path = `/cache/trial/${Date.now()}.jpg`;
    void makeResult(photo, path).then(
      () => setShown({ photo, path }),
      () => setShown({ photo, path }),
    );
  }, [photo]);
  return (
    <>
      {choice}
      {shown && <TouchUp key={shown.path} {...shown} />}
    </>
  );
}

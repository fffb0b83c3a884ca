import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { haptics } from '../../../platform/haptics';
import { AdSign } from '../../../services/ads/AdSign';
import { CompareButton, PictureBefore } from '../../creation';
import { MaskButton } from '../masks/MaskButton';
import { PaintedPhoto } from '../masks/PaintedPhoto';
import { PictureCover } from '../page/PictureCover';
import { Steps } from '../page/Steps';
import type { ToolViewProps } from '../table';
import styles from './RemovalStage.module.css';
import { boardsOf, brushesOf, remove } from './removal';

/** The photo, to paint over what is to go. */
export function RemovalStage({ session }: ToolViewProps) {
  const board = useValue(boardsOf(session).front);
  const picture = useValue(session.front);
  const isReady = useValue(session.isReady);
  const before = useValue(session.before);
  const [isHeld, setHeld] = useState(false);
  const hold = () => {
    haptics.light();
    setHeld(true);
  };
  return (
    <>
      <PaintedPhoto board={board} brushes={brushesOf(session)} color="#6a31fd">
        {before && (
          <PictureBefore viewer={{ photo: board.photo, view: board.canvas.view }} source={before} isShown={isHeld} />
        )}
      </PaintedPhoto>
      {picture && <PictureCover key={picture.job.id} picture={picture} session={session} />}
      <Steps session={session} />
      <MaskButton
        board={board}
        label={
          <>
            <AdSign />
            {fixedTexts.remove}
          </>
        }
        isGone={picture !== undefined && !isReady}
        onTap={() => remove(session)}
      />
      {before && (
        <div className={styles.compare}>
          <CompareButton onHold={hold} onLetGo={() => setHeld(false)} />
        </div>
      )}
    </>
  );
}

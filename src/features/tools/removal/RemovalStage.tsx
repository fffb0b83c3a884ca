import { useValue } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { AdSign } from '../../../services/ads/AdSign';
import { PictureBefore } from '../../creation';
import { markingBrushesOf } from '../masks/brushes';
import { MaskButton } from '../masks/MaskButton';
import { PaintedPhoto } from '../masks/PaintedPhoto';
import { LookBackButton, useLookBack } from '../page/LookBack';
import { PictureCover } from '../page/PictureCover';
import { Steps } from '../page/Steps';
import type { ToolViewProps } from '../table';
import { boardsOf, remove } from './removal';

/** The photo, to paint over what is to go. */
export function RemovalStage({ session }: ToolViewProps) {
  const board = useValue(boardsOf(session).front);
  const picture = useValue(session.front);
  const isReady = useValue(session.isReady);
  const before = useValue(session.before);
  const look = useLookBack(session);
  return (
    <>
      <PaintedPhoto board={board} brushes={markingBrushesOf(session)} color="#6a31fd">
        {before && (
          <PictureBefore
            viewer={{ photo: board.photo, view: board.canvas.view }}
            source={before}
            isShown={look.isHeld}
          />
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
      {before && <LookBackButton {...look} />}
    </>
  );
}

import { useValue } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import type { EditorSession } from '../engine/session';
import { PanelFrame } from '../panels/PanelFrame';
import { BrushSlider } from './BrushSlider';
import { markingBrushesOf } from './brushes';
import styles from './MaskPanel.module.css';
import type { MaskBoards } from './mask-boards';

interface MaskPanelProps {
  session: EditorSession;
  title: string;
  boards: MaskBoards;
}

/** Two brushes to mark a part of the photo with. */
export function MaskPanel({ session, title, boards }: MaskPanelProps) {
  const texts = useTexts();
  const brushes = markingBrushesOf(session);
  const chosen = useValue(brushes.chosen);
  const isBusy = useValue(session.jobs.isBusy);
  const act = (what: () => void) => () => {
    haptics.light();
    if (session.isFree()) what();
  };
  const choose = (brush: 0 | 1) =>
    act(() => {
      brushes.chosen.value = brush;
    });
  return (
    <PanelFrame session={session} title={title} height={140}>
      <div className={styles.row}>
        <button aria-label={fixedTexts.lasso} aria-pressed={chosen === 1} onClick={choose(1)}>
          <span>
            <img src="/assets/images/ic_ring_selected.png" alt="" />
          </span>
        </button>
        <button aria-label={fixedTexts.brush} aria-pressed={chosen === 0} onClick={choose(0)}>
          <span>
            <img src="/assets/images/ic_paint_removal.png" alt="" />
          </span>
        </button>
        <BrushSlider brushes={brushes} of="width" name={fixedTexts.brushSize} from={10} to={40} isDisabled={isBusy} />
        <button className={styles.clear} onClick={act(() => boards.front.peek().clear())}>
          {texts.clearAction}
        </button>
      </div>
    </PanelFrame>
  );
}

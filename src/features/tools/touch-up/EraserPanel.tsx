import { useValue } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { track } from '../../../tracking/events';
import { BrushSlider } from '../masks/BrushSlider';
import { PanelFooter } from '../panels/PanelFrame';
import type { ToolViewProps } from '../table';
import styles from './EraserPanel.module.css';
import { type TouchUp, touchUpOf } from './touch-up';

interface EraserPanelProps extends ToolViewProps {
  retouched: NonNullable<ReturnType<TouchUp['open']['peek']>>;
}

const both = [
  { place: 0, name: fixedTexts.eraser, icon: 'ic_eraser' },
  { place: 1, name: fixedTexts.pen, icon: 'ic_pen' },
] as const;

/** The eraser brings back what was there before, the pen takes that away again. */
export function EraserPanel({ session, retouched }: EraserPanelProps) {
  const texts = useTexts();
  const touchUp = touchUpOf(session);
  const { brushes } = touchUp;
  const chosen = useValue(brushes.chosen);
  const isChanged = useValue(retouched.isChanged);
  return (
    <section className={styles.panel}>
      <div className={styles.row}>
        <div className={styles.switch} data-second={chosen === 1 || undefined}>
          {both.map(({ place, name, icon }) => (
            <button
              key={name}
              aria-label={name}
              aria-pressed={chosen === place}
              onClick={() => {
                haptics.light();
                brushes.chosen.value = place;
              }}
            >
              <img src={`/assets/images/${icon}.png`} alt="" />
            </button>
          ))}
        </div>
        <BrushSlider brushes={brushes} of="width" name={fixedTexts.brushSize} from={12} to={36} />
      </div>
      <div className={styles.row}>
        <span>{fixedTexts.opacity}</span>
        <BrushSlider
          brushes={brushes}
          of="opacity"
          name={fixedTexts.opacity}
          from={0.2}
          to={0.6}
          track="url(/assets/images/ic_slider_trans.png) center / 100% 100%"
        />
      </div>
      <PanelFooter
        title={fixedTexts.eraser}
        onClose={() => {
          haptics.light();
          touchUp.end();
        }}
        end={
          <button
            aria-label={texts.done}
            disabled={!isChanged}
            onClick={() => {
              haptics.light();
              track('NU_apply_eraser', { general_record: 1 });
              void touchUp.save();
            }}
          >
            <img src="/assets/images/ic_image_done.png" width={20} alt="" />
          </button>
        }
      />
    </section>
  );
}

import type { PaintOrder } from '../../data/photo-draw';
import { useTexts } from '../../l10n/texts';
import { haptics } from '../../platform/haptics';
import { showPaintModeGuide } from './PaintModeGuide';
import styles from './PaintOptions.module.css';

export type PaintChoice = Pick<PaintOrder, 'mode' | 'modelId'>;

const looks = [
  { value: 402, name: 'realistic' },
  { value: 401, name: 'anime' },
] as const;
const modes = [
  { value: 'Control', name: 'controlMode' },
  { value: 'Balanced', name: 'balancedMode' },
  { value: 'Free', name: 'freeMode' },
] as const;

interface PaintOptionsProps {
  choice: PaintChoice;
  onChange(choice: PaintChoice): void;
}

/** How a painted part is drawn, and how far it goes away from what was there. */
export function PaintOptions({ choice, onChange }: PaintOptionsProps) {
  const texts = useTexts();
  const { value: valueName } = texts;
  const choose = (part: Partial<PaintChoice>) => {
    haptics.light();
    onChange({ ...choice, ...part });
  };
  return (
    <>
      <div className={styles.options}>
        <h2>{texts.style}</h2>
        {looks.map(({ value, name }) => (
          <button key={value} aria-pressed={value === choice.modelId} onClick={() => choose({ modelId: value })}>
            <span>{texts[name]}</span>
          </button>
        ))}
      </div>
      <div className={styles.options}>
        <h2>
          {valueName}
          <button className={styles.help} aria-label={texts.imaginationValue} onClick={() => void showPaintModeGuide()}>
            <img src="/assets/images/ic_magic_question.png" width={11} alt="" />
          </button>
        </h2>
        {modes.map(({ value, name }) => (
          <button key={value} aria-pressed={value === choice.mode} onClick={() => choose({ mode: value })}>
            <span>{texts[name]}</span>
          </button>
        ))}
      </div>
    </>
  );
}

import { useState } from 'react';
import { appPrefs } from '../../../data/settings';
import { useTexts } from '../../../l10n/texts';
import { useSpotlightTarget } from '../../../ui/Spotlight';
import { ValueSlider } from '../../../ui/ValueSlider';
import { showStrengthGuide } from './StrengthGuide';
import styles from './StrengthPanel.module.css';

interface StrengthPanelProps {
  /** From 0 to 100. */
  value: number;
  onChange(value: number): void;
}

/** How strongly the photo is changed. Who moves it for the first time is shown what it does. */
export function StrengthPanel({ value, onChange }: StrengthPanelProps) {
  const texts = useTexts();
  const target = useSpotlightTarget<HTMLDivElement>('strength');
  /** What the guide sets the slider to. */
  const [shown, setShown] = useState<number>();
  const [isNew, setNew] = useState(() => !appPrefs.prepareGuideShown.get());

  function guide(): void {
    setNew(false);
    void showStrengthGuide(setShown);
  }

  return (
    <div className={styles.panel}>
      <button className={styles.help} onClick={guide}>
        {texts.imaginationValue}
        <img src="/assets/images/ic_question_mark_small.png" alt="" />
      </button>
      <p className={styles.hint} data-shown={isNew || undefined}>
        {texts.recommendedFiftyPercent}
      </p>
      <div ref={target}>
        <ValueSlider
          name={texts.imaginationValue}
          value={shown ?? value}
          onChange={(next) => (appPrefs.prepareGuideShown.get() ? onChange(next) : guide())}
        />
      </div>
    </div>
  );
}

import { useState } from 'react';
import { appPrefs } from '../../data/settings';
import { useTexts } from '../../l10n/texts';
import { useMayLeave } from '../../navigation/NavigatorView';
import { type Close, showPopupRoute } from '../../ui/dialogs';
import styles from './PaintModeGuide.module.css';

const samples = [
  { before: 'original', after: 'control', mode: 'controlMode', title: 'controlValue', text: 'controlModeDescription' },
  {
    before: 'original',
    after: 'balance',
    mode: 'balancedMode',
    title: 'balanceValue',
    text: 'balancedModeDescription',
  },
  { before: 'free_original', after: 'free', mode: 'freeMode', title: 'freeValue', text: 'freeModeDescription' },
] as const;
/** The usual one comes first, then the weaker one, then the stronger one. */
const tour = [1, 0, 2] as const;

function PaintModeGuide({ close }: { close: Close<undefined> }) {
  const texts = useTexts();
  const [step, setStep] = useState(0);
  const shown = tour[step] ?? 1;
  const isLast = step === tour.length - 1;
  useMayLeave(() => isLast);
  return (
    <div className={styles.guide} onClick={() => (isLast ? close() : setStep(step + 1))}>
      <h2>
        {texts.modeValue(texts[samples[shown].mode])}
        <span>{texts.imaginationValue}</span>
      </h2>
      <p className={styles.demo}>{texts.demo}</p>
      <div className={styles.samples} style={{ translate: `${-100 * shown}%` }}>
        {samples.map(({ before, after, mode, title, text }, place) => (
          <section key={mode} aria-hidden={place !== shown}>
            <div className={styles.pictures}>
              <figure>
                <img src={`/assets/images/paint_guide_${before}.webp`} alt="" />
                <figcaption>{texts.original}</figcaption>
              </figure>
              <figure>
                <img src={`/assets/images/paint_guide_${after}.webp`} alt="" />
                <figcaption>{texts[mode]}</figcaption>
              </figure>
            </div>
            <h3>{texts[title]}</h3>
            <p>{texts[text]}</p>
          </section>
        ))}
      </div>
      <p className={styles.hint}>{texts.tapAnywhereToContinue}</p>
    </div>
  );
}

/** Explains how far a painted part may go away from what was there. */
export function showPaintModeGuide(): Promise<undefined> {
  void appPrefs.inpaintModeGuideShown.set(true);
  return showPopupRoute<undefined>((close) => <PaintModeGuide close={close} />, {
    barrierColor: '#000000e6',
    duration: 500,
  });
}

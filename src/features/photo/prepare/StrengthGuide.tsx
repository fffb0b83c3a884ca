import { useEffect, useState } from 'react';
import { systemClock } from '../../../common/clock';
import { appPrefs } from '../../../data/settings';
import { useTexts } from '../../../l10n/texts';
import { useMayLeave } from '../../../navigation/NavigatorView';
import { RoundIconButton } from '../../../ui/buttons';
import { showSpotlight } from '../../../ui/Spotlight';
import { GenerateBar } from '../../creation';
import { guideAt } from './guide-course';
import styles from './StrengthGuide.module.css';

/** Shows what strengths do, with the page's own slider: `move` sets that, and lets it go in the end. */
export async function showStrengthGuide(move: (value: number | undefined) => void): Promise<void> {
  void appPrefs.prepareGuideShown.set(true);
  let isOpen = true;
  const moveWhileOpen = (value: number | undefined) => {
    if (isOpen) move(value);
  };
  await showSpotlight<undefined>(
    'strength',
    (close, slider) => <StrengthGuide slider={slider} move={moveWhileOpen} close={() => close()} />,
    { padding: 8, radius: 30, barrierColor: '#000000e6', duration: 500 },
  );
  isOpen = false;
  move(undefined);
}

interface StrengthGuideProps {
  slider: DOMRect;
  move(value: number | undefined): void;
  close(): void;
}

function StrengthGuide({ slider, move, close }: StrengthGuideProps) {
  const texts = useTexts();
  const [{ hasPhoto, hand, strength, isDone }, setMoment] = useState(() => guideAt(0));
  useMayLeave(() => isDone);
  useEffect(() => {
    const start = systemClock.monotonic();
    return systemClock.every(100, () => setMoment(guideAt(systemClock.monotonic() - start)));
  }, []);
  useEffect(() => move(strength), [move, strength]);

  return (
    <div className={styles.guide} data-photo={hasPhoto || undefined} data-hand={hand} onClick={() => isDone && close()}>
      <RoundIconButton
        className={styles.close}
        size={30}
        name={texts.cancel}
        icon={<img src="/assets/images/ic_close_round.png" width={30} height={30} alt="" />}
        onTap={close}
      />
      <div className={styles.above} style={{ height: slider.top }}>
        <div className={styles.label}>
          <Label strength={strength} />
        </div>
        <div className={styles.place}>
          <div className={styles.samples} data-split={strength !== undefined || undefined}>
            <img src="/assets/images/img_guide_ir_sample.webp" alt="" />
            {strengths.map((each) => (
              <img
                key={each}
                src={`/assets/images/img_guide_ir_sample_${each}.webp`}
                data-shown={each === strength || undefined}
                alt=""
              />
            ))}
          </div>
        </div>
      </div>
      <div className={styles.below} style={{ top: slider.bottom }}>
        <div className={styles.button}>
          <GenerateBar veiled={false} onTap={() => undefined} />
          <img
            className={styles.hand}
            src={`/assets/images/ic_prepare_guide_handle_${hand === 'pressing' ? 'pressed' : 'normal'}.png`}
            alt=""
          />
        </div>
        <p data-shown={isDone || undefined}>{texts.tapAnywhereToContinue}</p>
      </div>
    </div>
  );
}

const strengths = [10, 20, 30, 40, 50, 60, 70, 80, 90, 100];

function Label({ strength }: { strength: number | undefined }) {
  const texts = useTexts();
  if (strength === undefined || strength === 50) {
    return (
      <>
        <h2>{texts.imaginationValue}</h2>
        <p>{texts.recommendedFiftyPercent}</p>
      </>
    );
  }
  const [side, title, text] =
    strength < 50
      ? ['left', texts.lowerImaginationValue, texts.moreLikeOriginal]
      : ['right', texts.higherImaginationValue, texts.moreCreativeContent];
  return (
    <>
      <h2>
        <img src={`/assets/images/ic_emoji_arraw_${side}.png`} width={15} alt="" />
        {title}
      </h2>
      <p>{text}</p>
    </>
  );
}

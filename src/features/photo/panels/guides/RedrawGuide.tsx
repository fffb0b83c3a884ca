import { useEffect, useState } from 'react';
import { systemClock } from '../../../../common/clock';
import { appPrefs } from '../../../../data/settings';
import { useTexts } from '../../../../l10n/texts';
import { useMayLeave } from '../../../../navigation/NavigatorView';
import { track } from '../../../../tracking/events';
import { showSpotlight } from '../../../../ui/Spotlight';
import type { ResultPageState } from '../../result/page-state';
import styles from './RedrawGuide.module.css';

/**
 * Shows whoever is about to leave for the first time, and has saved nothing, that a redraw gives other pictures. Gives
 * true when it was shown.
 */
export async function showRedrawGuide({ results, covered, savedDraws }: ResultPageState): Promise<boolean> {
  const isFor = !appPrefs.redrawGuideShown.get() && !savedDraws.size && results.isFinished.peek() && covered.peek() < 1;
  if (!isFor || !results.selected.peek()?.open.peek()) return false;
  let isShown = false;
  await showSpotlight<undefined>(
    'redraw',
    (close, button) => {
      isShown = true;
      void appPrefs.redrawGuideShown.set(true);
      track('AInewuser_redrawTutorial');
      return <RedrawGuide button={button} close={() => close()} />;
    },
    { radius: 17, barrierColor: '#000000e6', duration: 300 },
  );
  return isShown;
}

/** So long nobody can close it, since a second tap on back would. */
const shortest = 2000;

function RedrawGuide({ button, close }: { button: DOMRect; close(): void }) {
  const texts = useTexts();
  const [isDone, setDone] = useState(false);
  useMayLeave(() => isDone);
  useEffect(() => systemClock.after(shortest, () => setDone(true)), []);
  return (
    <div className={styles.guide} onClick={() => isDone && close()}>
      <img
        className={styles.finger}
        src="/assets/images/ic_guide_finger_90.png"
        alt=""
        style={{ left: button.x + button.width / 3, top: button.bottom + 3, width: button.width / 3 }}
      />
      <h2>{texts.notSatisfiedRedraw}</h2>
      <p>{texts.resultVariesEveryTime}</p>
      <div className={styles.samples}>
        {[1, 2, 3, 4].map((sample) => (
          <img key={sample} src={`/assets/images/img_guide_redraw_sample_${sample}.jpg`} alt="" />
        ))}
      </div>
      <small data-shown={isDone || undefined}>{texts.tapAnywhereToContinue}</small>
    </div>
  );
}

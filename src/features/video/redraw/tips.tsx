import { type ReactNode, useEffect, useState } from 'react';
import { systemClock } from '../../../common/clock';
import { texts, useTexts } from '../../../l10n/texts';
import { useMayLeave } from '../../../navigation/NavigatorView';
import { appRouter, videoCreateRoute } from '../../../navigation/routes';
import type { Close } from '../../../ui/dialogs';
import { LottieView } from '../../../ui/LottieView';
import { showSpotlight } from '../../../ui/Spotlight';
import { TagText } from '../../../ui/TagText';
import { isUserHelpPending, markUserHelpShown } from '../../creation';
import styles from './tips.module.css';

const isSeen = () => appRouter.currentRouteName === videoCreateRoute.path;

/** Shows once how the part is chosen, and then what begins the clip. */
export function useTips(): void {
  useEffect(
    () => systemClock.after(500, () => void (isSeen() && isUserHelpPending('createTipsForV2V') && showTips())),
    [],
  );
}

async function showTips(): Promise<void> {
  markUserHelpShown('createTipsForV2V');
  await showSpotlight<undefined>('v2v_picker', (close, strip) => (
    <Tip close={close} target={strip} text={texts.value.dragToAdjustDuration} above={54} readIn={5000}>
      <div className={styles.finger} style={{ top: strip.top - 2, height: strip.height + 4 }}>
        <LottieView src="/assets/lottie/video_guide/animation.json" loop={false} />
      </div>
    </Tip>
  ));
  await systemClock.sleep(500);
  if (!isSeen()) return;
  await showSpotlight<undefined>(
    'v2v_create_btn',
    (close, button) => (
      <Tip close={close} target={button} text={texts.value.tapToStartCreating} above={116} readIn={2000} />
    ),
    { radius: 12 },
  );
}

interface TipProps {
  close: Close<undefined>;
  target: DOMRect;
  text: string;
  /** How far above the target the text stands. */
  above: number;
  /** Until then no tap closes it. */
  readIn: number;
  children?: ReactNode;
}

function Tip({ close, target, text, above, readIn, children }: TipProps) {
  const { tapAnywhereToContinue } = useTexts();
  const [isRead, setRead] = useState(false);
  useEffect(() => systemClock.after(readIn, () => setRead(true)), [readIn]);
  useMayLeave(() => false);
  return (
    <div className={styles.tip} onClick={() => isRead && close()}>
      {children}
      <p className={styles.text} style={{ top: target.top - above }}>
        <TagText text={text} />
      </p>
      <button className={styles.hint} data-shown={isRead || undefined} disabled={!isRead}>
        {tapAnywhereToContinue}
      </button>
    </div>
  );
}

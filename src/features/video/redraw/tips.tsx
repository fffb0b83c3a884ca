import { type ReactNode, useEffect, useState } from 'react';
import { systemClock } from '../../../common/clock';
import { texts, useTexts } from '../../../l10n/texts';
import { useMayLeave } from '../../../navigation/NavigatorView';
import { appRouter, videoCreateRoute } from '../../../navigation/routes';
import { hostWindow } from '../../../platform/window';
import type { Close } from '../../../ui/dialogs';
import { LottieView } from '../../../ui/LottieView';
import { showSpotlight } from '../../../ui/Spotlight';
import { TagText } from '../../../ui/TagText';
import { isUserHelpPending, markUserHelpShown } from '../../creation';
import styles from './tips.module.css';

const isSeen = () => appRouter.currentRouteName === videoCreateRoute.path;

/** Shows once how the part is chosen, and then what begins the clip, as soon as there is one to choose from. */
export function useTips(isReady: boolean): void {
  useEffect(() => {
    if (isReady && isSeen() && isUserHelpPending('createTipsForV2V')) void showTips();
  }, [isReady]);
}

async function showTips(): Promise<void> {
  markUserHelpShown('createTipsForV2V');
  await showSpotlight<undefined>(
    'v2v_picker',
    (close, strip) => (
      <Tip close={close} target={strip} text={texts.value.dragToAdjustDuration} readIn={5000}>
        <div className={styles.finger} style={{ top: strip.top - 2, height: strip.height + 4 }}>
          <LottieView src="/assets/lottie/video_guide/animation.json" loop={false} />
        </div>
      </Tip>
    ),
    { barrierColor },
  );
  await systemClock.sleep(500);
  if (!isSeen()) return;
  await showSpotlight<undefined>(
    'v2v_create_btn',
    (close, button) => (
      <Tip
        close={close}
        target={button}
        text={texts.value.tapToStartCreating}
        readIn={2000}
        isHintAbove
        radius={buttonRadius}
      />
    ),
    { barrierColor, radius: buttonRadius },
  );
}

const barrierColor = '#00000073';
const buttonRadius = 12;

/** All of the screen but the target. A mask that reaches further would hold up the page, since the browser draws all of it. */
function around({ left, top, width, height }: DOMRect, radius: number): string {
  const { size } = hostWindow.metrics();
  const [across, down] = [width - 2 * radius, height - 2 * radius];
  const corner = (x: number, y: number) => `a${radius} ${radius} 0 0 1 ${x * radius} ${y * radius}`;
  const sides = [`h${across}`, corner(1, 1), `v${down}`, corner(-1, 1), `h${-across}`, corner(-1, -1), `v${-down}`];
  return `path(evenodd, "M0 0H${size.width}V${size.height}H0z M${left + radius} ${top}${sides.join('')}${corner(1, -1)}z")`;
}

interface TipProps {
  close: Close<undefined>;
  target: DOMRect;
  text: string;
  /** Until then no tap closes it. */
  readIn: number;
  /** How it is closed stands between the text and the target, else at the bottom of the screen. */
  isHintAbove?: boolean;
  /** Of the target's corners. */
  radius?: number;
  children?: ReactNode;
}

function Tip({ close, target, text, readIn, isHintAbove = false, radius = 0, children }: TipProps) {
  const { top } = target;
  const { tapAnywhereToContinue } = useTexts();
  const [isRead, setRead] = useState(false);
  useEffect(() => systemClock.after(readIn, () => setRead(true)), [readIn]);
  useMayLeave(() => false);
  return (
    <div className={styles.tip} onClick={() => isRead && close()}>
      <div className={styles.blur} style={{ clipPath: around(target, radius) }} />
      {children}
      <p className={styles.text} style={{ top: top - (isHintAbove && isRead ? 96 : 54) }}>
        <TagText text={text} />
      </p>
      <button
        className={styles.hint}
        style={isHintAbove ? { top: top - 54, bottom: 'auto' } : undefined}
        data-shown={isRead || undefined}
        disabled={!isRead}
      >
        {tapAnywhereToContinue}
      </button>
    </div>
  );
}

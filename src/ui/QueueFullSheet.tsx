/*
 * Shows a sheet that counts down a wait and then turns its button from a plain acknowledgement
 * into a retry. The hook owns the remaining seconds, and both the heading and the button's answer
 * are derived from that one number.
 */
import { useEffect, useState } from 'react';
import { systemClock } from '../common/clock';
import { useTexts } from '../l10n/texts';
import { AppButton } from './buttons';
import { type Close, showBottomSheet } from './dialogs';
import styles from './FailureSheet.module.css';
import { SheetFrame } from './frames';

/** Counts down to zero. */
function useSecondsLeft(seconds: number): number {
  const [left, setLeft] = useState(seconds);
  useEffect(() => {
    // Time is measured from this start, not by counting ticks, so late ticks don't add up. With 5
    // seconds, 1.2 s in gives 5 - 1 = 4; Math.max stops it at 0.
    const start = systemClock.monotonic();
    // What `every` returns becomes the effect's cleanup, run on unmount or when `seconds` changes.
    return systemClock.every(250, () =>
      setLeft(Math.max(0, seconds - Math.floor((systemClock.monotonic() - start) / 1000))),
    );
  }, [seconds]);
  return left;
}

/**
 * The button closes with false while seconds are left and with true at 0, so a caller may retry on
 * true alone.
 */
function QueueFullSheet({ seconds, close }: { seconds: number; close: Close<boolean> }) {
  const texts = useTexts();
  const left = useSecondsLeft(seconds);
  return (
    <SheetFrame className={styles.sheet}>
      <img src="/assets/images/img_failed.png" alt="" />
      <h2>{left > 0 ? texts.queueFullWait(left) : texts.queueFull}</h2>
      <AppButton label={left > 0 ? texts.gotIt : texts.retry} onTap={() => close(left === 0)} />
    </SheetFrame>
  );
}

/** Says how long a busy backend asks to wait. True means: once more, now that the time has passed. */
export const showQueueFullSheet = (seconds: number): Promise<boolean | undefined> =>
  showBottomSheet((close) => <QueueFullSheet seconds={seconds} close={close} />, { barrierDismissible: false });

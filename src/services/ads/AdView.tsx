/*
 * Shows a placeholder in place of an ad, with a countdown that turns into a close button after
 * five seconds. The function that opens it reports it as displayed right after asking for the
 * popup, then waits until that has closed.
 */
import { useState } from 'react';
import { systemClock } from '../../common/clock';
import { useValue } from '../../common/signals';
import { ticker } from '../../common/ticker';
import { useTexts } from '../../l10n/texts';
import { useMayLeave } from '../../navigation/NavigatorView';
import { showPopupRoute } from '../../ui/dialogs';
import { CloseIcon } from '../../ui/icons';
import styles from './AdView.module.css';

const seconds = 5;

/** Stands in for an ad: it can be closed once it has been seen for a while. */
function AdView({ close }: { close: () => void }) {
  const texts = useTexts();
  // Made once in the state initializer, so that a new render doesn't restart the countdown with
  // another ticker and start time.
  const [{ time, start }] = useState(() => ({ time: ticker(systemClock, 200), start: systemClock.monotonic() }));
  // Rounded up, so it reaches 0 only when the full time is over: after 4.2 s it is 1, after 5 s it
  // is 0.
  const left = Math.ceil(seconds - (useValue(time) - start) / 1000);
  // Follows the same countdown as the button, so going back is refused while that is hidden.
  useMayLeave(() => left <= 0);
  return (
    <div className={styles.ad}>
      {left > 0 ? (
        <span className={styles.corner} role="timer">
          {left}
        </span>
      ) : (
        <button className={styles.corner} aria-label={texts.cancel} onClick={close}>
          <CloseIcon />
        </button>
      )}
      <img src="/assets/images/ic_flash_logo.webp" width={120} height={120} alt="" />
      <h2>{texts.adStandIn}</h2>
    </div>
  );
}

export async function showAdView(displayed: () => void): Promise<void> {
  const closed = showPopupRoute((close) => <AdView close={() => close()} />, { barrierColor: '#000000' });
  displayed();
  await closed;
}

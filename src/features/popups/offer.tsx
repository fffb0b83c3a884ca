import type { ReactNode } from 'react';
import { useTexts } from '../../l10n/texts';
import { track } from '../../tracking/events';
import { type Close, showPopupRoute } from '../../ui/dialogs';
import styles from './offer.module.css';

/** A page stands for one way of the divider there and back. */
export const offerWipe = { sweeps: 2, period: 1500, position: 'top', shines: true };

/** Lays pages with offers over the home page; gives the one that the user has chosen. */
export function showOffer<T>(view: (close: Close<T>) => ReactNode): Promise<T | undefined> {
  track('AInewuser_screen');
  track('AIDAUuser_screen');
  return showPopupRoute<T>(view, { barrierColor: '#000000a0', duration: 800 });
}

/** Refuses all of them; `shown` is the page in view. */
export function CloseOffer({ shown, close }: { shown: number; close: () => void }) {
  const texts = useTexts();
  function leave(): void {
    const end = { index: shown, action: 'close' } as const;
    track('AInewuser_screen_end', end);
    track('AIDAUuser_screen_end', end);
    close();
  }
  return (
    <button className={styles.close} aria-label={texts.cancel} onClick={leave}>
      <img src="/assets/images/ic_open_screen_close.png" width={30} height={30} alt="" />
    </button>
  );
}

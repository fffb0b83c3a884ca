/*
 * Draws a bottom sheet with one switch for each of four consents and gives the chosen set back as
 * a promise. The form holds the choice in its own state and hands it over only through the close
 * callback that the sheet passes in. The buttons follow the switches: while none is on, they
 * refuse or allow all at once; as soon as one is on, a single button saves the choice as it
 * stands.
 */
import { useState } from 'react';
import { useTexts } from '../l10n/texts';
import { useMayLeave } from '../navigation/NavigatorView';
import type { Consent } from '../platform/cloud';
import { AppButton } from '../ui/buttons';
import { type Close, showBottomSheet } from '../ui/dialogs';
import { SheetFrame } from '../ui/frames';
import { Switch } from '../ui/Switch';
import styles from './windows.module.css';

/**
 * Serves both as the starting state of the switches and as the answer for a refusal, so nothing
 * counts as granted until the user acts.
 */
const none: Consent = { analyticsStorage: false, adStorage: false, adUserData: false, adPersonalization: false };
const all: Consent = { analyticsStorage: true, adStorage: true, adUserData: true, adPersonalization: true };

/** Asks for each consent by itself. Only an answer closes it. */
function ConsentForm({ close }: { close: Close<Consent> }) {
  const texts = useTexts();
  const [consent, setConsent] = useState(none);
  // Refuses to let the navigator leave, so going back can't dismiss the question.
  useMayLeave(() => false);
  // The order of these keys is the order of the switches. They must be the fields of Consent,
  // because the cast of Object.keys below checks nothing.
  const questions = {
    analyticsStorage: texts.consentAnalytics,
    adStorage: texts.consentAdStorage,
    adUserData: texts.consentAdUserData,
    adPersonalization: texts.consentPersonalAds,
  };
  return (
    <SheetFrame className={styles.consent}>
      <h2>{texts.consentTitle}</h2>
      <p>{texts.consentIntro}</p>
      <ul>
        {(Object.keys(questions) as (keyof Consent)[]).map((kind) => (
          <li key={kind}>
            <span>{questions[kind]}</span>
            <Switch
              name={questions[kind]}
              on={consent[kind]}
              onChange={(isOn) => setConsent({ ...consent, [kind]: isOn })}
            />
          </li>
        ))}
      </ul>
      <div className={styles.answers}>
        {Object.values(consent).includes(true) ? (
          <AppButton label={texts.saveChoice} onTap={() => close(consent)} />
        ) : (
          <>
            <AppButton label={texts.refuseAll} onTap={() => close(none)} />
            <AppButton label={texts.allowAll} onTap={() => close(all)} />
          </>
        )}
      </div>
    </SheetFrame>
  );
}

/**
 * Tapping the barrier and dragging are turned off here; the form itself holds back the navigator.
 */
export const showConsentForm = (): Promise<Consent | undefined> =>
  showBottomSheet<Consent>((close) => <ConsentForm close={close} />, { barrierDismissible: false, dragToClose: false });

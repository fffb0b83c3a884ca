import { useEffect, useState } from 'react';
import { systemClock } from '../../../common/clock';
import { acceptTap } from '../../../common/tap';
import { appPrefs } from '../../../data/settings';
import { useTexts } from '../../../l10n/texts';
import { usePageState } from '../../../navigation/NavigatorView';
import type { PageProps } from '../../../navigation/route';
import type { aiProfileCreateRoute } from '../../../navigation/routes';
import type { AIProfile } from '../../../net/api/answers';
import { track } from '../../../tracking/events';
import { BackAppBar } from '../../../ui/BackAppBar';
import styles from './CreateProfilePage.module.css';
import { GenderStep } from './GenderStep';
import { IntroStep } from './IntroStep';
import { PhotoStep } from './PhotoStep';
import { Selfies } from './selfies';

/** Teaches the backend the user's face. */
export function CreateProfilePage({ close }: PageProps<typeof aiProfileCreateRoute>) {
  const texts = useTexts();
  const [step, setStep] = useState<'intro' | 'gender' | 'photos'>(() =>
    appPrefs.aiProfileIntroShown.get() ? 'gender' : 'intro',
  );
  const [gender, setGender] = useState<AIProfile['gender']>();
  const selfies = usePageState(() => new Selfies());

  useEffect(() => {
    track('NU_aiphoto_showintro');
    track('NU_aiphoto_showuploadintro');
    if (!appPrefs.aiProfileIntroShown.get()) track('NU_aiphoto_show_introduce');
  }, []);

  function leaveIntro(): void {
    track('NU_aiphoto_showintro_click');
    void appPrefs.aiProfileIntroShown.set(true);
    setStep('gender');
  }

  function choose(chosen: AIProfile['gender']): void {
    track('NU_aiphoto_gender');
    setGender(chosen);
    // Long enough to see what was chosen.
    systemClock.after(100, () => setStep('photos'));
  }

  /** Who only wants to choose again keeps the photos. */
  function goBack(): boolean {
    if (!acceptTap()) return false;
    if (step !== 'photos') return true;
    setGender(undefined);
    setStep('gender');
    return false;
  }

  return (
    <main className={styles.page}>
      <BackAppBar title={texts.createFaceProfile} onBack={goBack} />
      <div key={step} className={styles.step}>
        {step === 'intro' && <IntroStep onNext={leaveIntro} />}
        {step === 'gender' && <GenderStep chosen={gender} onChoose={choose} />}
        {step === 'photos' && gender && <PhotoStep gender={gender} selfies={selfies} onCreated={close} />}
      </div>
    </main>
  );
}

import { useEffect, useRef, useState } from 'react';
import { appLogWarning } from '../../../common/logger';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { CheckNotLoaded } from '../../../media/faces/photo-checks';
import type { AIProfile } from '../../../net/api/answers';
import { detection } from '../../../platform/detection';
import { track } from '../../../tracking/events';
import { GradientButton } from '../../../ui/buttons';
import { showLoadingDialog } from '../../../ui/dialogs';
import { takesFiles } from '../../../ui/dropped-files';
import { showToast } from '../../../ui/toasts';
import { addProfile } from '../profiles';
import styles from './PhotoStep.module.css';
import { pickSelfies } from './pick-selfies';
import { SelfieGrid } from './SelfieGrid';
import { mainAction, mostSelfies, type Selfies } from './selfies';

interface PhotoStepProps {
  gender: AIProfile['gender'];
  selfies: Selfies;
  onCreated: (profileId: string) => void;
}

export function PhotoStep({ gender, selfies, onCreated }: PhotoStepProps) {
  const texts = useTexts();
  const photos = useValue(selfies.photos);
  /** How often photos were picked: what has become of them comes into sight each time. */
  const [picks, setPicks] = useState(photos.length ? 1 : 0);
  const own = useRef<HTMLElement>(null);
  useEffect(() => {
    if (picks) own.current?.scrollIntoView({ behavior: 'smooth' });
  }, [picks]);

  async function pick(): Promise<void> {
    if (!acceptTap()) return;
    await add(await pickSelfies(mostSelfies - photos.length));
  }

  async function add(picked: File[]): Promise<void> {
    if (!picked.length) return;
    const closeOverlay = showLoadingDialog({
      message: fixedTexts.detecting,
      progress: detection.fetched,
      backAllowed: false,
    });
    const problem = await selfies.add(picked);
    closeOverlay();
    if (problem) showToast(problem instanceof CheckNotLoaded ? texts.networkErrorTryAgain : texts.imageLoadError);
    if (!selfies.photos.peek().length) return;
    track('NU_aiphoto_uploadpic');
    setPicks((before) => before + 1);
  }

  async function create(): Promise<void> {
    if (!acceptTap()) return;
    const cancel = new AbortController();
    const closeOverlay = showLoadingDialog({ onClosed: () => cancel.abort() });
    try {
      const id = await addProfile(gender, selfies.faces, cancel.signal);
      selfies.release();
      onCreated(id);
    } catch (error) {
      if (cancel.signal.aborted) return;
      appLogWarning('A profile was not created', error);
      showToast(texts.creationFailed);
    } finally {
      closeOverlay();
    }
  }

  const action = mainAction(photos);
  return (
    <>
      <div className={styles.scroller} {...takesFiles((files) => void add(files))}>
        <Samples kind="good" title={texts.goodSamples} text={texts.goodSamplesDescription} />
        <Samples kind="bad" title={texts.badSamples} text={texts.badSamplesDescription} />
        {picks > 0 && (
          <section ref={own}>
            <h2>{texts.yourPhotosLabel}</h2>
            <SelfieGrid photos={photos} onPick={() => void pick()} onRemove={(selfie) => void selfies.remove(selfie)} />
          </section>
        )}
      </div>
      <footer className={styles.footer}>
        {action === 'pick' ? (
          <GradientButton className={styles.pick} label={texts.uploadSelfiesCount} onTap={pick} />
        ) : (
          <GradientButton label={texts.createAction} onTap={action && create} />
        )}
      </footer>
    </>
  );
}

function Samples({ kind, title, text }: { kind: 'good' | 'bad'; title: string; text: string }) {
  return (
    <section>
      <h2>{title}</h2>
      <p>{text}</p>
      <div className={styles.samples} data-scrolls>
        {Array.from({ length: 8 }, (_, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a sample is known by its place
          <img key={place} src={`/assets/images/img_ai_profile_${kind}_sample_${place}.webp`} alt="" />
        ))}
      </div>
    </section>
  );
}

/*
 * Draws the button that saves a clip, and holds the course of the saving in its own state. It can
 * be tapped only when the clip is ready and no saving is under way. Success turns the icon into a
 * check mark; failure goes back to the unsaved state and shows a tip, so the user can try again.
 */
import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { CheckIcon } from '../../../ui/icons';
import { showSaveFailTip } from '../../../ui/tips';
import { showCenterToast } from '../../../ui/toasts';
import { saveWorkToGallery } from '../save';
import type { VideoTaskState } from '../task';
import styles from './SaveButton.module.css';

/** Puts the clip into the device's gallery, and keeps showing that it has. */
export function SaveButton({ work }: { work: VideoTaskState }) {
  const texts = useTexts();
  const clip = useValue(work.clip);
  const [state, setState] = useState<'unsaved' | 'saving' | 'saved'>('unsaved');
  // A saved clip leaves the button enabled, so another tap saves it once more.
  const isReady = clip.kind === 'ready' && state !== 'saving';

  async function save(): Promise<void> {
    // Comes before the state changes, since a refused tap would otherwise leave the button in
    // 'saving'.
    if (!acceptTap()) return;
    setState('saving');
    const isSaved = await saveWorkToGallery(work);
    setState(isSaved ? 'saved' : 'unsaved');
    if (isSaved) showCenterToast(1500);
    else await showSaveFailTip();
  }

  return (
    <button
      className={styles.save}
      aria-label={texts.save}
      disabled={!isReady}
      onClick={() => {
        haptics.light();
        void save();
      }}
    >
      {state === 'saved' ? (
        <CheckIcon size={25} />
      ) : (
        <img src="/assets/images/ic_save.png" width={25} height={25} alt="" />
      )}
    </button>
  );
}

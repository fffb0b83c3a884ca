import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { showCenterToast, showToast } from '../../../ui/toasts';
import { pickAnotherPhoto } from '../pick-photo';
import type { ToolViewProps } from '../table';
import { useLeaving } from './leave';
import styles from './TopBar.module.css';

export function TopBar({ session }: ToolViewProps) {
  const texts = useTexts();
  const tool = useValue(session.tool);
  const leave = useLeaving(session);
  const act = (what: () => Promise<void>) => () => {
    if (!acceptTap()) return;
    haptics.light();
    void what();
  };
  return (
    <header className={styles.bar}>
      {!tool && (
        <>
          <button aria-label={texts.back} onClick={act(leave)}>
            <img src="/assets/images/ic_result_back.png" alt="" />
          </button>
          <button aria-label={texts.changePhoto} onClick={act(() => pickAnotherPhoto(session))}>
            <img src="/assets/images/ic_result_album.png" alt="" />
          </button>
        </>
      )}
      <SaveButton session={session} />
    </header>
  );
}

/** Keeps what is seen, once the tools have made something of the photo. */
function SaveButton({ session }: ToolViewProps) {
  const texts = useTexts();
  const canSave = useValue(session.canSave);
  const [isBusy, setBusy] = useState(false);
  async function save(): Promise<void> {
    if (isBusy || !acceptTap()) return;
    haptics.light();
    setBusy(true);
    const isDone = await session.save();
    setBusy(false);
    if (isDone) showCenterToast();
    else showToast(texts.saveFailed);
  }
  return (
    <button className={styles.save} data-gone={!canSave || undefined} disabled={!canSave} onClick={() => void save()}>
      <img src="/assets/images/ic_save.png" alt="" />
      {texts.save}
    </button>
  );
}

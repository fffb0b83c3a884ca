import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { changePhoto } from '../panels';
import styles from './ActionRow.module.css';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';
import { saveResult, tellOfSave } from './save';

/** What to do with the picture in front: the same from another photo, or keep it. */
export function ActionRow({ page }: { page: ResultPageState }) {
  const texts = useTexts();
  const entry = useValue(page.results.selected);
  return (
    <footer className={styles.row}>
      <button onClick={() => acceptTap() && void changePhoto(page)}>
        <img src="/assets/images/ic_result_switch.png" alt="" />
        {texts.changePhoto}
      </button>
      {entry && <SaveButton page={page} entry={entry} />}
    </footer>
  );
}

function SaveButton({ page, entry }: { page: ResultPageState; entry: ResultEntry }) {
  const texts = useTexts();
  const isSaved = useValue(entry.isSaved);
  const file = useValue(entry.open);
  const [busy, setBusy] = useState<ResultEntry>();
  if (isSaved) return null;

  async function save(): Promise<void> {
    if (!acceptTap()) return;
    haptics.light();
    setBusy(entry);
    const isDone = await saveResult(page, entry);
    setBusy(undefined);
    await tellOfSave(page, isDone);
  }

  return (
    <button className={styles.save} disabled={!file || busy === entry} onClick={() => void save()}>
      <img src="/assets/images/ic_save.png" alt="" />
      {texts.save}
    </button>
  );
}

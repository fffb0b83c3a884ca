import { useState } from 'react';
import { useValue } from '../../../common/signals';
import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { saveDrawnPicture } from '../../../media/saving';
import { haptics } from '../../../platform/haptics';
import { showCenterToast, showToast } from '../../../ui/toasts';
import { changePhoto } from '../panels';
import styles from './ActionRow.module.css';
import type { ResultEntry } from './entry';
import type { ResultPageState } from './page-state';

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
    if (!file || !acceptTap()) return;
    haptics.light();
    setBusy(entry);
    const { template } = entry.draw.peek().values;
    const isDone = await saveDrawnPicture(file.path, template);
    setBusy(undefined);
    if (!isDone) return showToast(texts.saveFailed);
    entry.isSaved.value = true;
    page.hasSaved = true;
    if (page.streak.templateId === template.id) page.streak.draws = 0;
    showCenterToast(1500);
  }

  return (
    <button className={styles.save} disabled={!file || busy === entry} onClick={() => void save()}>
      <img src="/assets/images/ic_save.png" alt="" />
      {texts.save}
    </button>
  );
}

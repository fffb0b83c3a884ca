import { useState } from 'react';
import { appLogError } from '../../common/logger';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import { upsertFaceHistory } from '../../data/face-history';
import { useTexts } from '../../l10n/texts';
import type { Path } from '../../platform/files';
import { haptics } from '../../platform/haptics';
import { GenerateBar } from '../creation';
import styles from './FaceDrawPanel.module.css';
import { FaceRow } from './FaceRow';
import { FaceList } from './face-list';

/** Lets the user choose a stored face and draw with it. */
export function FaceDrawPanel({ onFaceChosen }: { onFaceChosen(path: Path): void }) {
  const texts = useTexts();
  const [list] = useState(() => new FaceList());
  const hasSeveral = useValue(list.faces).length > 1;
  const [isEditing, setEditing] = useState(false);
  if (isEditing && !hasSeveral) setEditing(false);

  function draw(): void {
    const face = list.selected.peek();
    if (!face || !acceptTap()) return;
    upsertFaceHistory(face.localPath).catch((error) => appLogError('The face did not move to the front', error));
    onFaceChosen(face.localPath);
  }

  return (
    <section className={styles.panel}>
      <header>
        <h2>{texts.myFaces}</h2>
        {hasSeveral && (
          <button
            aria-label={isEditing ? texts.done : texts.edit}
            onClick={() => {
              haptics.light();
              setEditing(!isEditing);
            }}
          >
            {isEditing ? texts.done : <img src="/assets/images/ic_face_list_edit.png" width={25} height={25} alt="" />}
          </button>
        )}
      </header>
      <FaceRow list={list} isEditing={isEditing} drawnFrom="ai_photo" />
      <GenerateBar veiled={false} onTap={draw} />
    </section>
  );
}

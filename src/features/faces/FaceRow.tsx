import { useEffect } from 'react';
import { appLogError } from '../../common/logger';
import { useValue } from '../../common/signals';
import { acceptTap } from '../../common/tap';
import type { DrawSource } from '../../data/photo-draw';
import { useTexts } from '../../l10n/texts';
import { haptics } from '../../platform/haptics';
import { AppImage } from '../../ui/AppImage';
import { RoundIconButton } from '../../ui/buttons';
import { showPictureConfirmDialog } from '../../ui/choices';
import { CloseIcon } from '../../ui/icons';
import { addFace } from './add-face';
import styles from './FaceRow.module.css';
import type { FaceList } from './face-list';

interface FaceRowProps {
  list: FaceList;
  /** Faces can be deleted, not chosen. */
  isEditing: boolean;
  drawnFrom: DrawSource;
}

/** The faces that the user may draw with, in a row, after the button that adds one. */
export function FaceRow({ list, isEditing, drawnFrom }: FaceRowProps) {
  const texts = useTexts();
  const faces = useValue(list.faces);
  const selected = useValue(list.selected);

  useEffect(() => {
    list.load().catch((error) => appLogError('The faces were not loaded', error));
  }, [list]);

  async function remove(face: (typeof faces)[number]): Promise<void> {
    if (await showPictureConfirmDialog(face.localPath)) await list.remove(face);
  }

  return (
    <div className={styles.row} data-scrolls>
      {!isEditing && (
        <button
          className={styles.add}
          aria-label={texts.pickPhoto}
          onClick={() => {
            if (!acceptTap()) return;
            haptics.light();
            void addFace(list, drawnFrom);
          }}
        >
          <img src="/assets/images/ic_plus_gray.png" width={20} height={20} alt="" />
        </button>
      )}
      {faces.map((face, index) => (
        <div key={face.id} className={styles.face}>
          <button
            aria-label={face.asset ? texts.demo : `${texts.myFaces} ${index + 1}`}
            aria-pressed={!isEditing && face === selected}
            disabled={isEditing}
            onClick={() => list.select(face)}
          >
            <AppImage source={face.localPath} />
            {face.asset && <span>{texts.demo}</span>}
          </button>
          {isEditing && !face.asset && (
            <RoundIconButton
              className={styles.remove}
              size={22}
              background="#000000"
              name={texts.deleteAction}
              icon={<CloseIcon size={14} />}
              onTap={() => void remove(face)}
            />
          )}
        </div>
      ))}
    </div>
  );
}

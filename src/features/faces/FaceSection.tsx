import { useState } from 'react';
import { useValue } from '../../common/signals';
import type { DrawSource } from '../../data/photo-draw';
import { useTexts } from '../../l10n/texts';
import { haptics } from '../../platform/haptics';
import { FaceRow } from './FaceRow';
import styles from './FaceSection.module.css';
import type { FaceList } from './face-list';

interface FaceSectionProps {
  list: FaceList;
  drawnFrom: DrawSource;
  /** Several faces can be tidied up here. */
  canEdit?: boolean;
}

/** The user's faces below their title. */
export function FaceSection({ list, drawnFrom, canEdit = true }: FaceSectionProps) {
  const texts = useTexts();
  const hasSeveral = useValue(list.faces).length > 1;
  const [isEditing, setEditing] = useState(false);
  if (isEditing && !hasSeveral) setEditing(false);

  return (
    <section className={styles.faces}>
      <header>
        <h2>{texts.myFaces}</h2>
        {canEdit && hasSeveral && (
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
      <FaceRow list={list} isEditing={isEditing} drawnFrom={drawnFrom} />
    </section>
  );
}

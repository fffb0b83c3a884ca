import { useEffect, useState } from 'react';
import { systemClock } from '../../../common/clock';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { AppImage } from '../../../ui/AppImage';
import { RoundIconButton } from '../../../ui/buttons';
import { ErrorIcon, PlusIcon } from '../../../ui/icons';
import styles from './SelfieGrid.module.css';
import { type Fault, mostSelfies, type Selfie } from './selfies';

const reasons: Record<Fault, string> = {
  failed: fixedTexts.unclearFace,
  noFaces: fixedTexts.noFaces,
  multipleFaces: fixedTexts.extraPeople,
};

interface SelfieGridProps {
  photos: readonly Selfie[];
  onPick: () => void;
  onRemove: (selfie: Selfie) => void;
}

/** A place for each photo that may be given. */
export function SelfieGrid({ photos, onPick, onRemove }: SelfieGridProps) {
  const texts = useTexts();
  return (
    <div className={styles.grid}>
      {photos.map((selfie) => (
        <div key={selfie.path} className={styles.photo} data-refused={selfie.fault}>
          <AppImage source={selfie.path} />
          {selfie.fault && <Reason text={reasons[selfie.fault]} />}
          <RoundIconButton
            className={styles.remove}
            size={18}
            name={texts.deleteAction}
            icon={<img src="/assets/images/ic_close_round.png" width={18} height={18} alt="" />}
            onTap={() => onRemove(selfie)}
          />
        </div>
      ))}
      {Array.from({ length: mostSelfies - photos.length }, (_, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an empty place is like any other
        <button key={place} className={styles.add} aria-label={texts.pickPhoto} onClick={onPick}>
          <PlusIcon />
        </button>
      ))}
    </div>
  );
}

/** Says why a photo is of no use, for as long as it takes to read that. */
function Reason({ text }: { text: string }) {
  const [isShown, show] = useState(false);
  useEffect(() => (isShown ? systemClock.after(3000, () => show(false)) : undefined), [isShown]);
  return (
    <>
      <RoundIconButton
        className={styles.sign}
        size={18}
        name={text}
        icon={<ErrorIcon size={18} />}
        onTap={() => show(!isShown)}
      />
      {isShown && (
        <div className={styles.reason} role="status">
          <strong>{text}</strong>
          <img src="/assets/images/ic_failed_warn.png" width={12} height={12} alt="" />
          <p>{fixedTexts.photoNotUsed}</p>
        </div>
      )}
    </>
  );
}

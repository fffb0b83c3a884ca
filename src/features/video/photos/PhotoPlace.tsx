import { useTexts } from '../../../l10n/texts';
import { PlusIcon } from '../../../ui/icons';
import styles from './panels.module.css';

/** Stands where a photo belongs, until there is one. */
export function PhotoPlace({ onTap }: { onTap: () => void }) {
  const texts = useTexts();
  return (
    <div className={styles.place}>
      <button aria-label={texts.choosePhoto} onClick={onTap}>
        <PlusIcon size={34} />
      </button>
    </div>
  );
}

import { useTexts } from '../../l10n/texts';
import { openAppSettings } from '../../ui/tips';
import styles from './AccessCard.module.css';
import { isGiven, type PhotoPicker } from './photo-picker';

/** Stands in the place of the photos that the user doesn't let the app see. */
export function AccessCard({ picker }: { picker: PhotoPicker }) {
  const texts = useTexts();
  async function ask(): Promise<void> {
    if (!isGiven(await picker.askAccess())) await openAppSettings();
  }
  return (
    <section className={styles.card}>
      <p>{texts.allowAccessToStartEditing}</p>
      <button onClick={ask}>
        <img src="/assets/images/icon_gallery_safe.png" width={24} height={24} alt="" />
        {texts.allowAccessToPhotos}
      </button>
    </section>
  );
}

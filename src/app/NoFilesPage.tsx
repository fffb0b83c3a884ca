import { useTexts } from '../l10n/texts';
import styles from './MessagePage.module.css';

/** Stands in the place of the whole app where the browser gives it no room for files. */
export function NoFilesPage() {
  return (
    <main className={styles.page}>
      <img src="/assets/images/ic_flash_logo.webp" width={120} height={120} alt="" />
      <p>{useTexts().noPrivateFiles}</p>
    </main>
  );
}

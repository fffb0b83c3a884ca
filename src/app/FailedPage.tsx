import { useTexts } from '../l10n/texts';
import { appRouter } from '../navigation/routes';
import { GradientButton } from '../ui/buttons';
import styles from './MessagePage.module.css';

/** Stands in the place of a page that failed, with a way on. */
export function FailedPage() {
  const texts = useTexts();
  return (
    <main className={styles.page}>
      <p>{texts.somethingWentWrong}</p>
      <GradientButton kind="gray" label={texts.continueAction} onTap={() => appRouter.pop()} />
    </main>
  );
}

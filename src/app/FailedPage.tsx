import { useTexts } from '../l10n/texts';
import { appRouter, goHome } from '../navigation/routes';
import { GradientButton } from '../ui/buttons';
import styles from './MessagePage.module.css';

/** Stands in the place of a page that failed, with a way on: back, or for the home page another try. */
export function FailedPage() {
  const texts = useTexts();
  const leave = () => (appRouter.layers.peek().length > 1 ? appRouter.pop() : goHome());
  return (
    <main className={styles.page}>
      <p>{texts.somethingWentWrong}</p>
      <GradientButton kind="gray" label={texts.continueAction} onTap={leave} />
    </main>
  );
}

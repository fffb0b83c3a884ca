import { useTexts } from '../l10n/texts';
import { appRouter, goHome } from '../navigation/routes';
import styles from './MessagePage.module.css';

/** Stands in the place of a page that failed, with a way on. */
export function FailedPage() {
  const texts = useTexts();
  return (
    <main className={styles.page}>
      <p>{texts.somethingWentWrong}</p>
      <button onClick={() => (appRouter.layers.peek().length > 1 ? appRouter.pop() : goHome())}>
        {texts.continueAction}
      </button>
    </main>
  );
}

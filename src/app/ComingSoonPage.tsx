import { appRouter } from '../navigation/routes';
import { GradientButton } from '../ui/buttons';
import styles from './MessagePage.module.css';

/** Stands for every page that isn't built yet. */
export function ComingSoonPage() {
  return (
    <main className={styles.page}>
      <h1>Coming soon</h1>
      <GradientButton kind="gray" label="Back" onTap={() => appRouter.pop()} />
    </main>
  );
}

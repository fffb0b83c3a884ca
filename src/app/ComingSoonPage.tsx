import { appRouter, goHome } from '../navigation/routes';
import { GradientButton } from '../ui/buttons';
import styles from './MessagePage.module.css';

/** Stands for every page that isn't built yet. */
export function ComingSoonPage() {
  const hasWayBack = appRouter.layers.peek().length > 1;
  return (
    <main className={styles.page}>
      <h1>Coming soon</h1>
      <GradientButton kind="gray" label="Back" onTap={() => (hasWayBack ? appRouter.pop() : goHome())} />
    </main>
  );
}

import { useState } from 'react';
import { useTexts } from '../../l10n/texts';
import { LoadFailView } from '../../ui/LoadFailView';
import { LottieView } from '../../ui/LottieView';
import { homeCatalog } from '../catalog';
import styles from './EmptyList.module.css';

/** Stands in the place of templates that aren't there, and loads them again at a tap. */
export function EmptyList({ isLoading = false }) {
  const texts = useTexts();
  const [isTrying, setTrying] = useState(false);

  function retry(): void {
    setTrying(true);
    void homeCatalog.load({ force: true }).then(() => setTrying(false));
  }

  if (isLoading || isTrying) return <LottieView src="/assets/lottie/loading_stars.json" className={styles.loading} />;
  return (
    <button className={styles.failed} onClick={retry}>
      <LoadFailView message={texts.failedToLoad} detail={texts.tapToReload} />
    </button>
  );
}

import styles from './LoadingStars.module.css';
import { LottieView } from './LottieView';

/** Stars over something that is on its way. What comes at once does so without them. */
export function LoadingStars() {
  return <LottieView src="/assets/lottie/loading_stars.json" className={styles.stars} />;
}

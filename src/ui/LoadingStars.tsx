import { useEffect, useState } from 'react';
import { systemClock } from '../common/clock';
import styles from './LoadingStars.module.css';
import { LottieView } from './LottieView';

/** Stars over something that is on its way. What comes at once does so without them. */
export function LoadingStars() {
  const [isLate, setLate] = useState(false);
  useEffect(() => systemClock.after(300, () => setLate(true)), []);
  return isLate && <LottieView src="/assets/lottie/loading_stars.json" className={styles.stars} />;
}

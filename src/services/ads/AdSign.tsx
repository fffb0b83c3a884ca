import { useValue } from '../../common/signals';
import styles from './AdSign.module.css';
import { isAdSkipped } from './index';

/** Stands on a button whose work comes with an ad. */
export function AdSign() {
  return !useValue(isAdSkipped) && <span className={styles.sign} />;
}

import { fixedTexts } from '../../l10n/fixed-texts';
import styles from './SensitiveVeil.module.css';

/** Says why a picture isn't shown. */
export const SensitiveVeil = ({ hint = fixedTexts.sensitiveDetectedHint }: { hint?: string }) => (
  <div className={styles.veil}>
    <img src="/assets/images/ic_nsfw_close.png" alt="" />
    <h2>{fixedTexts.sensitiveDetected}</h2>
    <p>{hint}</p>
  </div>
);

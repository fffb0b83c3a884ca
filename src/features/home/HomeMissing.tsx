import { useState } from 'react';
import { useTexts } from '../../l10n/texts';
import { GradientButton } from '../../ui/buttons';
import { ErrorIcon } from '../../ui/icons';
import { homeCatalog } from '../catalog';
import styles from './HomeMissing.module.css';
import { HomePlaceholder } from './HomePlaceholder';

/** Stands in the place of a feed that couldn't be loaded or holds nothing, and tries again. */
export function HomeMissing() {
  const texts = useTexts();
  const [isTrying, setTrying] = useState(false);
  if (isTrying) return <HomePlaceholder />;
  return (
    <div className={styles.missing}>
      <ErrorIcon size={48} className={styles.icon} />
      <h2>{texts.errorTitle}</h2>
      <p>{texts.somethingWentWrong}</p>
      <GradientButton
        label={texts.tryAgain}
        onTap={() => {
          setTrying(true);
          void homeCatalog.load().then(() => setTrying(false));
        }}
      />
    </div>
  );
}

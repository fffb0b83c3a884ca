import { acceptTap } from '../../../common/tap';
import { useTexts } from '../../../l10n/texts';
import { selectHomeTab } from '../../home-tabs';
import styles from './CreateButton.module.css';

/** Floats above the end of a list of works and leads to where more of them are made. */
export function CreateButton() {
  const texts = useTexts();
  return (
    <div className={styles.box}>
      <button onClick={() => acceptTap() && selectHomeTab(0)}>
        <img src="/assets/images/ic_profile_add.png" width={23} alt="" />
        {texts.createAction}
      </button>
    </div>
  );
}

import { acceptTap } from '../../../common/tap';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import { haptics } from '../../../platform/haptics';
import { makeWish } from '../../wishes';
import styles from './WishFooter.module.css';

/** The end of the feed, where those arrive who found nothing in it. */
export function WishFooter() {
  const texts = useTexts();
  function wish(): void {
    if (!acceptTap()) return;
    haptics.light();
    void makeWish('homeFooter');
  }
  return (
    <footer className={styles.footer}>
      <img className={styles.logo} src="/assets/images/img_logo_2.png" alt="" />
      <p>{fixedTexts.moreIsComing}</p>
      <button onClick={wish}>
        <img src="/assets/images/ic_wish.png" width={19} alt="" />
        {texts.wishNow}
      </button>
    </footer>
  );
}

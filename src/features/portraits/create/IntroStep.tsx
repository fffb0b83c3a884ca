import { useTexts } from '../../../l10n/texts';
import { GradientButton } from '../../../ui/buttons';
import styles from './IntroStep.module.css';

/** Shows what becomes of a few selfies. */
export function IntroStep({ onNext }: { onNext: () => void }) {
  const texts = useTexts();
  const arrow = <img className={styles.arrow} src="/assets/images/img_ai_profile_guide_arraw.png" alt="" />;
  return (
    <div className={styles.intro}>
      <h2>{texts.showUsWhatYouLookLike}</h2>
      <p>{texts.selfiesIntro}</p>
      <div className={styles.board}>
        <figure>
          <img src="/assets/images/img_ai_profile_guide_sefies.webp" alt="" />
          <figcaption>{texts.selfies}</figcaption>
        </figure>
        {arrow}
        <figure className={styles.magic}>
          <img src="/assets/images/img_ai_profile_guide_magic.png" alt="" />
          <figcaption>{texts.aiMagic}</figcaption>
        </figure>
        {arrow}
        <figure className={styles.result}>
          <figcaption>{texts.aiPhotoSparkle}</figcaption>
          <img src="/assets/images/img_ai_profile_guide_result.webp" alt="" />
        </figure>
      </div>
      <GradientButton className={styles.next} label={texts.continueAction} onTap={onNext} />
    </div>
  );
}

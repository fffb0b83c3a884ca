import { fixedTexts } from '../../../l10n/fixed-texts';
import { useTexts } from '../../../l10n/texts';
import type { PageProps } from '../../../navigation/route';
import type { textToVideoGuideRoute } from '../../../navigation/routes';
import { BackAppBar } from '../../../ui/BackAppBar';
import { GradientButton } from '../../../ui/buttons';
import styles from './TextToVideoGuidePage.module.css';

/** Shows once which pictures a clip can be made from. */
export function TextToVideoGuidePage({ close }: PageProps<typeof textToVideoGuideRoute>) {
  const texts = useTexts();
  return (
    <div className={styles.page}>
      <BackAppBar />
      <main>
        <h2>{texts.uploadingTips}</h2>
        <p>{texts.peopleImagesSafetyHint}</p>
        <figure>
          <figcaption>{texts.goodSamples}</figcaption>
          <img src="/assets/images/img_t2v_good_sample.webp" height={120} alt="" />
        </figure>
        <figure>
          <figcaption>{texts.badSamples}</figcaption>
          <img src="/assets/images/img_t2v_bad_sample.webp" height={120} alt="" />
        </figure>
      </main>
      <GradientButton className={styles.upload} label={fixedTexts.upload} onTap={() => close(true)} />
    </div>
  );
}

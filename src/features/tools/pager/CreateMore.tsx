import { useValue } from '../../../common/signals';
import { useTexts } from '../../../l10n/texts';
import { AdSign } from '../../../services/ads/AdSign';
import { GradientButton } from '../../../ui/buttons';
import { LottieView } from '../../../ui/LottieView';
import { BlurredPicture } from '../page/BlurredPicture';
import type { ToolViewProps } from '../table';
import styles from './CreateMore.module.css';

/** The last page: the same once more, for other pictures. */
export function CreateMore({ session }: ToolViewProps) {
  const texts = useTexts();
  const { path } = useValue(session.photo);
  const clip = useValue(session.tool)?.name === 'inpaint' ? 'inpaint_json' : 'body_contour_json';
  const isFree = useValue(session.jobs.current)?.order.choice.template.isFree;
  return (
    <div className={styles.page}>
      <BlurredPicture source={path} strength={12} gray={117} />
      <div className={styles.offer}>
        <LottieView src={`/assets/lottie/${clip}/createMore.json`} className={styles.clip} />
        <h2>{texts.notSatisfied}</h2>
        <p>{texts.moreBestShotsHint}</p>
        <GradientButton label={texts.createMore} icon={isFree && <AdSign />} onTap={() => session.jobs.more()} />
      </div>
    </div>
  );
}

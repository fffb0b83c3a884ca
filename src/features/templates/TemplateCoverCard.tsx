import { ModelType, videoContentType } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import { isLowEndDevice } from '../../media/low-end';
import { PooledVideoPreview } from '../../media/players/PooledVideoPreview';
import { AppImage, BlurHash } from '../../ui/AppImage';
import { type Cover, coverOf } from './cover';
import styles from './TemplateCoverCard.module.css';

interface TemplateCoverCardProps {
  template: DrawModel;
  /** Without it a weak phone shows stills only. */
  alwaysMoves?: boolean;
  hasLogo?: boolean;
}

/**
 * A template as a picture or a moving preview. It fills its box and has that one's corners; the variables `--border` and
 * `--shade` set how wide its edge is and how much of its lower part is darkened.
 */
export function TemplateCoverCard({ template, alwaysMoves, hasLogo = true }: TemplateCoverCardProps) {
  return (
    <div className={styles.card}>
      <CoverView cover={coverOf(template)} alwaysMoves={alwaysMoves} />
      {hasLogo && <TemplateLogo template={template} />}
      <div className={styles.flags}>
        {template.type === videoContentType && <img src="/assets/images/ic_flag_video.png" alt="" />}
        {template.modelType === ModelType.freeCrop && <img src="/assets/images/ic_group_shot.png" alt="" />}
      </div>
    </div>
  );
}

/** The template's own lettering, along the lower edge of the box around it. */
export function TemplateLogo({ template: { logoImageUrl, modelType } }: { template: DrawModel }) {
  if (!logoImageUrl) return null;
  return (
    <div className={styles.logo} data-half={modelType === ModelType.freeCrop || undefined}>
      <AppImage source={logoImageUrl} fit="scale-down" placeholder={null} failed={() => null} />
    </div>
  );
}

/** A still picture, with its clip above it where that may play. It never shows less than its colours. */
export function CoverView({ cover, alwaysMoves = false }: { cover: Cover; alwaysMoves?: boolean | undefined }) {
  const { picture, blurHash, clip } = cover;
  const colours = <BlurHash hash={blurHash} />;
  const still = picture ? <AppImage source={picture} blurHash={blurHash} failed={() => colours} /> : colours;
  const moves = clip !== undefined && (alwaysMoves || !isLowEndDevice());
  return moves ? <PooledVideoPreview source={clip} placeholder={still} /> : still;
}

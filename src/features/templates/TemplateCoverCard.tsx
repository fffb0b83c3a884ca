import type { ComponentProps, ReactNode } from 'react';
import { appLog } from '../../common/logger';
import { ModelType, videoContentType } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import { CompareView } from '../../media/compare/CompareView';
import { isLowEndDevice } from '../../media/low-end';
import { PooledVideoPreview } from '../../media/players/PooledVideoPreview';
import { VideoCoverPreview } from '../../media/players/VideoCoverPreview';
import { track } from '../../tracking/events';
import { AppImage, BlurHash } from '../../ui/AppImage';
import { type Cover, comparisonOf, coverOf, type SpecialCover } from './cover';
import styles from './TemplateCoverCard.module.css';

interface TemplateCoverCardProps extends MotionProps {
  template: DrawModel;
  /** Shows this picture of the template in place of the usual one. */
  special?: SpecialCover | undefined;
  /** Wipes to and fro between a photo and what the template made of it, as in a list or in a way of its own. */
  compares?: boolean | WipeLook;
  hasLogo?: boolean;
  /** The signs for clips and group shots; they can also fade in. */
  flags?: 'shown' | 'fadingIn' | 'hidden';
  /** Tells analytics when its picture has come: it is the first template that a new user is offered. */
  isFirstOffer?: boolean;
}

/**
 * A template as a picture or a moving preview. It fills its box and has that one's corners; the variables `--border` and
 * `--shade` set how wide its edge is and how much of its lower part is darkened.
 */
export function TemplateCoverCard({
  template,
  special,
  compares = false,
  hasLogo = true,
  flags = 'shown',
  isFirstOffer = false,
  ...motion
}: TemplateCoverCardProps) {
  const isClip = template.type === videoContentType;
  const isGroupShot = template.modelType === ModelType.freeCrop;
  const isRecommendation = special === 'recommendation' && template.recommendationImage;
  const comparison = compares && !isRecommendation ? comparisonOf(template) : undefined;
  const cover = coverOf(template, special);
  const look = typeof compares === 'object' ? compares : listLook;
  const media = comparison ? <Comparison {...comparison} look={look} /> : <CoverView cover={cover} {...motion} />;
  const isLayered = comparison || cover.clip !== undefined || (hasLogo && template.logoImageUrl);
  return (
    <div className={styles.card} data-layered={!!isLayered || undefined}>
      {isFirstOffer ? <FirstOffer>{media}</FirstOffer> : media}
      {hasLogo && <TemplateLogo template={template} />}
      {flags !== 'hidden' && (isClip || isGroupShot) && (
        <div className={styles.flags} data-fades={flags === 'fadingIn' || undefined}>
          {isClip && <img src="/assets/images/ic_flag_video.png" alt="" />}
          {isGroupShot && <img src="/assets/images/ic_group_shot.png" alt="" />}
        </div>
      )}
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

interface MotionProps {
  /** Without it a weak phone shows stills only. */
  alwaysMoves?: boolean | undefined;
  /** The clip doesn't wait for its turn: for a card that stands alone, not for lists. */
  hasOwnPlayer?: boolean | undefined;
}

/** A still picture, with its clip above it where that may play. It never shows less than its colours. */
export function CoverView({ cover, alwaysMoves = false, hasOwnPlayer = false }: { cover: Cover } & MotionProps) {
  const { picture, blurHash, clip } = cover;
  const colours = <BlurHash hash={blurHash} />;
  const still = picture ? <AppImage source={picture} blurHash={blurHash} failed={() => colours} /> : colours;
  if (clip === undefined || !(alwaysMoves || !isLowEndDevice())) return still;
  const Preview = hasOwnPlayer ? VideoCoverPreview : PooledVideoPreview;
  return <Preview source={clip} placeholder={still} />;
}

type WipeLook = Pick<ComponentProps<typeof CompareView>, 'zoom' | 'sweeps' | 'period' | 'position' | 'shines'>;
const listLook: WipeLook = { zoom: 1.1, sweeps: 6, period: 2000 };

function Comparison({ before, after, look }: { before: string; after: Cover; look: WipeLook }) {
  const still = <CoverView cover={after} />;
  return <CompareView first={before} second={after.picture} {...look} loading={still} placeholder={still} />;
}

/** Tells how the loading of the picture in it ends. */
const FirstOffer = ({ children }: { children: ReactNode }) => (
  <div className={styles.offer} onLoadCapture={reportPicture} onErrorCapture={() => appLog('A cover did not load')}>
    {children}
  </div>
);

function reportPicture(): void {
  appLog('A cover has loaded');
  track('AInewuser_bottompopup_loadpic');
}

import { type ReactNode, useState } from 'react';
import { useValue } from '../../../common/signals';
import { fixedTexts } from '../../../l10n/fixed-texts';
import { type L, useTexts } from '../../../l10n/texts';
import type { ResultToolType } from '../../../navigation/routes';
import { haptics } from '../../../platform/haptics';
import { LoadingStars } from '../../../ui/LoadingStars';
import { DrawingRing, SensitiveVeil } from '../../creation';
import type { EditorSession } from '../engine/session';
import type { PictureView, ToolPicture } from '../engine/tool-job';
import { BlurredPicture } from './BlurredPicture';
import styles from './PictureCover.module.css';

interface PictureCoverProps {
  session: EditorSession;
  picture: ToolPicture;
}

/** Lies over the photo while its new picture isn't there, or mustn't be seen, and gives way to it. */
export function PictureCover({ session, picture }: PictureCoverProps) {
  const view = useValue(picture.view);
  const isOpen = view.kind === 'ready' && !view.isCovered;
  /** What fades out with the cover. */
  const [last, setLast] = useState(view);
  if (!isOpen && last !== view) setLast(view);
  return (
    <div className={styles.cover} data-gone={isOpen || undefined} inert={isOpen}>
      {last.kind === 'ready' && last.isCovered && <BlurredPicture source={last.photo.path} />}
      <div key={last.kind} className={styles.state}>
        {contentOf(last, session, picture)}
      </div>
    </div>
  );
}

function contentOf(view: PictureView, session: EditorSession, picture: ToolPicture): ReactNode {
  if (view.kind === 'drawing') return <Drawing picture={picture} />;
  if (view.kind === 'arriving') return <LoadingStars />;
  if (view.kind === 'ready') return view.isCovered && <SensitiveVeil hint={fixedTexts.sensitiveResultHint} />;
  const isLost = view.why === 'picture';
  // Another job may run, whose pictures lie beside this one.
  const again = () => session.isFree() && session.jobs.again(picture.job);
  return <Failure isLost={isLost} onTap={() => (isLost ? void picture.fetch() : again())} />;
}

const faceTools: readonly ResultToolType[] = ['makeup', 'ai-hair'];
const faceTips = (texts: L) => [
  texts.measuringFacialRatios,
  texts.identifyingFeatures,
  texts.analyzingFaceShape,
  texts.findingStyle,
];

function Drawing({ picture: { job } }: { picture: ToolPicture }) {
  const isOfFace = faceTools.includes(job.order.tool.name);
  return <DrawingRing job={job.draw} {...(isOfFace && { tips: faceTips, clip: '/assets/videos/drawing_face.mp4' })} />;
}

function Failure({ isLost, onTap }: { isLost: boolean; onTap(): void }) {
  const texts = useTexts();
  return (
    <button
      className={styles.failure}
      onClick={() => {
        haptics.light();
        onTap();
      }}
    >
      <img src={`/assets/images/${isLost ? 'ic_image_reload.webp' : 'ic_render_fail.png'}`} alt="" />
      {isLost ? texts.tapToReloadTool : texts.processingError}
    </button>
  );
}

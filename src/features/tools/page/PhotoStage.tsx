import { useEffect } from 'react';
import { computed, useValue } from '../../../common/signals';
import { CanvasView } from '../../../editor/CanvasView';
import { PhotoBox } from '../../../editor/PhotoBox';
import { PictureBefore } from '../../creation';
import type { ToolPicture } from '../engine/tool-job';
import type { ToolViewProps } from '../table';
import { LookBackButton, useLookBack } from './LookBack';
import styles from './PhotoStage.module.css';
import { PictureCover } from './PictureCover';
import { Steps } from './Steps';
import { seenPhotos } from './seen-photos';

/** Several pictures of one run lie side by side above the photo, which stays as it is. */
const single = (front: ToolPicture | undefined) => (front?.job.pictures.length === 1 ? front : undefined);

/** The photo as it is now. Holding it shows what it was before. */
export function PhotoStage({ session }: ToolViewProps) {
  // Kept apart from this view, which gives way to that of tools with a photo of their own.
  const photos = session.page.keep('photos', () =>
    seenPhotos(
      computed(() => session.seen.value.path),
      session.beside,
      session.part,
    ),
  );
  const viewer = useValue(photos.front);
  const front = useValue(session.front);
  const picture = single(front);
  const source = useValue(session.before);
  const before = front === picture ? source : undefined;
  const look = useLookBack(session);
  // A new choice is seen as a whole.
  useEffect(() => session.jobs.current.subscribe(() => photos.front.peek().goHome()), [session, photos]);
  return (
    <>
      <div className={styles.photo} {...look.touches}>
        <PhotoBox photo={viewer.photo}>
          <CanvasView canvas={viewer} />
        </PhotoBox>
        {before && <PictureBefore viewer={viewer} source={before} isShown={look.isHeld} />}
      </div>
      {picture && <PictureCover key={picture.job.id} picture={picture} session={session} />}
      <Steps session={session} />
      {before && <LookBackButton {...look} />}
    </>
  );
}

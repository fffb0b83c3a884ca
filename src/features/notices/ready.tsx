import { useValue } from '../../common/signals';
import { PooledVideoPreview } from '../../media/players/PooledVideoPreview';
import { appRouter, videoResultRoute } from '../../navigation/routes';
import { showVideoReadyDialog } from '../../ui/CreationReadySheet';
import { trackReview, type VideoTaskState, videoWorks, WorkCover } from '../works';

/** The clip begins to move as soon as it has arrived. */
function ReadyClip({ work }: { work: VideoTaskState }) {
  const item = useValue(work.item);
  const clip = useValue(work.clip);
  return (
    <>
      <WorkCover item={item} isVeiled={!item.targetCoverPath} />
      {clip.kind === 'ready' && <PooledVideoPreview source={clip.path} placeholder={null} />}
    </>
  );
}

/** Shows a finished clip to a user who wants to see it. */
export async function offerReadyClip(work: VideoTaskState): Promise<void> {
  if (!videoWorks.list.peek().includes(work)) return;
  const item = work.item.peek();
  if (!(await showVideoReadyDialog(<ReadyClip work={work} />, item.modelName))) return;
  trackReview(item);
  await appRouter.push(videoResultRoute, { 'only-preview': true }, work);
}

import { texts } from '../../l10n/texts';
import { showOptionsSheet } from '../../ui/choices';
import type { VideoTaskState } from './task';
import { videoWorks } from './video-works';

/** Asks first; gives true once the work is gone. */
export async function deleteWorkWhenSure(work: VideoTaskState): Promise<boolean> {
  const { confirmDeleteVideo, deleteAction, cancel } = texts.value;
  const choice = await showOptionsSheet(confirmDeleteVideo, [
    <strong key="delete" style={{ color: '#de4444' }}>
      {deleteAction}
    </strong>,
    <strong key="cancel">{cancel}</strong>,
  ]);
  if (choice !== 0) return false;
  await videoWorks.delete(work);
  return true;
}

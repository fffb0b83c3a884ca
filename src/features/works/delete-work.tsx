import { texts } from '../../l10n/texts';
import { showOptionsSheet } from '../../ui/choices';
import type { VideoTaskState } from './task';
import { videoWorks } from './video-works';

/** Asks before something is lost for good. */
export async function isSureToDelete(question: string): Promise<boolean> {
  const { deleteAction, cancel } = texts.value;
  const choice = await showOptionsSheet(question, [
    <strong key="delete" style={{ color: '#de4444' }}>
      {deleteAction}
    </strong>,
    <strong key="cancel">{cancel}</strong>,
  ]);
  return choice === 0;
}

/** Asks first; gives true once the work is gone. */
export async function deleteWorkWhenSure(work: VideoTaskState): Promise<boolean> {
  if (!(await isSureToDelete(texts.value.confirmDeleteVideo))) return false;
  await videoWorks.delete(work);
  return true;
}

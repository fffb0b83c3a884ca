import { WorksTab } from '../../data/codes';
import { selectHomeTab } from '../home-tabs';
import type { VideoWorks } from './works';

/** A tap on a push message about a clip leads to the works; of a clip that failed, nothing is news any more. */
export function openRenderPush(data: Record<string, string>, works: VideoWorks): void {
  const { render_request_id: id, draw_status: status } = data;
  if (!id) return;
  selectHomeTab(1, WorksTab.aiWorks);
  if (status !== 'FAILED') return;
  const work = works.list.peek().find(({ item }) => item.peek().id === id);
  if (work) works.markRead(work);
  works.markFailuresRead();
}

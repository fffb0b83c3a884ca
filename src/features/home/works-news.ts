import { computed } from '../../common/signals';
import { WorksTab } from '../../data/codes';
import { selectHomeTab } from '../home-tabs';
import { type VideoStatus, videoWorks } from '../works';

interface Work {
  status: VideoStatus;
  isRead: boolean;
}

/** What the works tab tells of the clips: a finished one first, then one that is being made, then one that went wrong. */
export function newsOf(works: readonly Work[]): 'done' | 'running' | 'failed' | undefined {
  const isAny = (wanted: readonly VideoStatus[], unreadOnly = true) =>
    works.some(({ status, isRead }) => wanted.includes(status) && !(unreadOnly && isRead));
  if (isAny(['succeeded'])) return 'done';
  if (isAny(['waiting', 'rendering'], false)) return 'running';
  return isAny(['failed', 'errored']) ? 'failed' : undefined;
}

export const worksNews = computed(() =>
  newsOf(videoWorks.list.value.map(({ status, item }) => ({ status: status.value, isRead: item.value.isRead }))),
);

/** The user comes to the works: what is new stands in front. */
export function meetWorksNews(): void {
  if (worksNews.peek()) selectHomeTab(1, WorksTab.aiWorks);
}

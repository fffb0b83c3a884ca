import { computed } from '../../common/signals';
import { WorksTab } from '../../data/codes';
import { selectHomeTab } from '../home-tabs';
import { BatchStatus, portraitBatches } from '../portraits';
import { type VideoStatus, videoWorks } from '../works';

interface Work {
  status: VideoStatus;
  isRead: boolean;
}

/** What the works tab tells of the user's works: a finished one first, then one that is being made, then one that went wrong. */
export function newsOf(works: readonly Work[]): 'done' | 'running' | 'failed' | undefined {
  const isAny = (wanted: readonly VideoStatus[], unreadOnly = true) =>
    works.some(({ status, isRead }) => wanted.includes(status) && !(unreadOnly && isRead));
  if (isAny(['succeeded'])) return 'done';
  if (isAny(['waiting', 'rendering'], false)) return 'running';
  return isAny(['failed', 'errored']) ? 'failed' : undefined;
}

const clips = computed(() =>
  videoWorks.list.value.map(({ status, item }): Work => ({ status: status.value, isRead: item.value.isRead })),
);

const portraits = computed(() =>
  portraitBatches.list.value.flatMap(({ batch }): Work[] => {
    const { taskState, isUnread } = batch.value;
    if (taskState.status === BatchStatus.failed) return [];
    return [{ status: taskState.status === BatchStatus.done ? 'succeeded' : 'rendering', isRead: !isUnread }];
  }),
);

export const worksNews = computed(() => newsOf([...clips.value, ...portraits.value]));

/** The user comes to the works: what is new stands in front. */
export function meetWorksNews(): void {
  if (worksNews.peek()) selectHomeTab(1, WorksTab.aiWorks);
}

import { systemClock } from '../../common/clock';
import { WorksTab } from '../../data/codes';
import { appRouter, homeRoute } from '../../navigation/routes';
import { selectHomeTab } from '../home-tabs';
import { videoWorks } from './video-works';
import type { VideoWorks } from './works';

/** What a message says about a clip. */
type ClipNews = Readonly<Record<string, string>>;

/** Whoever has heard that a clip failed knows of all that went wrong. */
export function markNewsRead({ render_request_id: id, draw_status: status }: ClipNews, works: VideoWorks): void {
  if (!id || status !== 'FAILED') return;
  const work = works.list.peek().find(({ item }) => item.peek().id === id);
  if (work) works.markRead(work);
  works.markFailuresRead();
}

/** A message about a clip is heard while the app is in sight, where the app tells of the clip by itself. */
export const hearOfClip = (news: ClipNews): void => markNewsRead(news, videoWorks);

/** Leads to the clips among the works. Behind another page, home turns to them a little later. */
export async function openClips(news: ClipNews): Promise<void> {
  if (appRouter.currentRouteName !== homeRoute.path) await systemClock.sleep(5500);
  selectHomeTab(1, WorksTab.aiWorks);
  markNewsRead(news, videoWorks);
}

import { EntrySource } from '../../data/codes';
import { entrySourceArg, listIndexArg, type PageArgs, resultSourceArg, startToolArg } from '../../navigation/page-args';
import type { ResultToolType } from '../../navigation/routes';
import { UploadFailedException } from '../../net/errors';
import type { BareEvent } from '../../tracking/catalog';
import { track } from '../../tracking/events';
import { countDraw, countTask, toolFeature, trackToolStart, trackToolSuccess } from '../../tracking/job-events';
import type { DrawNews } from '../jobs';
import type { Tool } from './engine/tool';
import type { ToolJob } from './engine/tool-job';

const position = 'AI EDITOR';

/** Those of one tool; the ones for new users count only where they came for it. */
export function trackOwn(events: readonly BareEvent[] = [], tool: ResultToolType, args: PageArgs): void {
  const isOwn = args.get(startToolArg) === tool;
  for (const event of events) if (isOwn || !event.startsWith('NU_')) track(event);
}

/** The page opens with the user's photo. */
export function trackOpening(tool: Tool | undefined, args: PageArgs): void {
  track('NU_preset_Uploadsuccess', { position });
  if (tool) trackOwn(tool.uploaded, tool.name, args);
}

/** The user goes back to the workbench, with the tool's result or without. */
export function trackReturn(tool: Tool, isApplied: boolean, args: PageArgs): void {
  if (isApplied) {
    trackOwn(tool.applied, tool.name, args);
    track('synthesispage_show');
  }
  track('AInewuser_synthesispage_show');
}

/** A new job begins for what the user has chosen, in a tool that counts that. */
export const trackDrawStart = (): void => track('NU_preset_drawstart', { position });

/** The user has tapped one of the options that have templates. */
export function trackDrawClick(modelId: number, args: PageArgs): void {
  track('AInewuser_drawclick', { model_id: modelId });
  const index = args.get(listIndexArg);
  if (index !== undefined) track('AInewuser_screen_drawclick', { index, model_id: modelId });
}

/** What events say of a job. */
export function aboutJob({ order: { tool, choice } }: ToolJob, args: PageArgs) {
  const preset = 'style' in choice ? { preset: String(choice.style) } : {};
  return { tool: tool.name, modelId: choice.template.id, args, ...preset };
}

const isForNewUser = (args: PageArgs): boolean => args.get(entrySourceArg) === EntrySource.newUserSheet;

export function trackJobBegin({ order: { choice } }: ToolJob, args: PageArgs): void {
  const params = { model_id: choice.template.id };
  track('draw_click', { ...params, feature: toolFeature(params.model_id) });
  if (isForNewUser(args)) track('AInewuser_bottompopup_drawclick', params);
}

/** What happens to a job, in the words of the analytics accounts. */
export function trackJob(news: DrawNews, job: ToolJob, args: PageArgs): void {
  const params = { model_id: job.order.choice.template.id };
  if (news.kind === 'uploaded') {
    track('AInewuser_upload_server', params);
    track('draw_uploadserver', params);
  }
  if (news.kind === 'accepted') {
    track('draw_askdraw_success', params);
    track('AInewuser_askdraw_success', params);
    countTask();
    trackToolStart(aboutJob(job, args));
  }
  if (news.kind === 'done') trackSuccess(job, args);
  if (news.kind === 'failed') {
    if (news.error instanceof UploadFailedException) track('draw_uploadserver_failed', params);
    track('AInewuser_drawfailed', params);
    track('draw_failed', { drawfail_reason: String(news.error), ...params });
  }
}

function trackSuccess(job: ToolJob, args: PageArgs): void {
  const params = { model_id: job.order.choice.template.id };
  track('draw_success', { ...params, feature: toolFeature(params.model_id) });
  countDraw(params.model_id);
  track('all_draw_success', { ...params, task_type: 'main' });
  track('AInewuser_drawsuccess', params);
  if (isForNewUser(args)) track('AInewuser_bottompopup_drawsuccess', params);
  trackToolSuccess(aboutJob(job, args));
}

/** The page's first result. */
export function trackFirstSuccess(args: PageArgs): void {
  if (args.get(resultSourceArg) === 'search') track('search_success_use');
  if (args.get(listIndexArg) !== undefined) track('OCRpopup_click_use');
}

export const trackLeaving = (modelId: number | undefined): void => {
  if (modelId) track('draw_end', { model_id: modelId, draw_end_leave: 'back' });
};

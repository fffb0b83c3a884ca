import { TemplateId } from '../data/codes';
import { appPrefs } from '../data/settings';
import { listIndexArg, type PageArgs, startToolArg } from '../navigation/page-args';
import type { ResultToolType } from '../navigation/routes';
import type { BareEvent, ToolFeature } from './catalog';
import { track } from './events';
import { trackCount } from './milestones';

const firstTasks: Record<number, BareEvent> = {
  2: 'NU_create_x_2',
  3: 'NU_create_x_3',
  5: 'NU_create_x_5',
  10: 'NU_create_x_10',
};

/** Counts what the user has had made, of any kind: a draw when the backend takes it, a clip when it has come. */
export function countTask(): void {
  const count = appPrefs.taskCount.get() + 1;
  void appPrefs.taskCount.set(count);
  const event = firstTasks[count];
  if (event) track(event);
}

/** The first pictures of a draw have come, be it of a template or of a tool. */
export function countDraw(modelId: number): void {
  const count = appPrefs.renderCount.get() + 1;
  void appPrefs.renderCount.set(count);
  trackCount('drawnPhotos', count);
  const styles = appPrefs.usedStyles.get()?.split(',') ?? [];
  if (!modelId || styles.includes(String(modelId))) return;
  void appPrefs.usedStyles.set([...styles, modelId].join(','));
  trackCount('usedStyles', styles.length + 1);
}

/** A clip has come; without a template there is little to say of it. */
export function trackFinishedVideo(modelId: number | undefined, isTextToVideo: boolean): void {
  if (isTextToVideo) track('NU_Sora2_drawsuccess');
  if (modelId === undefined) return;
  const params = { model_id: modelId };
  track('AInewuser_video_drawsuccess', params);
  track('video_success', params);
  track('NU_preset_drawsuccess', { position: 'AI VIDEO' });
  countTask();
  const count = appPrefs.videoRenderCount.get() + 1;
  void appPrefs.videoRenderCount.set(count);
  if (count !== 2) return;
  track('AInewuser_video_drawsuccess_x2', params);
  track('video_drawsuccessx2', params);
}

/** One job of an editing tool. */
interface ToolJob {
  tool: ResultToolType;
  modelId: number;
  /** What led to the page that it runs on. */
  args: PageArgs;
  /** Of the enhancer. */
  preset?: string;
}

const toolNames = {
  'ai-hair': 'Hair',
  'ai-muscle': 'Muscle',
  background: 'BG',
  'chat-edit': 'chat',
  'dress-up': 'dressup',
  enhancer: 'EH',
  makeup: 'Makeup',
  removal: 'Removal',
} as const;

/** Tools whose jobs are told by one template, whichever led to them. */
const fixedTemplates: Partial<Record<ResultToolType, number>> = {
  enhancer: TemplateId.enhancer,
  removal: TemplateId.removal,
};

const nameOf = (tool: ResultToolType) => (tool in toolNames ? toolNames[tool as keyof typeof toolNames] : undefined);

/** Told only where the user came for this very tool. */
function trackChosenTool({ tool, args, preset }: ToolJob, step: 'drawstart' | 'drawsuccess' | 'save'): void {
  const name = nameOf(tool);
  if (!name || args.get(startToolArg) !== tool) return;
  if (name === 'chat') track(`NU_chat_${step}`, { chat_mode: 1 });
  else if (name === 'EH') track(`NU_EH_${step}`, { EH_type: preset === '1' ? 'Anime' : 'Realistic' });
  else track(`NU_${name}_${step}`);
}

/** The backend has taken the job. */
export function trackToolStart(job: ToolJob): void {
  trackChosenTool(job, 'drawstart');
  if (job.tool !== 'dress-up') return;
  track('AInewuser_dressup_post_success');
  track('AIDAUuser_dressup_post_success');
  track('dressup_post_success');
}

export function trackToolSuccess(job: ToolJob): void {
  const { tool, modelId, args } = job;
  if (!nameOf(tool)) return;
  track('NU_preset_drawsuccess', { position: 'AI EDITOR' });
  if (tool === 'enhancer') {
    track('AInewuser_EH_drawsuccess');
    track('EH_drawsuccess');
  }
  const index = args.get(listIndexArg);
  if (index !== undefined) track('AInewuser_screen_drawsuccess', { index, model_id: fixedTemplates[tool] ?? modelId });
  trackChosenTool(job, 'drawsuccess');
  if (tool === 'dress-up') {
    track('AInewuser_dressup_drawsuccess');
    track('AIDAUuser_dressup_drawsuccess');
    track('dressup_drawsuccess');
  }
}

/** The user has saved a tool's result. */
export function trackToolSave(job: ToolJob): void {
  const { tool, modelId } = job;
  if (tool === 'workbench') {
    track('AInewuser_synthesispage_save');
    track('synthesispage_save');
  } else track('NU_preset_save', { position: 'AI EDITOR' });
  trackChosenTool(job, 'save');
  if (tool === 'enhancer') {
    track('AInewuser_EH_save');
    track('EH_save');
  }
  if (tool === 'dress-up') {
    track('AInewuser_dressup_save');
    track('AIDAUuser_dressup_save');
    track('dressup_save');
  }
  // Some tools work without a template.
  if (modelId) track('draw_savesuccess', { model_id: modelId, feature: toolFeature(modelId) });
}

/** How events on drawing and saving name the tool that a template belongs to. */
export function toolFeature(modelId: number): ToolFeature {
  if (modelId === TemplateId.chatEdit) return 'chatedit';
  return modelId === TemplateId.enhancer ? 'enhancer' : 'editor';
}

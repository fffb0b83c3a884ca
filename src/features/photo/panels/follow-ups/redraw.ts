import { ModelType } from '../../../../data/codes';
import type { PhotoDrawValues } from '../../../../data/photo-draw';
import { appPrefs } from '../../../../data/settings';
import { haptics } from '../../../../platform/haptics';
import { track } from '../../../../tracking/events';
import { isPresetModelId } from '../../prepare';
import type { ResultPageState } from '../../result/page-state';
import { askForLabChoice } from '../sheets/LabSheet';
import { askForPainting } from '../sheets/PaintSheet';
import { askForPrompt } from '../sheets/PromptSheet';
import { drawInFront, followUp } from './follow-up';
import { questionOf } from './question';

/** Draws the picture in front once more, after a question where there is something to choose. */
export async function redraw(page: ResultPageState): Promise<void> {
  const draw = drawInFront(page);
  if (!draw) return;
  const { values, id } = draw;
  const { template } = values;
  haptics.light();
  track('AInewuser_redraw_start', { model_id: template.id });
  track('redraw_start', { model_id: template.id });
  void appPrefs.redrawGuideShown.set(true);

  const question = questionOf(template, isPresetModelId(template));
  if (question === 'settings') page.sheet.value = 'settings';
  if (question === 'prompt') {
    const prompt = await askForPrompt(values.prompt);
    if (prompt !== undefined && !page.results.signal.aborted) followUp(page, 'redraw', { ...values, prompt });
  }
  if (question === 'lab') {
    const choice = await askForLabChoice(values);
    if (choice && !page.results.signal.aborted) followUp(page, 'redraw', { ...values, ...choice });
  }
  if (question === 'painting') {
    const next = await askForPainting(values, page.extra.origin);
    if (next && !page.results.signal.aborted) followUp(page, 'redraw', next);
  }
  if (question !== 'none') return;
  const isFromFace = template.modelType === ModelType.aiPhoto;
  if (isFromFace) followUp(page, 'redraw', { ...values, forceDefaultPose: false }, id);
  else followUp(page, 'redraw', values);
}

/** The settings sheet has asked. */
export function drawWithSettings(
  page: ResultPageState,
  settings: Pick<PhotoDrawValues, 'strength' | 'skin' | 'gender'>,
): void {
  const values = page.results.selected.peek()?.draw.peek().values;
  if (values) followUp(page, 'redraw', { ...values, ...settings });
}

/*
 * Sends the events for a newly saved picture: first a fixed set, then those that depend on the
 * task type, the model and whether there is paint.
 */
import { ModelType, TemplateId } from '../../../data/codes';
import { featureAreaOf } from '../../../data/feature-area';
import type { ResultExtra } from '../../../navigation/routes';
import { track } from '../../../tracking/events';
import type { ResultDraw } from './draw';
import { brushModeOf, featureOf } from './track-draw';

const firstSaves = { filter: 'NU_filter_save', ai_photo: 'NU_aiphoto_save', diylab_tab: 'NU_diylab_save' } as const;

/** A picture lies in the gallery for the first time. */
export function trackSave(
  { taskType, values: { template, paint } }: ResultDraw,
  { drawnFrom, origin }: ResultExtra,
): void {
  const params = { model_id: template.id };
  // A draw that doesn't say where it came from counts as `filter`, so one of the three events is
  // sent in either case.
  track(firstSaves[drawnFrom ?? 'filter']);
  track('AInewuser_savesuccess');
  track('AIDAUuser_savesuccess');
  track('NU_preset_save', { position: featureAreaOf(template) });
  track('r_save_click', { ...params, group_id: origin.groupId, group_index: 0 });
  track('AInewuser_save', params);
  track('AIDAUuser_save');
  // Saves from the other task types, such as a redraw, are left out of this event.
  if (taskType === 'main') track('draw_savesuccess', { ...params, feature: featureOf(template.id) });
  if (template.modelType === ModelType.diyLab) track('AIDAUuser_Diylab_save');
  if (template.id === TemplateId.restoration) track('NU_RE_save');
  if (paint) {
    track('magicbrush_save', { model_id: paint.modelId, paintmodel_id: paint.mode });
    track('NU_MagicBrush_save', brushModeOf(paint));
  }
}

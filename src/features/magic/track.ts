import { EntrySource } from '../../data/codes';
import type { PaintOrder } from '../../data/photo-draw';
import type { MagicConfigExtra } from '../../navigation/routes';
import { track } from '../../tracking/events';

/** The user has a painted photo drawn. */
export function trackDrawTap({ template, origin }: MagicConfigExtra, { modelId, mode }: PaintOrder): void {
  const painted = { model_id: modelId, paintmodel_id: mode };
  const params = { model_id: template.id };
  const { listIndex: index, entry } = origin;
  track('AIDAUuser_magicbrush_drawclick', painted);
  track('magicbrush_draw', painted);
  if (index !== undefined) {
    track('AInewuser_screen_drawclick', { index, ...params });
    track('AIDAUuser_screen_drawclick', { index, ...params });
  }
  if (entry === EntrySource.newUserSheet) track('AInewuser_bottompopup_drawclick', params);
  track('AInewuser_drawclick', params);
  track('AIDAUuser_drawclick', params);
  track('NU_filter_drawclick', params);
}

import { reducedRatioText } from '../../../../data/draw-model';
import type { PhotoDrawValues, ResultTaskType } from '../../../../data/photo-draw';
import { track } from '../../../../tracking/events';
import type { ResultDraw } from '../../result/draw';
import type { ResultPageState } from '../../result/page-state';

type FollowUpType = Exclude<ResultTaskType, 'main' | 'hd'>;

/** What analytics hears of the tap that starts each kind of draw. */
const clicks: Record<FollowUpType, (values: PhotoDrawValues) => void> = {
  redraw({ template, strength, size, skin = -1, gender = -1 }) {
    track('AInewuser_redraw_click');
    track('redraw_click', {
      model_id: template.id,
      redraw_click_imagine: strength,
      redraw_click_size: reducedRatioText(size.width, size.height),
      redraw_click_skin: skin,
      redraw_click_gender: gender,
    });
    track('NU_filter_redraw_click');
  },
  changePhoto({ template }) {
    track('AInewuser_changephoto_click', { model_id: template.id });
    track('changephoto_click', { model_id: template.id });
    track('NU_filter_changephoto_click');
  },
  moreStyle({ template }) {
    track('AInewuser_morestyle_click', { model_id: template.id });
    track('morestyle_click', { model_id: template.id });
    track('NU_filter_morestyle_click', { model_id: template.id });
  },
  variation({ template }) {
    track('AInewuser_Variation_click');
    track('Variation_click', { model_id: template.id });
  },
};

/** The draw to go on from; of a large copy, that is the one of its original. */
export function drawInFront({ results }: ResultPageState): ResultDraw | undefined {
  return results.selected.peek()?.ownDraw;
}

/** Draws something more from the picture in front. Its files are uploaded once only. */
export function followUp(
  page: ResultPageState,
  taskType: FollowUpType,
  values: PhotoDrawValues,
  lastDrawId?: string,
): boolean {
  const draw = drawInFront(page);
  const known = draw?.state.peek().keys;
  const keys = {
    photo: draw?.values.photo === values.photo ? known?.photo : undefined,
    mask: draw?.values.paint?.mask === values.paint?.mask ? known?.mask : undefined,
  };
  clicks[taskType](values);
  return page.results.start(values, { taskType, keys, lastDrawId });
}

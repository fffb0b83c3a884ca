import { ModelType } from '../../../../data/codes';
import type { DrawModel } from '../../../../data/draw-model';
import { usualDrawValues } from '../../../../data/photo-draw';
import { haptics } from '../../../../platform/haptics';
import { track } from '../../../../tracking/events';
import { isPhotoStyle, openTemplate } from '../../../open';
import { showNumberSheet } from '../../prepare';
import type { ResultPageState } from '../../result/page-state';
import { askForPrompt } from '../sheets/PromptSheet';
import { followUp } from './follow-up';

/** What the number sheet begins with. */
const usualAge = 18;

/**
 * Draws the photo of the picture in front in another style. A style that it was drawn in already is shown in place of
 * drawing it again.
 */
export async function drawInStyle(page: ResultPageState, template: DrawModel): Promise<void> {
  const { results } = page;
  const shown = results.selected.peek()?.draw.peek().values;
  if (!shown) return;
  if (!isPhotoStyle(template)) return openTemplate(template);
  const known = results.entries.peek().find(({ draw }) => {
    const { values } = draw.peek();
    return values.template.id === template.id && values.photo === shown.photo;
  });
  if (known) {
    page.sheet.value = undefined;
    return results.select(known);
  }

  const age = template.isEnableNumberInput ? await showNumberSheet(usualAge) : undefined;
  if (template.isEnableNumberInput && age === undefined) return;
  page.sheet.value = undefined;
  track('AInewuser_morestyle_start', { model_id: template.id });
  track('morestyle_start', { model_id: template.id });
  const prompt = template.supportCustom ? await askForPrompt('') : '';
  if (prompt === undefined || results.signal.aborted) return;
  haptics.light();
  const { photo, size, isFreeSize } = shown;
  followUp(page, 'moreStyle', {
    ...usualDrawValues,
    template,
    photo,
    size,
    isFreeSize,
    prompt,
    age,
    ...(template.modelType === ModelType.aiPhoto && { styleId: template.diyStyle, themeId: template.diyRole }),
  });
}

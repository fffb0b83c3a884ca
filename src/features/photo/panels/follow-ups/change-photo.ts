import { ModelType, TemplateId } from '../../../../data/codes';
import type { DrawModel } from '../../../../data/draw-model';
import type { PhotoDrawValues, PhotoOrigin } from '../../../../data/photo-draw';
import { pickPhotoWithSamples } from '../../../../media/picker/pick-photo';
import { appRouter, magicRoute, prepareRoute } from '../../../../navigation/routes';
import { haptics } from '../../../../platform/haptics';
import { hostWindow } from '../../../../platform/window';
import { track } from '../../../../tracking/events';
import { adaptiveContentSize } from '../../../../ui/layout';
import type { ResultPageState } from '../../result/page-state';
import { askForFace } from '../sheets/LabSheet';
import { followUp } from './follow-up';

/** Draws the template of the picture in front from another photo. */
export async function changePhoto(page: ResultPageState): Promise<void> {
  const { results, extra } = page;
  const template = results.selected.peek()?.draw.peek().values.template;
  if (!template) return;
  haptics.light();
  track('AInewuser_changephoto_start', { model_id: template.id });
  track('changephoto_start', { model_id: template.id });
  if (template.modelType === ModelType.diyLab || template.modelType === ModelType.aiPhoto) {
    const photo = await askForFace();
    const shown = results.selected.peek()?.draw.peek().values;
    if (photo && shown && !results.signal.aborted) followUp(page, 'changePhoto', { ...shown, photo });
    return;
  }
  const values = await prepareAnother(template, extra.origin, results.signal);
  if (values) followUp(page, 'changePhoto', values);
}

/** Lets the user choose and prepare a photo. Whoever goes back from preparing it comes to choose once more. */
async function prepareAnother(
  template: DrawModel,
  origin: PhotoOrigin,
  signal: AbortSignal,
): Promise<PhotoDrawValues | undefined> {
  const extra = { template, origin, isForCaller: true };
  if (template.modelType === ModelType.couple) return appRouter.push(prepareRoute, {}, { ...extra, photos: [] });
  while (true) {
    const picked = await pickPhotoWithSamples({ template, height: pickerHeight() });
    if (!picked?.length || signal.aborted) return undefined;
    const photos = picked.map(({ path }) => path);
    const values = await (template.id === TemplateId.magicBrush
      ? appRouter.push(magicRoute, {}, { ...extra, photo: photos[0] ?? '' })
      : appRouter.push(prepareRoute, {}, { ...extra, photos }));
    if (values || signal.aborted) return values;
  }
}

/** The picker leaves the top bar in sight. */
function pickerHeight(): number {
  const { size, insets } = hostWindow.metrics();
  return adaptiveContentSize(size).size.height - insets.top - 54;
}

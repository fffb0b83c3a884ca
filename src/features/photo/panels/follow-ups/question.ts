import { ModelType, TemplateId } from '../../../../data/codes';
import type { DrawModel } from '../../../../data/draw-model';

/** What a template lets the user change before its picture is drawn once more. */
export function questionOf(
  template: DrawModel,
  isPreset: boolean,
): 'none' | 'prompt' | 'settings' | 'lab' | 'painting' {
  const { id, modelType, supportCustom } = template;
  if (modelType === ModelType.diyLab) return 'lab';
  if (id === TemplateId.magicBrush) return 'painting';
  if (modelType === ModelType.aiPhoto || !isPreset) return 'none';
  return supportCustom ? 'prompt' : 'settings';
}

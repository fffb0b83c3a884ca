import { ModelType, TemplateId } from '../../../../data/codes';
import type { DrawModel } from '../../../../data/draw-model';

/** What a template lets the user change before its picture is drawn once more. */
export function questionOf(template: DrawModel, isPreset: boolean): 'none' | 'prompt' | 'settings' | 'unknown' {
  const { id, modelType, supportCustom } = template;
  // They have panels of their own.
  if (id === TemplateId.magicBrush || modelType === ModelType.diyLab) return 'unknown';
  if (modelType === ModelType.aiPhoto || !isPreset) return 'none';
  return supportCustom ? 'prompt' : 'settings';
}

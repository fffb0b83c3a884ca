import { ModelType, TemplateId, videoContentType } from './codes';
import type { DrawModel } from './draw-model';
import type { HomeTabModel } from './home-config';

/** What a template belongs to, as events name it. */
export type FeatureArea = 'AI VIDEO' | 'AI PHOTO' | 'AI EDITOR' | 'AI FILTER';

const photoTypes: readonly number[] = [ModelType.aiPhoto, ModelType.aiPhotoGroup];
const editorIds: readonly number[] = [
  TemplateId.magicBrush,
  TemplateId.enhancer,
  TemplateId.removal,
  TemplateId.dressUp,
];

export function featureAreaOf({ id, type, modelType }: DrawModel): FeatureArea {
  if (type === videoContentType) return 'AI VIDEO';
  if (photoTypes.includes(modelType)) return 'AI PHOTO';
  return modelType === ModelType.dressUp || editorIds.includes(id) ? 'AI EDITOR' : 'AI FILTER';
}

const areasOfTabs: readonly FeatureArea[] = ['AI FILTER', 'AI PHOTO', 'AI EDITOR', 'AI VIDEO', 'AI PHOTO'];
export const featureAreaOfTab = ({ contentAttr }: HomeTabModel): FeatureArea => areasOfTabs[contentAttr] ?? 'AI FILTER';

import type { DrawModel } from '../../../data/draw-model';
import { homeCatalog } from '../../catalog';

/** Whether the user may set how strongly a template changes the photo. As long as nobody knows, it is so for all. */
export function isPresetModelId({ id }: DrawModel): boolean {
  const content = homeCatalog.content.peek();
  const ids = content.kind === 'loaded' ? content.value.imaginationModels : undefined;
  return ids?.includes(String(id)) ?? true;
}

import { loadedValue } from '../../../common/load-state';
import type { DrawModel } from '../../../data/draw-model';
import { homeCatalog } from '../../catalog';

/** Whether the user may set how strongly a template changes the photo. As long as nobody knows, it is so for all. */
export function isPresetModelId({ id }: DrawModel): boolean {
  const ids = loadedValue(homeCatalog.content.peek())?.imaginationModels;
  return ids?.includes(String(id)) ?? true;
}

import { loadedValue } from '../../common/load-state';
import { appLogFatal } from '../../common/logger';
import { ModelType, photoContentType } from '../../data/codes';
import { groupIdArg } from '../../navigation/page-args';
import { homeCatalog } from '../catalog';
import type { Target } from './target';

/** A portrait is drawn with all others of its set, wherever it was tapped. */
export const portrait: Target = {
  isFor: ({ type, modelType }) => type === photoContentType && modelType === ModelType.aiPhotoGroup,
  async open({ id }, args) {
    const sets = loadedValue(homeCatalog.content.peek())?.aiPhotoTabs ?? [];
    const own = sets.filter(({ modelIdList }) => modelIdList.includes(String(id)));
    const set = own.find(({ tabId }) => tabId === args.get(groupIdArg)) ?? own[0];
    if (set) await (await import('../portraits')).openSet(set);
    else appLogFatal(`not found ai photo group by model id ${id}`);
  },
};

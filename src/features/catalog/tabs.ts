import { wholeNumber } from '../../common/numbers';
import type { DrawModel } from '../../data/draw-model';
import type { HomeTabModel } from '../../data/home-config';

export type Templates = ReadonlyMap<number, DrawModel>;

/** The template as a tab shows it, with the cover pair that the tab chose. */
function withCover(template: DrawModel, index: number | undefined): DrawModel {
  const pair = index === undefined ? undefined : template.coverImageSeries?.[index];
  if (!pair) return template;
  const { originalUrl, compositeUrl } = pair;
  return {
    ...template,
    originalUrl: originalUrl || undefined,
    originalBlurHash: originalUrl ? pair.originalBlurHash : undefined,
    compositeUrl: compositeUrl || undefined,
    compositeBlurHash: compositeUrl ? pair.compositeBlurHash : undefined,
    coverPrimaryColor: pair.primaryColor,
  };
}

/** Gives tabs their templates. Ids that nobody knows are left out, and so is a tab of `tab_type` 0 that stays empty. */
export function fillTabs(tabs: readonly HomeTabModel[] | undefined, templates: Templates): HomeTabModel[] {
  const filled = (tabs ?? []).map((tab) => ({
    ...tab,
    models: tab.modelIdList.flatMap((id, position) => {
      const template = templates.get(wholeNumber(id) ?? Number.NaN);
      return template ? [withCover(template, tab.selectCoverImageIndexes[position])] : [];
    }),
  }));
  return filled.filter(({ models, tabType }) => models.length > 0 || tabType !== 0);
}

export const templatesOf = (ids: readonly number[], templates: Templates): DrawModel[] =>
  ids.flatMap((id) => templates.get(id) ?? []);

import { ModelType, photoContentType, spotlightLayout, TemplateId } from '../../../../data/codes';
import { type DrawModel, isSameTemplate } from '../../../../data/draw-model';
import type { HomeTabModel } from '../../../../data/home-config';
import type { L } from '../../../../l10n/texts';
import type { HomeContent } from '../../../catalog';

/** One tab of styles to go on with. */
export interface StyleTab {
  kind: 'favorites' | 'recommended' | 'special' | 'usual';
  /** The same in every language. */
  name: string;
  title: string;
  models: readonly DrawModel[];
  isWide: boolean;
}

type Content = Pick<HomeContent, 'tabs' | 'aiFilterTabs' | 'aiPhotoTabs'>;

interface StyleSources {
  content: Content;
  recommended: readonly DrawModel[];
  favorites: readonly DrawModel[];
  /** The group in which the template was found. */
  group: HomeTabModel | undefined;
}

/** `layout` of tabs with wide cards. */
const wideLayouts: readonly number[] = [6, 7];
const tools: readonly number[] = [TemplateId.magicBrush, TemplateId.enhancer, TemplateId.removal, TemplateId.dressUp];
const otherTypes: readonly number[] = [ModelType.diyLab, ModelType.aiPhoto, ModelType.dressUp];

/** A style for photos, as opposed to tools and what is drawn from a stored face. */
export const isUsualStyle = ({ id, modelType }: DrawModel): boolean =>
  !tools.includes(id) && !otherTypes.includes(modelType);

const holds = (template: DrawModel) => (tab: HomeTabModel) =>
  tab.models.some((model) => isSameTemplate(model, template));

/** The group with this id, wherever it is listed. */
export const groupOf = (
  { tabs, aiFilterTabs, aiPhotoTabs }: Content,
  id: string | undefined,
): HomeTabModel | undefined =>
  [...tabs, ...aiFilterTabs, ...aiPhotoTabs].find(({ tabId }) => id !== undefined && tabId === id);

/** Whether there are styles to go on with. A couple needs others for two, which only its own group has. */
export function hasMoreStyles(
  template: DrawModel,
  { content, group }: Pick<StyleSources, 'content' | 'group'>,
): boolean {
  if (template.id === TemplateId.magicBrush || template.modelType === ModelType.diyLab) return false;
  return template.modelType !== ModelType.couple || group !== undefined || content.tabs.some(holds(template));
}

function groupsFor(template: DrawModel, { content, group }: StyleSources): readonly HomeTabModel[] {
  const { tabs, aiFilterTabs, aiPhotoTabs } = content;
  if (template.modelType === ModelType.aiPhoto) return aiPhotoTabs;
  if (template.modelType !== ModelType.couple) return aiFilterTabs.filter(({ name }) => name !== 'Featured');
  const own = group ?? [...aiFilterTabs, ...tabs].find(holds(template));
  return own ? [own] : [];
}

/** The tabs for a picture of a template, in their order. Favourites and special groups always stay in sight. */
export function styleTabsFor(template: DrawModel, sources: StyleSources, texts: Pick<L, 'recommend'>): StyleTab[] {
  const { recommended, favorites } = sources;
  const isCouple = template.modelType === ModelType.couple;
  // One photo is not enough for a couple, a clip needs more than a photo, and sets of portraits need a profile.
  const fits = ({ type, modelType }: DrawModel) =>
    type === photoContentType && modelType !== ModelType.aiPhotoGroup && (modelType === ModelType.couple) === isCouple;
  const groups = groupsFor(template, sources)
    .filter(({ layout }) => layout !== spotlightLayout)
    .map(
      (tab): StyleTab => ({
        kind: tab.isSpecialGroup ? 'special' : 'usual',
        name: tab.name,
        title: tab.moreStyleTitle ?? tab.localTabName ?? tab.name,
        models: tab.models.filter(fits),
        isWide: wideLayouts.includes(tab.layout),
      }),
    );
  const liked = isUsualStyle(template) ? favorites.filter(fits) : [];
  const isPersonal = !isCouple && template.modelType !== ModelType.aiPhoto;
  const suited = isPersonal ? recommended.filter(fits) : [];
  const tabs: StyleTab[] = [
    { kind: 'favorites', name: 'favorites', title: '', models: liked, isWide: false },
    ...groups.filter(({ kind }) => kind === 'special'),
    { kind: 'recommended', name: 'recommended', title: texts.recommend, models: suited, isWide: false },
    ...groups.filter(({ kind }) => kind === 'usual'),
  ];
  return tabs.filter(({ models }) => models.length > 0);
}

/** The tab that shows the template among its like, or the first. */
export function firstTabFor(template: DrawModel, tabs: readonly StyleTab[]): number {
  const own = tabs.findIndex(
    ({ kind, name, models }) =>
      kind === 'usual' && name !== 'Free' && models.some((model) => isSameTemplate(model, template)),
  );
  return Math.max(0, own);
}

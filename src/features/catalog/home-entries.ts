import { CardAction, TabType } from '../../data/codes';
import type { HomeTabModel, TabBannerModel } from '../../data/home-config';

/** One row of the home page. */
export type HomeEntry =
  | { kind: 'tools' }
  | { kind: 'banners'; tab: HomeTabModel; cards: readonly TabBannerModel[] }
  | { kind: 'inspiration'; tab: HomeTabModel; cards: readonly TabBannerModel[] }
  | { kind: 'section'; tab: HomeTabModel };

/** What the home page shows, from top to bottom. The tools stand after the first tab. */
export function homeEntries(tabs: readonly HomeTabModel[]): HomeEntry[] {
  const entries = tabs.map(entryOf);
  if (tabs.length > 1) entries.splice(1, 0, [{ kind: 'tools' }]);
  return entries.flat();
}

/** No entry for what is hidden or has nothing to show. */
function entryOf(tab: HomeTabModel): HomeEntry[] {
  if (tab.isHidden) return [];
  if (tab.tabType === TabType.banners) {
    const cards = (tab.banners ?? []).filter(({ clickActionType }) => clickActionType !== CardAction.hidden);
    return cards.length ? [{ kind: 'banners', tab, cards }] : [];
  }
  if (tab.tabType === TabType.inspiration) {
    return tab.inspires?.length ? [{ kind: 'inspiration', tab, cards: tab.inspires }] : [];
  }
  return tab.models.length ? [{ kind: 'section', tab }] : [];
}

import { AppEvent } from '../common/event-bus';
import { signal } from '../common/signals';
import { WorksTab } from '../data/codes';
import { track } from '../tracking/events';

/** What the home page shows. Any page may change it; the home page then has it when the user comes back. */
export const homeTabs = {
  /** 0 is home, 1 the user's works. */
  selected: signal(0),
  /** One of `WorksTab`. */
  works: signal<number>(WorksTab.savedPhotos),
  /** Grows whenever something leads to the user's clips, which then begin with the newest. */
  callsToClips: signal(0),
  /** The panel beside the page is open. */
  sideMenu: signal(false),
};

/** The user looks at a template elsewhere; the list that it came from moves it to the middle. */
export class IndexSyncScrollEvent extends AppEvent {
  constructor(
    /** The page with the list. */
    readonly target: 'home',
    /** The `tabId` of its section. */
    readonly groupId: string,
    /** Its place in the section. */
    readonly index: number,
  ) {
    super();
  }
}

/** Names the card of a template in the feed, by its section and its place there. */
export const feedCardName = (tabId: string, index: number): string => `${tabId} ${index}`;

export const findFeedCard = (tabId: string, index: number): HTMLElement | undefined =>
  document.querySelector<HTMLElement>(`[data-card="${CSS.escape(feedCardName(tabId, index))}"]`) ?? undefined;

/** The user comes back to the home page from pictures of their own. */
export class ReturnedHomeEvent extends AppEvent {
  /** The same template was drawn again and again, and nothing of it saved. */
  constructor(readonly repeatedTemplate: boolean) {
    super();
  }
}

export function selectHomeTab(index: number, worksTab?: number): void {
  if (worksTab !== undefined) homeTabs.works.value = worksTab;
  if (worksTab === WorksTab.aiWorks) homeTabs.callsToClips.value++;
  homeTabs.selected.value = index;
}

/** Selects a tab as the backend counts them, from 1; any other number changes nothing. */
export function selectHomeTabByNumber(number: number | undefined): void {
  if (number === 1 || number === 2) selectHomeTab(number - 1);
}

/** What the button with the three lines does, on both tabs. */
export function toggleSideMenu(): void {
  const { sideMenu } = homeTabs;
  sideMenu.value = !sideMenu.peek();
  if (sideMenu.peek()) track('NU_sidebar_show');
}

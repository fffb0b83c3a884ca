import { fireAppEvent } from '../../common/event-bus';
import { signal } from '../../common/signals';
import type { DrawModel } from '../../data/draw-model';
import type { HomeTabModel } from '../../data/home-config';
import { track } from '../../tracking/events';
import { fly } from '../../ui/flight';
import { findFeedCard, IndexSyncScrollEvent } from '../home-tabs';

/** One page: a template of a section of home. */
export interface PreviewEntry {
  section: HomeTabModel;
  /** Its place in the section. */
  index: number;
  template: DrawModel;
}

export const previewGroupEntries = (section: HomeTabModel): PreviewEntry[] =>
  section.models.map((template, index) => ({ section, index, template }));

const placeOf = (element: HTMLElement) => ({ element, fit: 'cover' }) as const;

/** What the user leafs through, and where. */
export class PresetPreview {
  readonly entries;
  readonly front;
  /** The cover of the page in front; none while that is scrolled away. */
  readonly cover: { current: HTMLDivElement | null } = { current: null };
  #last: HomeTabModel;
  #isOpen = false;
  #told: number;
  #isUsed = false;

  constructor(
    private readonly sections: readonly HomeTabModel[],
    start: HomeTabModel,
    index: number,
  ) {
    this.entries = signal<readonly PreviewEntry[]>(previewGroupEntries(start));
    this.front = signal(index);
    this.#last = start;
    this.#told = index;
  }

  /** The section that follows on the last page; those without templates are passed over. */
  get next(): HomeTabModel | undefined {
    return this.sections.slice(this.sections.indexOf(this.#last) + 1).find(({ models }) => models.length > 0);
  }

  add(section: HomeTabModel): void {
    this.#last = section;
    this.entries.value = [...this.entries.peek(), ...previewGroupEntries(section)];
  }

  /** The pages have come to rest: home moves on to the same card, so that the cover finds it there. */
  rest(): void {
    const entry = this.#entry();
    if (!entry || this.#told === this.front.peek()) return;
    this.#told = this.front.peek();
    track('AInewuser_previewpage_horizonslide');
    fireAppEvent(new IndexSyncScrollEvent('home', entry.section.tabId, entry.index));
  }

  use(): void {
    if (!this.#isUsed) track('previewpage_usepreset');
    this.#isUsed = true;
  }

  /** The cover comes from its card, once. */
  open(): void {
    const [card, { current: cover }] = [this.#card(), this.cover];
    if (!this.#isOpen && card && cover) void fly(placeOf(card), placeOf(cover), 400);
    this.#isOpen = true;
  }

  /** The cover goes back to its card. */
  async close(): Promise<void> {
    const { current: cover } = this.cover;
    this.rest();
    // Closed on the move, home still needs a moment to have the card.
    for (let frame = 0; frame < 6 && !this.#card(); frame++) await new Promise(requestAnimationFrame);
    const card = this.#card();
    if (card && cover) await fly(placeOf(cover), placeOf(card));
  }

  #entry = () => this.entries.peek()[this.front.peek()];

  #card(): HTMLElement | undefined {
    const entry = this.#entry();
    return entry && findFeedCard(entry.section.tabId, entry.index);
  }
}

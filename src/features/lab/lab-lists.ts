import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import { merged } from '../../common/once';
import { type ReadonlySignal, type Signal, signal } from '../../common/signals';
import type { DiyLabConfig } from '../../net/api/answers';
import { fetchDiyConfig } from '../../net/api/lists';
import type { Path } from '../../platform/files';

/** What a picture of the lab is made from. */
export interface LabChoice {
  photo: Path;
  styleId: string;
  themeId: string;
}

export type LabCard = DiyLabConfig['styles'][number];

/** The others keep their order. */
export function withFirst(cards: readonly LabCard[], id: string | undefined): LabCard[] {
  const first = cards.find((card) => card.id === id);
  return first ? [first, ...cards.filter((card) => card !== first)] : [...cards];
}

/** The styles and themes of the lab, and which are chosen; those from before come first. */
export class LabLists {
  readonly #content: Signal<LoadState<DiyLabConfig>> = signal<LoadState<DiyLabConfig>>(loading);
  readonly style: Signal<LabCard | undefined> = signal<LabCard | undefined>(undefined);
  readonly theme: Signal<LabCard | undefined> = signal<LabCard | undefined>(undefined);

  constructor(private readonly before: Partial<LabChoice> = {}) {}

  get content(): ReadonlySignal<LoadState<DiyLabConfig>> {
    return this.#content;
  }

  readonly load = merged(async () => {
    if (this.#content.peek().kind === 'loaded') return;
    this.#content.value = loading;
    try {
      const config = await fetchDiyConfig();
      const styles = withFirst(config.styles, this.before.styleId);
      const themes = withFirst(config.themes, this.before.themeId);
      this.style.value = styles[0];
      this.theme.value = themes[0];
      this.#content.value = loaded({ styles, themes });
    } catch (error) {
      appLogError('The lab has no styles and themes', error);
      this.#content.value = failed(error);
    }
  });
}

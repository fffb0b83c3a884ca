import { type Clock, systemClock } from '../../common/clock';
import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLog, appLogError, appLogWarning } from '../../common/logger';
import type { Off } from '../../common/scope';
import { type ReadonlySignal, signal } from '../../common/signals';
import type { DrawModel } from '../../data/draw-model';
import { describeHomeConfig, type HomeConfig, type HomeTabModel } from '../../data/home-config';
import type { connectivity } from '../../platform/connectivity';
import { fillTabs, type Templates, templatesOf } from './tabs';

/** What the catalogue needs from the rest of the app. */
export interface CatalogSources {
  config(signal: AbortSignal): Promise<HomeConfig>;
  templates(address: string, signal: AbortSignal): Promise<DrawModel[]>;
  /** Ids of templates that suit this user. */
  recommendedIds(): Promise<number[]>;
  /** The files that come with the app. */
  builtIn(): Promise<{ config: HomeConfig; templates: DrawModel[] }>;
  connectivity: typeof connectivity;
}

type TabLists = 'tabs' | 'aiPhotoTabs' | 'aiVideoTabs' | 'aiFilterTabs' | 'aiEditorTabs';

/** The home configuration, each of its tabs with its templates. */
export type HomeContent = Omit<HomeConfig, TabLists> & Record<TabLists, readonly HomeTabModel[]>;

/** How long a slow network may keep the user waiting for what the app has itself. */
const patience = 5000;

/** Everything that the app offers: the tabs of home and of the lists, and all templates. */
export class HomeCatalog {
  readonly #content = signal<LoadState<HomeContent>>(loading);
  readonly #recommended = signal<LoadState<readonly DrawModel[]>>(loading);
  #templates: Templates = new Map();
  #running: { done: Promise<void>; abort: AbortController } | undefined;
  #stopWaiting: Off = () => undefined;

  constructor(
    private readonly sources: CatalogSources,
    private readonly clock: Clock = systemClock,
  ) {}

  /** What pages show. It stays while something newer loads, and also when that fails. */
  get content(): ReadonlySignal<LoadState<HomeContent>> {
    return this.#content;
  }

  get recommended(): ReadonlySignal<LoadState<readonly DrawModel[]>> {
    return this.#recommended;
  }

  templateById(id: number | undefined): DrawModel | undefined {
    return id === undefined ? undefined : this.#templates.get(id);
  }

  /** Loads for the first time, and again at the next connection when there was none or the backend didn't answer. */
  start(): void {
    this.#stopWaiting = this.sources.connectivity.onChange((state) => {
      if (state !== 'none') void this.load({ force: true });
    });
    void this.load();
  }

  /** Ends when nothing newer is on its way. */
  settled = async (): Promise<void> => this.#running?.done;

  /** Joins a load that runs already, unless that one is to be replaced. It never rejects. */
  load({ force = false } = {}): Promise<void> {
    if (this.#running && !force) return this.#running.done;
    this.#running?.abort.abort();
    const abort = new AbortController();
    const done = this.#load(abort.signal).finally(() => {
      if (this.#running === run) this.#running = undefined;
    });
    const run = { done, abort };
    this.#running = run;
    return done;
  }

  async #load(signal: AbortSignal): Promise<void> {
    if (this.#content.peek().kind === 'failed') this.#content.value = loading;
    const stopTimer = this.clock.after(patience, () => void this.#showBuiltIn(signal).catch(() => undefined));
    try {
      const isConnected = (await this.sources.connectivity.current()) !== 'none';
      const config = await this.sources.config(signal);
      const templates = await this.sources.templates(config.modelUrl, signal);
      if (signal.aborted) return;
      this.#publish(config, templates);
      if (isConnected) this.#stopWaiting();
    } catch (failure) {
      if (signal.aborted) return;
      appLogWarning('The home configuration was not loaded', failure);
      await this.#showBuiltIn(signal).catch((error) => {
        appLogError('The built-in home configuration is of no use', error);
        if (!signal.aborted) this.#content.value = failed(error);
      });
    } finally {
      stopTimer();
    }
    void this.#loadRecommended(signal);
  }

  async #loadRecommended(signal: AbortSignal): Promise<void> {
    const ids = await this.sources.recommendedIds().catch(() => []);
    if (!signal.aborted) this.#recommended.value = loaded(templatesOf(ids, this.#templates));
  }

  /** Fills an empty catalogue with what comes with the app. */
  async #showBuiltIn(signal: AbortSignal): Promise<void> {
    const isNeeded = () => !signal.aborted && this.#content.peek().kind !== 'loaded';
    if (!isNeeded()) return;
    const { config, templates } = await this.sources.builtIn();
    if (isNeeded()) this.#publish(config, templates);
  }

  #publish(config: HomeConfig, list: readonly DrawModel[]): void {
    appLog(describeHomeConfig(config));
    const templates = new Map(list.map((template) => [template.id, template]));
    const content = {
      ...config,
      // The tools have a place of their own on the home page.
      tabs: fillTabs(config.tabs, templates).filter(({ name }) => name !== 'Tools'),
      aiPhotoTabs: fillTabs(config.aiPhotoTabs, templates),
      aiVideoTabs: fillTabs(config.aiVideoTabs, templates),
      aiFilterTabs: fillTabs(config.aiFilterTabs, templates),
      aiEditorTabs: fillTabs(config.aiEditorTabs, templates),
    };
    // A template opened by its id looks as it does in the last tab that has it.
    const { tabs, aiPhotoTabs, aiVideoTabs, aiFilterTabs, aiEditorTabs } = content;
    for (const tab of [tabs, aiPhotoTabs, aiVideoTabs, aiFilterTabs, aiEditorTabs].flat()) {
      for (const template of tab.models) templates.set(template.id, template);
    }
    this.#templates = templates;
    this.#content.value = loaded(content);
  }
}

import { appLogWarning } from '../../../common/logger';
import { batch, computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { ModelType } from '../../../data/codes';
import type { DrawModel } from '../../../data/draw-model';
import type { PhotoDrawValues, ResultTaskType } from '../../../data/photo-draw';
import type { DrawProcessResponse } from '../../../net/api/answers';
import type { Path } from '../../../platform/files';
import type { DrawInput, DrawNews, DrawServices, DrawState } from '../../jobs';
import { pollRules } from '../../jobs';
import { type DrawFacts, ResultDraw } from './draw';
import { ResultEntry } from './entry';
import type { PictureFile } from './picture-file';

/** What the results need from the rest of the app. */
export interface ResultServices {
  draws: Omit<DrawServices, 'fetchAhead'>;
  /** Asks for the pictures of what is uploaded. */
  request(facts: DrawFacts, keys: DrawKeys, signal: AbortSignal): Promise<DrawProcessResponse>;
  /** Brings a picture to the device and makes what is shown of it. */
  fetch(url: string, template: DrawModel, signal: AbortSignal): Promise<PictureFile>;
  /** The user starts a draw; one that is only tried again isn't told. */
  begin(draw: ResultDraw): void;
  /** Analytics, which hears of everything before the page does. */
  hear(news: DrawNews, draw: ResultDraw): void;
  /** Tells the user why a draw has failed. */
  tellFailure(error: unknown, draw: ResultDraw): void;
  /** More than three draws would only wait for each other. */
  refuse(): void;
  removeFile(file: PictureFile): void;
}

/** Of the photo, and of the mask where one was painted. */
export type DrawKeys = DrawState['keys'];

export interface StartOptions {
  taskType: ResultTaskType;
  /** Of what is uploaded already. */
  keys?: DrawKeys;
  lastDrawId?: string | undefined;
  /** How many pictures, where that isn't the template's own number. */
  count?: number;
}

const mostDraws = 3;
const singleTypes: readonly number[] = [
  ModelType.freeCrop,
  ModelType.couple,
  ModelType.minime,
  ModelType.diyLab,
  ModelType.aiPhoto,
];

/** How many pictures one draw of the template brings. */
const countOf = ({ modelType, generateCount }: DrawModel, taskType: ResultTaskType): number =>
  taskType === 'moreStyle' || singleTypes.includes(modelType) ? 1 : Math.max(1, generateCount);

/** All pictures that were asked for on one page, in the order in which they stand there. */
export class PhotoResults {
  readonly #services: ResultServices;
  readonly #entries: Signal<readonly ResultEntry[]> = signal<readonly ResultEntry[]>([]);
  readonly #selected: Signal<ResultEntry | undefined> = signal<ResultEntry | undefined>(undefined);
  readonly #end = new AbortController();
  /** No draw runs and every picture has come to its end. */
  readonly isFinished: ReadonlySignal<boolean>;

  constructor(services: ResultServices) {
    this.#services = services;
    this.isFinished = computed(() =>
      this.#entries.value.every(
        ({ draw, view }) => draw.value.isOver.value && !['drawing', 'arriving'].includes(view.value.kind),
      ),
    );
  }

  get entries(): ReadonlySignal<readonly ResultEntry[]> {
    return this.#entries;
  }

  /** The picture in front. */
  get selected(): ReadonlySignal<ResultEntry | undefined> {
    return this.#selected;
  }

  /** Aborts when the page has gone. */
  get signal(): AbortSignal {
    return this.#end.signal;
  }

  select(entry: ResultEntry | undefined): void {
    if (entry && this.#entries.peek().includes(entry)) this.#selected.value = entry;
  }

  /** Draws, and shows where the pictures will be. Gives false when too many draws run already. */
  start(values: PhotoDrawValues, { taskType, keys = {}, lastDrawId, count }: StartOptions): boolean {
    if (!this.#hasRoom()) return false;
    const number = count ?? countOf(values.template, taskType);
    const draw = this.#draw({ values, taskType, count: number, lastDrawId }, keys);
    const entries = Array.from({ length: number }, (_, place) => new ResultEntry(draw, place));
    this.add(entries);
    this.#services.begin(draw);
    return true;
  }

  /** Puts entries after one that is there, or at the end, and shows the first of them. */
  add(entries: readonly ResultEntry[], after?: ResultEntry): void {
    const known = this.#entries.peek();
    const place = after ? known.indexOf(after) + 1 : known.length;
    batch(() => {
      this.#entries.value = [...known.slice(0, place), ...entries, ...known.slice(place)];
      this.select(entries[0]);
    });
  }

  /** Takes an entry out, such as a copy that couldn't be made. */
  remove(entry: ResultEntry): void {
    const known = this.#entries.peek();
    const next = known.filter((other) => other !== entry);
    batch(() => {
      this.#entries.value = next;
      if (this.#selected.peek() === entry) this.select(entry.original ?? next[Math.max(0, known.indexOf(entry) - 1)]);
    });
    this.#forget(entry);
  }

  /** Draws again what a failed draw has left open; what it has brought stays. */
  retry({ draw: { value: failed } }: ResultEntry): void {
    const open = this.#entries
      .peek()
      .filter(({ draw, view }) => draw.peek() === failed && view.peek().kind === 'failed')
      .filter(({ picture }) => !picture);
    if (!open.length || !this.#hasRoom()) return;
    const { values, taskType, id } = failed;
    const draw = this.#draw({ values, taskType, count: open.length, lastDrawId: id }, failed.state.peek().keys);
    batch(() => {
      for (const [place, entry] of open.entries()) entry.moveTo(draw, place);
    });
  }

  /** Fetches a picture again that hasn't arrived. */
  reload(entry: ResultEntry): void {
    const url = entry.picture?.url;
    if (url !== undefined) void this.bring(entry, url);
  }

  /** Ends all draws of the page and removes what was made for it. */
  dispose(): void {
    this.#end.abort();
    for (const entry of this.#entries.peek()) {
      entry.draw.peek().job.cancel();
      this.#forget(entry);
    }
  }

  #forget({ file }: ResultEntry): void {
    const state = file.peek();
    if (state.kind === 'ready') this.#services.removeFile(state.file);
  }

  /** Brings a picture to the device, as soon as it is drawn: it may have to wait until it is shown. */
  async bring(entry: ResultEntry, url: string): Promise<void> {
    const { kind } = entry.file.peek();
    if (kind === 'loading' || kind === 'ready') return;
    entry.file.value = { kind: 'loading' };
    try {
      const file = await this.#services.fetch(url, entry.draw.peek().values.template, this.signal);
      if (this.signal.aborted || !this.#entries.peek().includes(entry)) this.#services.removeFile(file);
      else entry.file.value = { kind: 'ready', file };
    } catch (error) {
      if (this.signal.aborted) return;
      appLogWarning('A picture did not arrive', error);
      entry.file.value = { kind: 'failed', error };
    }
  }

  #hasRoom(): boolean {
    const running = this.#entries.peek().filter(({ draw, original }) => !original && !draw.peek().isOver.peek());
    const hasRoom = new Set(running.map(({ draw }) => draw.peek())).size < mostDraws;
    if (!hasRoom) this.#services.refuse();
    return hasRoom;
  }

  #draw(facts: DrawFacts, known: DrawKeys): ResultDraw {
    const { photo, paint } = facts.values;
    const input = (path: Path, key: string | undefined): DrawInput => (key === undefined ? { path } : { key });
    const order = {
      inputs: { photo: input(photo, known.photo), ...(paint && { mask: input(paint.mask, known.mask) }) },
      request: (keys: DrawKeys, signal: AbortSignal) => this.#services.request(facts, keys, signal),
      rules: pollRules.photoDraw,
      ad: { scene: 'DRAW', taskType: facts.taskType } as const,
    };
    const fetchAhead: DrawServices['fetchAhead'] = async (url, _, place) => {
      const entry = this.#entriesOf(draw).find((each) => each.place.peek() === place);
      if (entry) await this.bring(entry, url);
    };
    const services = { ...this.#services.draws, fetchAhead };
    const draw: ResultDraw = new ResultDraw(facts, order, services, (...args) => this.#hear(...args));
    return draw;
  }

  #entriesOf(draw: ResultDraw): ResultEntry[] {
    return this.#entries.peek().filter((entry) => entry.draw.peek() === draw);
  }

  #hear(news: DrawNews, draw: ResultDraw): void {
    this.#services.hear(news, draw);
    if (news.kind === 'failed') this.#services.tellFailure(news.error, draw);
    // What has failed to come ahead gets a second chance, once the draw's own state has changed.
    if (news.kind === 'pictures') {
      queueMicrotask(() => {
        for (const entry of this.#entriesOf(draw)) this.reload(entry);
      });
    }
  }
}

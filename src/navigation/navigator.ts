import type { ReactNode } from 'react';
import { AppEvent, fireAppEvent } from '../common/event-bus';
import { appLogError } from '../common/logger';
import { Scope } from '../common/scope';
import { signal } from '../common/signals';
import {
  type AnyRoute,
  locationOf,
  type PageProps,
  pathOf,
  type Query,
  type QueryInput,
  type Route,
  readQuery,
} from './route';

type Content =
  | { readonly kind: 'page'; readonly route: AnyRoute; readonly props: PageProps<AnyRoute> }
  | { readonly kind: 'popup'; readonly view: ReactNode; readonly duration: number };

/** One open layer of the app: a page, or a popup (dialog, sheet, overlay). */
export interface Layer {
  readonly key: number;
  readonly content: Content;
  /** The route's path; "" for a popup that has no name. */
  readonly name: string;
  /** Releases the layer's state objects once it has left the screen. */
  readonly scope: Scope;
  /** Asked on the system's back; false keeps the layer. */
  mayLeave?: (() => boolean | Promise<boolean>) | undefined;
  /** Closes what a page has opened in itself, such as a menu. */
  closeOwn?: (() => void) | undefined;
  readonly settle: (result: unknown) => void;
  /** Closes this layer, wherever it stands; does nothing when it is closed already. */
  readonly close: (result?: unknown) => void;
}

/** A page or popup was opened or closed on top of another one. */
export class NavigatorEvent extends AppEvent {
  constructor(
    readonly type: 'push' | 'pop',
    readonly currentRoute: string,
    readonly previousRoute: string,
  ) {
    super();
  }

  override toString(): string {
    const { type, currentRoute, previousRoute } = this;
    return `NavigatorEvent{type: ${type}, currentRoute: ${currentRoute}, previousRoute: ${previousRoute}}`;
  }
}

type Arguments<Q extends Query, Extra> = undefined extends Extra
  ? Partial<QueryInput<Q>> extends QueryInput<Q>
    ? [values?: QueryInput<Q>, extra?: Extra]
    : [values: QueryInput<Q>, extra?: Extra]
  : [values: QueryInput<Q>, extra: Extra];

interface PopupOptions {
  name?: string;
  /** Milliseconds to enter and to leave. */
  duration?: number;
}

/** The stack of open layers. It knows neither the browser nor how layers are drawn. */
export class Navigator {
  readonly layers = signal<readonly Layer[]>([]);
  #nextKey = 0;

  /** The first route is where a location leads that can't be opened. */
  constructor(private readonly routes: readonly [AnyRoute, ...AnyRoute[]]) {}

  get top(): Layer | undefined {
    return this.layers.peek().at(-1);
  }

  get currentRouteName(): string {
    return this.top?.name ?? '';
  }

  /** Opens a page on top; the promise gives the page's result, or nothing when the user just left it. */
  push<Q extends Query, Extra, Result>(
    route: Route<Q, Extra, Result>,
    ...[values = {} as QueryInput<Q>, extra]: Arguments<Q, Extra>
  ): Promise<Result | undefined> {
    return this.#openPage(route, locationOf(route, values), extra);
  }

  /** Replaces the whole stack. */
  go<Q extends Query, Extra, Result>(route: Route<Q, Extra, Result>, ...args: Arguments<Q, Extra>): void {
    const old = this.layers.peek();
    void this.push(route, ...args);
    this.#remove(old, 'remove');
  }

  /** Opens a location that came as a text; one that doesn't work leads to the first route, with a line in the log. */
  async pushLocation(location: string, extra?: unknown): Promise<unknown> {
    try {
      const route = this.routes.find(({ path }) => path === pathOf(location));
      if (!route) throw new Error('There is no such page.');
      if (route.needsExtra && extra === undefined) throw new Error('The page needs an argument that is missing.');
      return await this.#openPage(route, location, extra);
    } catch (error) {
      appLogError(`Can't open ${location}`, error);
      this.go(this.routes[0]);
      return undefined;
    }
  }

  /** Shows a popup above everything; the promise gives the value that it was closed with. */
  show<Result>(
    draw: (close: (result?: Result) => void) => ReactNode,
    { name = '', duration = 200 }: PopupOptions = {},
  ): Promise<Result | undefined> {
    return this.#open<Result>(name, (close) => ({ kind: 'popup', view: draw(close), duration }));
  }

  pop(result?: unknown): void {
    if (this.top) this.close(this.top, result);
  }

  /**
   * Closes one layer, wherever it stands; does nothing when it is closed already.
   * The last page can't leave the screen empty: it makes way for the first route's.
   */
  close(layer: Layer, result?: unknown): void {
    const open = this.layers.peek();
    if (!open.includes(layer)) return;
    const { content } = layer;
    if (content.kind === 'popup' || open.some((other) => other !== layer && other.content.kind === 'page')) {
      this.#remove([layer], layer === this.top ? 'pop' : 'remove', result);
    } else if (content.route !== this.routes[0]) this.go(this.routes[0]);
  }

  /** Goes back to the page that a location names; without such a page it goes back once. */
  popUntil(location: string): void {
    const index = this.layers.peek().findLastIndex(({ name }) => name === pathOf(location));
    if (index < 0) this.pop();
    else while (this.layers.peek().length > index + 1) this.pop();
  }

  /** The system's back key or gesture. Gives false when nothing is left to close. */
  async back(): Promise<boolean> {
    const { top } = this;
    if (!top) return false;
    if (top.mayLeave && !(await top.mayLeave())) return true;
    // While it was asked, another page may have taken its place.
    if (this.top === top && this.layers.peek().length === 1) return false;
    this.close(top);
    return true;
  }

  #openPage<Result>(route: AnyRoute, location: string, extra: unknown): Promise<Result | undefined> {
    const query = readQuery(route, location);
    return this.#open<Result>(route.path, (close) => ({ kind: 'page', route, props: { query, extra, close } }));
  }

  #open<Result>(name: string, contentOf: (close: (result?: Result) => void) => Content): Promise<Result | undefined> {
    return new Promise((resolve) => {
      const previous = this.currentRouteName;
      const close = (result?: unknown) => this.close(layer, result);
      const layer: Layer = {
        key: this.#nextKey++,
        name,
        content: contentOf(close),
        scope: new Scope(),
        close,
        settle: (result) => resolve(result as Result | undefined),
      };
      this.layers.value = [...this.layers.peek(), layer];
      fireAppEvent(new NavigatorEvent('push', name, previous));
    });
  }

  #remove(gone: readonly Layer[], type: 'pop' | 'remove', result?: unknown): void {
    this.layers.value = this.layers.peek().filter((layer) => !gone.includes(layer));
    for (const layer of gone.toReversed()) {
      layer.settle(result);
      if (type === 'pop') fireAppEvent(new NavigatorEvent('pop', layer.name, this.currentRouteName));
    }
  }
}

import { type ComponentType, lazy } from 'react';
import type { AnyRoute, Page } from './route';

// biome-ignore lint/suspicious/noExplicitAny: every page takes the props of its own route
type AnyPage = ComponentType<any>;
export type PageTable = ReadonlyMap<AnyRoute, AnyPage>;

/** One entry of a page table; checks that the page fits its route. */
export function page<R extends AnyRoute>(route: R, view: Page<R>): [AnyRoute, AnyPage] {
  return [route, view];
}

/** A page whose code loads when it is first opened. */
export function lazyPage<R extends AnyRoute>(route: R, load: () => Promise<Page<R>>): [AnyRoute, AnyPage] {
  return page(route, lazy(async () => ({ default: await load() })) as Page<R>);
}

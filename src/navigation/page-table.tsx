import { type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { once } from '../common/once';
import type { AnyRoute, Page } from './route';

// biome-ignore lint/suspicious/noExplicitAny: every page takes the props of its own route
type AnyPage = ComponentType<any> & { preload?: () => Promise<void> };
export type PageTable = ReadonlyMap<AnyRoute, AnyPage>;

/** One entry of a page table; checks that the page fits its route. */
export function page<R extends AnyRoute>(route: R, view: Page<R>): [AnyRoute, AnyPage] {
  return [route, view];
}

interface Code {
  view?: AnyPage;
  load: () => Promise<void>;
}

/** React's own `lazy` would keep a page empty for 300 ms, however fast its code comes. */
function LazyPage({ code, props }: { code: Code; props: object }): ReactNode {
  const [View, setView] = useState(() => code.view);
  useEffect(() => {
    const fail = (error: unknown) =>
      setView(() => {
        throw error;
      });
    code.load().then(() => setView(() => code.view), fail);
  }, [code]);
  return View && <View {...props} />;
}

type LazyView<Props> = ComponentType<Props> & { preload: () => Promise<void> };

/** A view whose code loads when it is first shown, or before with its `preload`. */
export function lazyView<Props extends object>(load: () => Promise<ComponentType<Props>>): LazyView<Props> {
  const code: Code = {
    load: once(async () => {
      code.view = await load();
    }),
  };
  return Object.assign((props: Props) => <LazyPage code={code} props={props} />, { preload: code.load });
}

/** A page whose code loads when it is first opened, or before with `preloadPage`. */
export const lazyPage = <R extends AnyRoute>(route: R, load: () => Promise<Page<R>>): [AnyRoute, AnyPage] => [
  route,
  lazyView(load),
];

/** Brings a page's code while there is time. A failure shows when the page is opened. */
export function preloadPage(pages: PageTable, route: AnyRoute): void {
  pages
    .get(route)
    ?.preload?.()
    .catch(() => undefined);
}

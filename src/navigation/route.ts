import type { ComponentType } from 'react';
import type { QueryType } from './query';

export type Query = Record<string, QueryType<unknown>>;
type ValuesOf<Q extends Query> = { [K in keyof Q]: Q[K] extends QueryType<infer T> ? T : never };
type OptionalKeys<Q extends Query> = { [K in keyof Q]: Q[K] extends { isOptional: true } ? K : never }[keyof Q];

/** What a caller passes: optional parameters may be left out. */
export type QueryInput<Q extends Query> = Omit<ValuesOf<Q>, OptionalKeys<Q>> &
  Partial<Pick<ValuesOf<Q>, OptionalKeys<Q>>>;

/** Names a page with its typed query parameters, its in-memory argument and its result. */
export interface Route<Q extends Query = Query, Extra = unknown, Result = unknown> {
  readonly path: string;
  readonly query: Q;
  /** The page can't open without its in-memory argument. */
  readonly needsExtra: boolean;
  /** Never set: it only carries the two types. */
  readonly types?: { extra: Extra; result: Result };
}

// biome-ignore lint/suspicious/noExplicitAny: any route, whatever its types
export type AnyRoute = Route<any, any, any>;

export interface PageProps<R extends AnyRoute> {
  query: ValuesOf<R['query']>;
  extra: NonNullable<R['types']>['extra'];
  /** Closes this page and hands the result to the caller of `push`. */
  close: (result?: NonNullable<R['types']>['result']) => void;
}
export type Page<R extends AnyRoute> = ComponentType<PageProps<R>>;

/** A page that opens with nothing but its address: `route('/search')`. */
export const route = <Q extends Query = Record<never, never>, Result = undefined>(
  path: string,
  query = {} as Q,
): Route<Q, undefined, Result> => ({ path, query, needsExtra: false });

/** A page that needs an object in memory: `routeWith<PrepareArgs>()('/prepare')`. */
export const routeWith =
  <Extra, Result = undefined>() =>
  <Q extends Query = Record<never, never>>(path: string, query = {} as Q): Route<Q, Extra, Result> => ({
    path,
    query,
    needsExtra: true,
  });

/** A page that takes an object in memory when there is one. */
export const routeMayHave =
  <Extra, Result = undefined>() =>
  <Q extends Query = Record<never, never>>(path: string, query = {} as Q): Route<Q, Extra | undefined, Result> => ({
    path,
    query,
    needsExtra: false,
  });

/** A path with its parameters, as a text. */
export function buildLocation(path: string, parameters: Record<string, string>): string {
  const search = new URLSearchParams(parameters);
  return search.size ? `${path}?${search}` : path;
}

export const pathOf = (location: string): string => location.split('?')[0] ?? location;

export function locationOf<Q extends Query>(target: Route<Q>, values: QueryInput<Q>): string {
  const written = Object.entries(target.query).map(([name, type]) => [
    name,
    type.write(values[name as keyof QueryInput<Q>]),
  ]);
  return buildLocation(target.path, Object.fromEntries(written.filter(([, value]) => value !== undefined)));
}

export function readQuery<Q extends Query>(target: Route<Q>, location: string): ValuesOf<Q> {
  const search = new URLSearchParams(location.slice(pathOf(location).length));
  const values = Object.entries(target.query).map(([name, type]) => [
    name,
    type.read(search.get(name) ?? undefined, name),
  ]);
  return Object.fromEntries(values);
}

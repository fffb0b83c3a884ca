/** What a page knows of something that is fetched. */
export type LoadState<T> =
  | { readonly kind: 'loading' }
  | { readonly kind: 'loaded'; readonly value: T }
  | { readonly kind: 'failed'; readonly error: unknown };

export const loading = { kind: 'loading' } as const;
export const loaded = <T>(value: T): LoadState<T> => ({ kind: 'loaded', value });
export const failed = (error: unknown): LoadState<never> => ({ kind: 'failed', error });

/** What has been fetched, if it is there. */
export const loadedValue = <T>(state: LoadState<T>): T | undefined =>
  state.kind === 'loaded' ? state.value : undefined;

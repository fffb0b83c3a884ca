/** Runs an asynchronous job once for all its callers. After a failure the next call tries again. */
export function once<T>(run: () => Promise<T>): () => Promise<T> {
  let shared: Promise<T> | undefined;
  return () => {
    shared ??= run().catch((error) => {
      shared = undefined;
      throw error;
    });
    return shared;
  };
}

/** Runs an asynchronous job never twice at a time: the calls that come before a run begins share that run. */
export function merged<Args extends unknown[], T>(run: (...args: Args) => Promise<T>): (...args: Args) => Promise<T> {
  let last: Promise<unknown> = Promise.resolve();
  let next: Promise<T> | undefined;
  return (...args) => {
    next ??= last.then(() => {
      next = undefined;
      return run(...args);
    });
    last = next.catch(() => undefined);
    return next;
  };
}

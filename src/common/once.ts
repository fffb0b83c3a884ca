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

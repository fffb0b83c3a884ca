let last = 0;

/** Milliseconds since the epoch, but never the same twice: for ids and for the names of files. */
export function uniqueTime(): number {
  last = Math.max(Date.now(), last + 1);
  return last;
}

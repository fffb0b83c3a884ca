import { buildSetting } from './build-settings';

export interface JournalEntry {
  at: number;
  service: string;
  call: string;
  args: unknown[];
}

/** Only the local backend has a use for the notes. */
const isKept = !buildSetting('API_URL');

const waiting: JournalEntry[] = [];
let timer: ReturnType<typeof setTimeout> | undefined;

/** Notes a call to a service that a browser doesn't have. The local backend keeps the notes, in the order of the calls. */
export function record(service: string, call: string, ...args: unknown[]): void {
  if (!isKept) return;
  waiting.push({ at: Date.now(), service, call, args });
  timer ??= setTimeout(flush, 100);
}

function flush(): void {
  clearTimeout(timer);
  timer = undefined;
  // What one beacon can carry is limited, so a long list leaves in pieces.
  while (waiting.length) {
    const piece = JSON.stringify(waiting.splice(0, 100));
    if (!navigator.sendBeacon?.('/__control/journal', piece)) {
      void fetch('/__control/journal', { method: 'POST', body: piece }).catch(() => undefined);
    }
  }
}

if (typeof document !== 'undefined') {
  addEventListener('pagehide', flush);
  document.addEventListener('visibilitychange', () => document.visibilityState === 'hidden' && flush());
}

import { digests } from '../../platform/digests';
import { download } from '../../platform/downloader';
import { files, type Path } from '../../platform/files';
import { cancelled } from '../../platform/http';

/** Names the ending of a file whose address has none. */
export type DownloadKind = 'image' | 'video' | 'other';
const endings = { image: '.jpg', video: '.mp4', other: '.bytes' } as const;

type Progress = (received: number, total: number) => void;

interface DownloadOptions {
  signal?: AbortSignal | undefined;
  /** The total is -1 when the server doesn't tell it. */
  onProgress?: Progress | undefined;
  /** Fetches a file that is there already once more; the old one stays until the new one is whole. */
  isAnew?: boolean;
}

interface Transfer {
  readonly done: Promise<void>;
  readonly end: AbortController;
  /** One for everybody who waits for the file. */
  readonly watchers: Set<Progress>;
}

/** The name under which a file from the network is kept; an address always gives the same one. */
export async function cacheFileName(url: string, kind: DownloadKind): Promise<string> {
  const [, ending = endings[kind]] = /[^/](\.[\w-]{1,4})$/.exec(new URL(url).pathname) ?? [];
  return `${await digests.digest('sha256', url)}${ending}`;
}

/** Brings files to the device: each once, however many ask for it, and none that is there already. */
class DownloadManager {
  readonly #running = new Map<Path, Transfer>();

  /**
   * Gives the file's path once it is whole. Fails with an `HttpFailure`, whose `answer` has the status and the text
   * of a refusal. The transfer ends early when nobody waits for it any more.
   */
  async download(url: string, kind: DownloadKind, folder: Path, options: DownloadOptions = {}): Promise<Path> {
    const { signal, onProgress, isAnew = false } = options;
    const path = `${folder}/${await cacheFileName(url, kind)}`;
    if (signal?.aborted) throw cancelled(signal);
    const running = this.#running.get(path);
    const { done, end, watchers } = running?.end.signal.aborted === false ? running : this.#start(url, path, isAnew);
    const watch: Progress = (received, total) => onProgress?.(received, total);
    watchers.add(watch);
    try {
      await new Promise<void>((resolve, reject) => {
        signal?.addEventListener('abort', () => reject(cancelled(signal)), { signal: end.signal });
        done.then(resolve, reject);
      });
      return path;
    } finally {
      watchers.delete(watch);
      if (!watchers.size) end.abort();
    }
  }

  #start(url: string, path: Path, isAnew: boolean): Transfer {
    const end = new AbortController();
    const watchers = new Set<Progress>();
    const tell: Progress = (received, total) => {
      for (const watch of watchers) watch(received, total);
    };
    const done = bring(url, path, { signal: end.signal, onProgress: tell, isAnew }).finally(() => {
      if (this.#running.get(path) === transfer) this.#running.delete(path);
    });
    const transfer = { done, end, watchers };
    this.#running.set(path, transfer);
    return transfer;
  }
}

async function bring(url: string, path: Path, { isAnew, ...options }: DownloadOptions): Promise<void> {
  if (isAnew || !(await files.exists(path))) return download(url, path, options);
  const size = await files.size(path);
  options.onProgress?.(size, size);
}

export const downloadManager = new DownloadManager();

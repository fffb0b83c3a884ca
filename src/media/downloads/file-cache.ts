import { type Clock, systemClock } from '../../common/clock';
import { day } from '../../common/days';
import { appLogWarning } from '../../common/logger';
import { once } from '../../common/once';
import { temporaryDirectory } from '../../data/directories';
import { files, type Path } from '../../platform/files';
import { HttpFailure } from '../../platform/http';
import { type DownloadKind, downloadManager } from './download-manager';

interface Limits {
  capacity?: number;
  clock?: Clock;
}

/** Files from the network that may be fetched again: those used last, none older than 30 days. */
export class FileCache {
  readonly #capacity: number;
  readonly #clock: Clock;
  /** The one that wasn't used for the longest time comes first. */
  readonly #kept = once(() => this.#takeStock());

  constructor(
    private readonly name: string,
    private readonly kind: DownloadKind,
    { capacity = 200, clock = systemClock }: Limits = {},
  ) {
    this.#capacity = capacity;
    this.#clock = clock;
  }

  async get(url: string, signal?: AbortSignal): Promise<Path> {
    const kept = await this.#kept();
    const path = await downloadManager.download(url, this.kind, this.#folder, { signal });
    kept.delete(path);
    kept.add(path);
    const [oldest] = kept;
    if (kept.size > this.#capacity && oldest !== undefined) {
      kept.delete(oldest);
      await files.remove(oldest).catch(() => undefined);
    }
    return path;
  }

  get #folder(): Path {
    return `${temporaryDirectory()}/${this.name}`;
  }

  /** Finds what earlier runs have left, and removes what is too old. */
  async #takeStock(): Promise<Set<Path>> {
    const names = (await files.list(this.#folder)).map(({ name }) => `${this.#folder}/${name}`);
    const found = await Promise.all(
      names.map(async (path) => ({ path, writtenAt: (await files.open(path)).lastModified })),
    );
    const isOld = ({ writtenAt }: { writtenAt: number }) => this.#clock.now() - writtenAt > 30 * day;
    await Promise.all(found.filter(isOld).map(({ path }) => files.remove(path)));
    const fresh = found.filter((file) => !isOld(file)).sort((a, b) => a.writtenAt - b.writtenAt);
    return new Set(fresh.map(({ path }) => path));
  }
}

const clips = new FileCache('cached_video_data', 'video');

/** The path of a clip's file on the device; its address when there is no place for the file. */
export async function cachedVideoPath(address: string, signal?: AbortSignal): Promise<string> {
  try {
    return await clips.get(address, signal);
  } catch (error) {
    if (error instanceof HttpFailure) throw error;
    appLogWarning('A clip could not be kept', error);
    return address;
  }
}

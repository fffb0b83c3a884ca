import { type Clock, systemClock } from '../../common/clock';
import { appLogWarning } from '../../common/logger';
import type { Off } from '../../common/scope';
import { locales } from '../../platform/locale';
import { track } from '../../tracking/events';
import { deleteSearchRecord, querySearchRecords, type SearchRecord } from './search-records';

interface Needs {
  records(): Promise<SearchRecord[]>;
  send(record: SearchRecord): void;
  remove(id: number): Promise<void>;
}

const pause = 60_000;

/** Tells analytics what was searched, a while later and all at once. */
export class SearchRecordUploader {
  #stop: Off | undefined;
  #running: Promise<void> | undefined;

  constructor(
    private readonly needs: Needs,
    private readonly clock: Clock = systemClock,
  ) {}

  /** Sends what is left from earlier; joins a run that is under way. */
  sendNow(): Promise<void> {
    this.#running ??= this.#send().finally(() => {
      this.#running = undefined;
    });
    return this.#running;
  }

  /** Sends every minute from now on, until there is nothing left. */
  start(): void {
    this.#stop ??= this.clock.every(pause, () => {
      this.sendNow().catch((error) => appLogWarning('The searches were not reported', error));
    });
  }

  async #send(): Promise<void> {
    const records = await this.needs.records();
    if (!records.length) {
      this.#stop?.();
      this.#stop = undefined;
    }
    for (const record of records) {
      this.needs.send(record);
      await this.needs.remove(record.id);
    }
  }
}

function logSearchInfo({ keyword, createdAt, timestamp }: SearchRecord): void {
  const [locale] = locales.preferred();
  track('search_info', {
    keyword,
    search_time: createdAt,
    timestamp,
    // The account has always had the script here, where a language names one.
    country: locale?.script ?? locale?.country,
    language: locale?.language,
  });
}

export const searchRecordUploader = new SearchRecordUploader({
  records: querySearchRecords,
  send: logSearchInfo,
  remove: deleteSearchRecord,
});

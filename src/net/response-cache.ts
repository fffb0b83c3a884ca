import { systemClock } from '../common/clock';
import { appLogWarning } from '../common/logger';
import { int, json, record, required } from '../common/record';
import { digests } from '../platform/digests';
import { files } from '../platform/files';
import type { HttpFailure } from '../platform/http';

export interface CacheRule {
  /** `refresh` always asks the network and keeps the answer for its failures; `cache` asks what is kept first. */
  mode: 'refresh' | 'cache';
  /** How long an answer may be used after it was stored, in milliseconds. */
  maxAge?: number;
  /** Goes by the age alone, whatever the answer's headers say. */
  force?: boolean;
}

interface Answer<T> {
  content: unknown;
  value: T;
  headers: Headers;
}

const entry = record({
  storedAt: required('stored_at', int),
  freshFor: required('fresh_for', int),
  answer: required('answer', json),
});

async function pathOf(address: string): Promise<string> {
  return `${await files.temporaryDir()}/.answers/${await digests.digest('sha1', address)}`;
}

const rulesOf = (headers: Headers) => headers.get('cache-control') ?? '';

/** How long the headers let an answer stand without asking anew, in milliseconds. */
function freshness(headers: Headers): number {
  const rules = rulesOf(headers);
  if (rules.includes('no-cache')) return 0;
  const maxAge = /max-age=(\d+)/.exec(rules)?.[1];
  if (maxAge !== undefined) return Number(maxAge) * 1000;
  return Math.max(0, Date.parse(headers.get('expires') ?? '') - systemClock.now() || 0);
}

/** Gives an answer from the network or from the store, as the rule says. Only answers that could be read are stored. */
export async function throughCache<T>(
  address: string,
  { mode, maxAge = Number.POSITIVE_INFINITY, force = false }: CacheRule,
  read: (answer: unknown) => T,
  ask: () => Promise<Answer<T>>,
): Promise<T> {
  const path = await pathOf(address);

  async function kept(onlyFresh: boolean): Promise<{ value: T } | undefined> {
    try {
      if (!(await files.exists(path))) return undefined;
      const { storedAt, freshFor, answer } = entry.read(JSON.parse(await files.readText(path)));
      // Where the clock was set back, nobody knows how old it is.
      const age = Math.abs(systemClock.now() - storedAt);
      return age > maxAge || (onlyFresh && age >= freshFor) ? undefined : { value: read(answer) };
    } catch (error) {
      appLogWarning(`The stored answer of ${address} can't be used`, error);
      return undefined;
    }
  }

  if (mode === 'cache') {
    const found = await kept(!force);
    if (found) return found.value;
  }
  try {
    const { content: answer, value, headers } = await ask();
    if (force || !rulesOf(headers).includes('no-store')) {
      const kept = { storedAt: systemClock.now(), freshFor: freshness(headers), answer };
      const stored = files.write(path, JSON.stringify(entry.write(kept)));
      await stored.catch((error) => appLogWarning(`The answer of ${address} was not stored`, error));
    }
    return value;
  } catch (failure) {
    const { kind, answer } = failure as HttpFailure;
    const isRefusal = kind === 'cancel' || answer?.status === 401 || answer?.status === 405;
    const found = isRefusal ? undefined : await kept(false);
    if (found) return found.value;
    throw failure;
  }
}

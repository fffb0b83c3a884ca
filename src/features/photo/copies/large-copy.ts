import type { HighResResponse } from '../../../net/api/answers';
import { type DrawNews, type DrawServices, isOffline, mapJobError, pollRules } from '../../jobs';
import { ResultDraw } from '../result/draw';
import { ResultEntry } from '../result/entry';
import type { PhotoResults } from '../result/results';
import { copyRing } from './ring';

export type CopyNews =
  /** The backend has it. */
  | { kind: 'drawn' }
  /** The user may see it. */
  | { kind: 'shown' }
  | { kind: 'failed'; error: unknown }
  /** The user has left the page, or wants another copy. */
  | { kind: 'cancelled' };

/** What large copies need from the rest of the app. */
export interface CopyServices {
  draws: Omit<DrawServices, 'ask' | 'fetchAhead'>;
  /** Starts the copy of a drawn picture, and tells how far it is when asked again. */
  request(drawId: string, place: number, style: number, signal: AbortSignal): Promise<HighResResponse>;
  hear(news: CopyNews, source: ResultEntry): void;
  /** Gives true when the user wants to try again. */
  tellFailure(error: unknown): Promise<boolean>;
}

/** So long the page takes to turn back from a copy that has failed. */
const turning = 400;

/** Has a larger copy of a picture made, which stands beside it from the first moment on. */
export function makeLargeCopy(results: PhotoResults, source: ResultEntry, services: CopyServices): void {
  endUnfinished(results);
  const { values, id: sourceId = '' } = source.draw.peek();

  async function ask(signal: AbortSignal) {
    const request = () => services.request(sourceId, source.place.peek(), values.template.modelStyle, signal);
    const { drawRequestId = sourceId, ...answer } = await untilAnswered(request, services.draws, signal);
    if (answer.imageUrl) {
      // Whatever else is said of it, there is nothing more to wait for.
      answer.status = 'SUCCEED';
      services.hear({ kind: 'drawn' }, source);
      // The ring isn't full before the file is there.
      await results.bring(copy, answer.imageUrl);
    }
    return { ...answer, drawRequestId, drawNum: 1, imageUrls: undefined, ...neverSensitive };
  }

  async function hear(news: DrawNews): Promise<void> {
    if (news.kind === 'pictures') services.hear({ kind: 'shown' }, source);
    if (news.kind !== 'failed') return;
    services.hear(news, source);
    if (results.selected.peek() === copy) results.select(source);
    const answer = services.tellFailure(news.error);
    await services.draws.clock.sleep(turning);
    results.remove(copy);
    if ((await answer) && !results.signal.aborted) makeLargeCopy(results, source, services);
  }

  const draw: ResultDraw = new ResultDraw(
    { values, taskType: 'hd', count: 1 },
    {
      inputs: {},
      request: (_, signal) => ask(signal),
      ask: (_, signal) => ask(signal),
      rules: pollRules.highResolution,
      ring: copyRing,
      ad: { scene: 'DRAW', taskType: 'hd' },
    },
    { ...services.draws, ask: (_, signal) => ask(signal), fetchAhead: async () => undefined },
    (news) => void hear(news),
  );
  const copy = new ResultEntry(draw, 0, source);
  results.add([copy], source);
  void draw.job.ended.then(() => draw.isOver.peek() || services.hear({ kind: 'cancelled' }, source));
}

/** Only pictures that may be seen have copies. */
const neverSensitive = { sensitiveFlags: undefined, sensitiveFlagsV2: undefined, randomModelIds: undefined };

function endUnfinished(results: PhotoResults): void {
  for (const entry of results.entries.peek()) {
    const { job, isOver } = entry.draw.peek();
    if (!entry.original || isOver.peek()) continue;
    job.cancel();
    results.remove(entry);
  }
}

/** An answer that is lost on its way harms nothing: the copy goes on, and the same question tells how far it is. */
async function untilAnswered<T>(
  request: () => Promise<T>,
  { clock, reconnect }: CopyServices['draws'],
  signal: AbortSignal,
): Promise<T> {
  for (let left = 3; ; ) {
    try {
      return await request();
    } catch (failure) {
      signal.throwIfAborted();
      if (!isOffline(failure)) throw mapJobError(failure);
      if (!(await reconnect(signal)) && left-- === 0) throw failure;
      await clock.sleep(1000, signal);
    }
  }
}

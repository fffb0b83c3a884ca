import { EventSourceParserStream } from 'eventsource-parser/stream';
import { systemClock } from '../common/clock';
import { withAnswer } from './http';

interface EventStreamOptions {
  /** Asked before every connection, so that each carries the current values. */
  request(): { url: string; headers: Record<string, string> };
  onMessage(data: string): void;
  /** Milliseconds from the end of a connection to the next one. */
  retryEvery: number;
}

/** In characters. */
const longestMessage = 2 ** 20;

/** Hears what a server sends for as long as the app runs; connects again after every end. */
export async function followEvents({ request, onMessage, retryEvery }: EventStreamOptions): Promise<never> {
  for (;;) {
    // Whatever ended a connection, the next one tries again.
    await withAnswer({ method: 'GET', ...request(), answerWithin: 30_000 }, async ({ body }) => {
      if (!body) return;
      // A message that is cut off in the middle is never handed out.
      const messages = body
        .pipeThrough(new TextDecoderStream())
        .pipeThrough(new EventSourceParserStream({ maxBufferSize: longestMessage }));
      for await (const { data } of messages) onMessage(data);
    }).catch(() => undefined);
    await systemClock.sleep(retryEvery);
  }
}

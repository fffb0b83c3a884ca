import { randomUUID } from 'node:crypto';
import type * as EventsModule from '../../src/tracking/events.ts';
import type { Bench } from './run.ts';

type Track = typeof EventsModule.track;

/** What an event costs, and whether it arrives when the page closes right after it. */
export default async function measure({ sources, openPage, print }: Bench): Promise<void> {
  const address = await sources();
  const { page, context } = await openPage(4);
  await context.addCookies([{ name: 'trial', value: randomUUID(), url: address }]);
  const anyPage = `${address}assets/app.webmanifest`;
  try {
    await page.goto(anyPage);
    const times = await page.evaluate(async () => {
      const { track } = (await import('/src/tracking/events.ts' as string)) as { track: Track };
      const timeOf = (report: () => void) => {
        const rounds = Array.from({ length: 51 }, () => {
          const start = performance.now();
          for (let count = 0; count < 20; count++) report();
          return (performance.now() - start) / 20;
        });
        return rounds.sort((a, b) => a - b)[25]?.toFixed(3);
      };
      return [timeOf(() => track('dressup_save')), timeOf(() => track('NU_dressup_save'))];
    });
    print('an event, and one that is told only once (ms, processor slowed 4 times)', times.join(', '));

    for (const count of [1, 500]) {
      const closing = await context.newPage();
      await closing.goto(anyPage);
      const gone = closing.waitForURL('about:blank');
      closing
        .evaluate(async (count) => {
          const { track } = (await import('/src/tracking/events.ts' as string)) as { track: Track };
          for (let index = 0; index < count; index++) track('video_success', { model_id: count });
          location.replace('about:blank');
        }, count)
        .catch(() => undefined); // The page is gone before it can answer.
      await gone;
      await closing.close();
      await new Promise((resolve) => setTimeout(resolve, 1000));
      const journal: { args: unknown[] }[] = await (await page.request.get(`${address}__control/journal`)).json();
      const arrived = journal.filter(({ args }) => (args[1] as { model_id?: number } | undefined)?.model_id === count);
      print(`events that arrived of ${count} when the page was closed at once`, arrived.length);
    }
  } finally {
    await context.close();
  }
}

import { expect, test, vi } from 'vitest';
import { TestClock } from '../common/test-clock';
import { Startup, type StartupTask } from './startup';

const log = vi.hoisted(() => vi.fn());
vi.mock('../common/logger', async (original) => ({ ...(await original<object>()), appLog: log }));

const task = (mode: StartupTask['mode'], name: string, run: () => unknown): StartupTask => ({ mode, name, run });

test('runs serial tasks in order, the others beside each other, and never waits for what is unimportant', async () => {
  const clock = new TestClock();
  const steps: string[] = [];
  const slow = (name: string, ms: number) => async () => {
    await clock.sleep(ms);
    steps.push(name);
    return name;
  };
  const startup = new Startup(
    [
      task('serial', 'A', slow('a', 30)),
      task('serial', 'B', () => {
        throw new Error('broken');
      }),
      task('parallel', 'C', slow('c', 20)),
      task('parallel', 'D', slow('d', 10)),
      task('unimportant', 'E', slow('e', 5000)),
    ],
    clock,
  );
  expect(startup.start()).toBe(true);
  expect(startup.start()).toBe(false);
  await clock.turn(100);
  expect(await startup.finished).toEqual(['a', null, 'c', 'd']);
  expect(steps).toEqual(['a', 'd', 'c']);
  // biome-ignore lint/suspicious/noControlCharactersInRegex: the log is coloured
  expect(log.mock.calls[0]?.[0].replace(/\u001b\[[\d;]*m/g, '')).toBe(
    'Initializer: initialized[50 ms] total[5]\nA [ok]\nB [fa] Error: broken\nD [ok]\nC [ok]',
  );
});

test('goes on without a task that hangs', async () => {
  const clock = new TestClock();
  const startup = new Startup([task('serial', 'Hanging', () => new Promise(() => undefined))], clock);
  startup.start();
  await clock.turn(10_000);
  expect(await startup.finished).toEqual([null]);
});

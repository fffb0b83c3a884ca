import { expect, test, vi } from 'vitest';
import { WorkerQueue } from './worker-queue';

interface Trial {
  wait(ms: number): number;
  fail(): never;
  die(): never;
  widthOf(picture: ImageBitmap): number;
}

/** Notes in its answers how many requests it has had. */
const source = `
  let requests = 0;
  onmessage = async ({ data: { id, call, args } }) => {
    requests++;
    if (call === 'die') reportError(new Error('no memory'));
    else if (call === 'fail') postMessage({ id, error: new TypeError('refused') });
    else if (call === 'widthOf') postMessage({ id, result: args[0].width });
    else setTimeout(() => postMessage({ id, result: requests }), args[0]);
  };`;
const address = URL.createObjectURL(new Blob([source]));

function newQueue(restAfter?: number) {
  const start = vi.fn(() => new Worker(address));
  return { queue: new WorkerQueue<Trial>(start, restAfter ? { restAfter } : {}), start };
}

test('answers in order, also after a failure, and starts one worker when it is needed', async () => {
  const { queue, start } = newQueue();
  expect(start).not.toHaveBeenCalled();
  const answers = [queue.ask('wait', [50]), queue.ask('fail', []), queue.ask('wait', [0])];
  expect(await Promise.allSettled(answers)).toEqual([
    { status: 'fulfilled', value: 1 },
    { status: 'rejected', reason: new TypeError('refused') },
    { status: 'fulfilled', value: 3 },
  ]);
  expect(start).toHaveBeenCalledOnce();
});

test('a cancelled request answers at once and holds up nobody', async () => {
  const { queue } = newQueue();
  const end = new AbortController();
  const running = queue.ask('wait', [100], end.signal);
  const waiting = queue.ask('wait', [100], end.signal);
  const patient = queue.ask('wait', [0]);
  setTimeout(() => end.abort('enough'), 50);
  await expect(running).rejects.toBe('enough');
  await expect(waiting).rejects.toBe('enough');
  await expect(queue.ask('wait', [0], end.signal)).rejects.toBe('enough');
  // The worker never heard of the second one.
  expect(await patient).toBe(2);
});

test('when the worker dies, all that waited fails and the next request gets a new one', async () => {
  const { queue, start } = newQueue();
  const lost = [queue.ask('die', []), queue.ask('wait', [0]), queue.ask('wait', [0])];
  for (const { status } of await Promise.allSettled(lost)) expect(status).toBe('rejected');
  expect(await queue.ask('wait', [0])).toBe(1);
  expect(start).toHaveBeenCalledTimes(2);
});

test('a request that fails after the worker has died takes no other with it', async () => {
  const { queue, start } = newQueue();
  await queue.ask('wait', [0]);
  const closed = await createImageBitmap(new ImageData(7, 5));
  closed.close();
  const lost = queue.ask('widthOf', [closed]);
  start.mock.results[0]?.value.dispatchEvent(new ErrorEvent('error'));
  const next = queue.ask('wait', [0]);
  await expect(lost).rejects.toThrow();
  expect(await next).toBe(1);
});

test('a worker without work is ended after a while, one at work never', async () => {
  const { queue, start } = newQueue(50);
  expect(await queue.ask('wait', [0])).toBe(1);
  expect(await queue.ask('wait', [150])).toBe(2);
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(await queue.ask('wait', [0])).toBe(1);
  expect(start).toHaveBeenCalledTimes(2);
});

test('the caller keeps the picture', async () => {
  const { queue } = newQueue();
  const picture = await createImageBitmap(new ImageData(7, 5));
  const closed = await createImageBitmap(picture);
  closed.close();
  await expect(queue.ask('widthOf', [closed])).rejects.toThrow();
  expect(await queue.ask('widthOf', [picture])).toBe(7);
  expect(picture.width).toBe(7);
});

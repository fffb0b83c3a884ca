// Runs in the app's page.
import { until } from '../../src/common/signals.ts';
import { makeDrawModel } from '../../src/data/draw-model.ts';
import { clipOrder } from '../../src/features/video/order.ts';
import { videoWorks } from '../../src/features/works/index.ts';

/** Starts clips at the same time and waits until each has come to its end. */
export async function startClips(count: number): Promise<void> {
  const template = makeDrawModel({ id: 30013, name: 'Text to Video' });
  const prompts = Array.from({ length: count }, (_, index) => `Clip ${index}`);
  const start = (positivePrompt: string) =>
    videoWorks.start(clipOrder(template, { drawType: 'text2-video', extra: { positivePrompt } }, { length: 4 }));
  await Promise.all(prompts.map((prompt) => start(prompt)));
  const ends = ['succeeded', 'failed', 'errored'];
  await Promise.all(videoWorks.list.value.map(({ status }) => until(status, (now) => ends.includes(now))));
}

// Runs in the app's page.
import { until } from '../../src/common/signals.ts';
import { makeDrawModel } from '../../src/data/draw-model.ts';
import { submitTextToVideo } from '../../src/features/video/index.ts';
import { videoWorks } from '../../src/features/works/index.ts';

/** Starts clips at the same time and waits until each has come to its end. */
export async function startClips(count: number): Promise<void> {
  const template = makeDrawModel({ id: 30013, name: 'Text to Video' });
  const prompts = Array.from({ length: count }, (_, index) => `Clip ${index}`);
  await Promise.all(prompts.map((prompt) => submitTextToVideo({ template, prompt, length: 4 })));
  const ends = ['succeeded', 'failed', 'errored'];
  await Promise.all(videoWorks.list.value.map(({ status }) => until(status, (now) => ends.includes(now))));
}

// Runs in the app's page.
import { until } from '../../src/common/signals.ts';
import { makeDrawModel } from '../../src/data/draw-model.ts';
import { submitTextToVideo, videoWorks } from '../../src/features/video/index.ts';
import { openSource } from '../../src/platform/sources.ts';

export const startClip = (prompt: string): Promise<boolean> =>
  submitTextToVideo({ template: makeDrawModel({ id: 30013, name: 'Text to video' }), prompt, length: 4 });

/** Waits for the newest work's clip. */
export async function playClip() {
  await videoWorks.restore();
  const [work] = videoWorks.list.value;
  if (!work) throw new Error('The work is gone.');
  const clip = await until(work.clip, ({ kind }) => kind === 'ready' || kind === 'failed');
  if (clip.kind !== 'ready') throw new Error(JSON.stringify(clip));
  const video = document.createElement('video');
  video.muted = true;
  video.src = (await openSource(clip.path)).url;
  await video.play();
  // What is found out about the clip follows it.
  const { originDuration, containsAudio } = await until(work.item, (item) => item.targetCoverPath !== undefined);
  return { works: videoWorks.list.value.length, length: Math.round(video.duration), originDuration, containsAudio };
}

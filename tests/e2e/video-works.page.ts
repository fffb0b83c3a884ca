// Runs in the app's page.
import { makeDrawModel } from '../../src/data/draw-model.ts';
import type { GalleryItem } from '../../src/data/gallery-item.ts';
import { submitTextToVideo, videoWorks } from '../../src/features/video/index.ts';
import { openSource } from '../../src/platform/sources.ts';

export const startClip = (prompt: string): Promise<boolean> =>
  submitTextToVideo({ template: makeDrawModel({ id: 30013, name: 'Text to video' }), prompt, length: 4 });

/** Waits for the newest work's clip. */
export async function playClip() {
  await videoWorks.restore();
  const [work] = videoWorks.list.value;
  if (!work) throw new Error('The work is gone.');
  const path = await new Promise<string>((resolve, reject) => {
    work.clip.subscribe((clip) => {
      if (clip.kind === 'ready') resolve(clip.path);
      if (clip.kind === 'failed') reject(clip.error);
    });
  });
  const video = document.createElement('video');
  video.muted = true;
  video.src = (await openSource(path)).url;
  await video.play();
  // What is found out about the clip follows it.
  const item = await new Promise<GalleryItem>((resolve) => {
    work.item.subscribe((value) => value.targetCoverPath && resolve(value));
  });
  const { originDuration, containsAudio } = item;
  return { works: videoWorks.list.value.length, length: Math.round(video.duration), originDuration, containsAudio };
}

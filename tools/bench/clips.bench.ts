import { closeSync, ftruncateSync, mkdtempSync, openSync, readFileSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { runFfmpeg } from '../../server/clips/ffmpeg.ts';
import type * as CutModule from '../../src/media/videos/cut.ts';
import { planCut } from '../../src/media/videos/cut-plan.ts';
import type * as ProbeModule from '../../src/media/videos/probe.ts';
import type * as FfmpegModule from '../../src/platform/ffmpeg.ts';
import type * as FilesModule from '../../src/platform/files.ts';
import type { Bench } from './run.ts';

const part = { start: 0, length: 10_000 };

/** Cutting clips and looking at them, beside what the same FFmpeg needs on one thread. */
export default async function measure({ openPage, sources, print }: Bench): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'));
  const { page, context } = await openPage();
  try {
    const clip = join(folder, 'clip.mp4');
    const picture = ['-f', 'lavfi', '-i', 'testsrc2=size=1920x1080:rate=30,noise=alls=8:allf=t'];
    const encoding = ['-t', '10', '-preset', 'veryfast', '-pix_fmt', 'yuv420p', 'clip.mp4'];
    await runFfmpeg(folder, [...picture, '-f', 'lavfi', '-i', 'sine', ...encoding]);
    await page.goto(`${await sources()}assets/app.webmanifest`);
    await page.setContent('<input type="file">');
    await page.setInputFiles('input', clip);

    const video = { file: 'clip.mp4', width: 1920, height: 1080, fps: 30 };
    const { args } = planCut({ video, ...part, to: 'cut.mp4' });
    const first = await cutInPage(page);
    let [own, single] = [Infinity, Infinity];
    // In turns, since other work on the machine slows both down.
    for (let round = 0; round < 5; round++) {
      const start = performance.now();
      await runFfmpeg(folder, args);
      single = Math.min(single, performance.now() - start);
      own = Math.min(own, await cutInPage(page));
    }
    print('10 s of 1080p, cut for the backend: times FFmpeg on one thread (at most 0.4)', (own / single).toFixed(2));
    print(
      '… in seconds: the first cut with loading, later ones, one thread',
      [first, own, single].map(seconds).join(', '),
    );

    const long = join(folder, 'long.mp4');
    stretch(clip, long);
    await page.setInputFiles('input', long);
    const { probe, ffprobe } = await probeInPage(page);
    print('looking at a clip of 3 GB (at most 1 s)', `${seconds(probe)} s`);
    print('… with FFmpeg, as for clips that are neither MP4 nor QuickTime', `${seconds(ffprobe)} s`);
  } finally {
    rmSync(folder, { recursive: true });
    await context.close();
  }
}

const seconds = (ms: number): string => (ms / 1000).toFixed(2);

/** Makes the same clip 3 GB long, with a hole in it that takes no room on the disk. */
function stretch(clip: string, to: string): void {
  const bytes = readFileSync(clip);
  const [frames, index] = [bytes.indexOf('mdat') - 4, bytes.indexOf('moov') - 4];
  const length = 3 * 2 ** 30;
  bytes.writeUInt32BE(length - frames, frames);
  const file = openSync(to, 'w');
  writeSync(file, bytes, 0, index, 0);
  writeSync(file, bytes, index, bytes.length - index, length);
  ftruncateSync(file, length + bytes.length - index);
  closeSync(file);
}

const cutInPage = (page: Page): Promise<number> =>
  page.evaluate(async (part) => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { cutVideo } = await load<typeof CutModule>('/src/media/videos/cut.ts');
    const { probeVideo } = await load<typeof ProbeModule>('/src/media/videos/probe.ts');
    const { files } = await load<typeof FilesModule>('/src/platform/files.ts');
    const video = await probeVideo(files.mount(document.querySelector('input')?.files?.[0] as File));
    if (!video) throw new Error('The clip could not be read.');
    const start = performance.now();
    await cutVideo({ video, ...part, to: '/cache/bench-cut.mp4' });
    return performance.now() - start;
  }, part);

const probeInPage = (page: Page): Promise<{ probe: number; ffprobe: number }> =>
  page.evaluate(async () => {
    const load = <T>(path: string) => import(path) as Promise<T>;
    const { ffmpeg } = await load<typeof FfmpegModule>('/src/platform/ffmpeg.ts');
    const { probeVideo } = await load<typeof ProbeModule>('/src/media/videos/probe.ts');
    const { files } = await load<typeof FilesModule>('/src/platform/files.ts');
    const file = files.mount(document.querySelector('input')?.files?.[0] as File);
    const time = async (run: () => Promise<unknown>) => {
      const start = performance.now();
      if (!(await run())) throw new Error('The clip could not be read.');
      return performance.now() - start;
    };
    return { probe: await time(() => probeVideo(file)), ffprobe: await time(() => ffmpeg.probe(file)) };
  });

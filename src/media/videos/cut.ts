import { ffmpeg, type WaitOptions } from '../../platform/ffmpeg';
import { files } from '../../platform/files';
import type { Size } from '../../platform/window';
import { type CutJob, planCut } from './cut-plan';
import { probeVideo } from './probe';

/** Cuts a part out of a clip and makes it small enough for the backend. Gives the result's size. */
export async function cutVideo(job: CutJob, options: WaitOptions = {}): Promise<Size> {
  const { args, size } = planCut(job);
  await ffmpeg.run(args, { duration: job.length, ...options });
  // A clip may end sooner than it says. FFmpeg then writes a file without a frame and is content.
  if (!(await probeVideo(job.to))?.duration) {
    await files.remove(job.to);
    throw new Error('There are no pictures in this part of the clip.');
  }
  return size;
}

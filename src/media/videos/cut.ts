import { ffmpeg } from '../../platform/ffmpeg';
import type { Size } from '../../platform/window';
import { type CutJob, planCut } from './cut-plan';

interface CutOptions {
  signal?: AbortSignal;
  /** Hears how much is done, from 0 to 1. */
  onProgress?: (share: number) => void;
}

/** Cuts a part out of a clip and makes it small enough for the backend. Gives the result's size. */
export async function cutVideo(job: CutJob, options: CutOptions = {}): Promise<Size> {
  const { args, size } = planCut(job);
  await ffmpeg.run(args, { duration: job.length, ...options });
  return size;
}

import { ffmpeg } from '../../platform/ffmpeg';
import { files, type Path } from '../../platform/files';
import { readMovieTracks } from './movie-tracks';
import { readReport } from './report';

/** The facts of a clip. */
export interface VideoMeta {
  file: Path;
  /** In whole milliseconds. */
  duration: number;
  /** As it is seen: upright. */
  width: number;
  height: number;
  fps: number;
  hasSound: boolean;
}

/**
 * Looks at a clip: one that was picked, made or downloaded. Gives nothing when the file has no moving picture. Phones'
 * clips and ours say themselves what they are; only for others FFmpeg is loaded.
 */
export async function probeVideo(file: Path, signal?: AbortSignal): Promise<VideoMeta | undefined> {
  const tracks = (await readMovieTracks(await files.open(file))) ?? readReport(await ffmpeg.probe(file, signal));
  const picture = tracks.find(({ width, height }) => width && height);
  if (!picture) return undefined;
  const { width = 0, height = 0, seconds = 0, rate = 0 } = picture;
  const hasSound = tracks.some(({ kind }) => kind === 'audio');
  return { file, duration: Math.trunc(seconds * 1000), width, height, fps: Math.round(rate), hasSound };
}

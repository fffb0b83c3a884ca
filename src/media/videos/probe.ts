import { systemClock } from '../../common/clock';
import { ffmpeg } from '../../platform/ffmpeg';
import { files, type Path } from '../../platform/files';
import { videoPlayers } from '../../platform/video-player';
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
  /** Such a clip can be played, but not cut. */
  isAv1: boolean;
}

/**
 * Looks at a clip: one that was picked, made or downloaded. Gives nothing when the file has no moving picture. Phones'
 * clips and ours say themselves what they are; only for others FFmpeg is loaded.
 */
export async function probeVideo(file: Path, signal?: AbortSignal): Promise<VideoMeta | undefined> {
  const tracks = (await readMovieTracks(await files.open(file))) ?? readReport(await ffmpeg.probe(file, signal));
  const picture = tracks.find(({ width, height }) => width && height);
  if (!picture) return undefined;
  const { width = 0, height = 0, seconds = 0, rate = 0, isAv1 = false } = picture;
  const hasSound = tracks.some(({ kind }) => kind === 'audio');
  const duration = Math.trunc(seconds * 1000 || (await measureLength(file)));
  return { file, duration, width, height, fps: Math.round(rate), hasSound, isAv1 };
}

/** What writes a clip while it records can't tell its length at the beginning. Players find it out at the end. */
async function measureLength(file: Path): Promise<number> {
  const player = videoPlayers.create(file);
  // A clip without a single frame would let us wait for ever.
  const giveUp = systemClock.after(10_000, () => player.dispose());
  try {
    await player.initialize();
    await player.seek(1e9);
    return player.state.peek().duration;
  } catch {
    return 0;
  } finally {
    giveUp();
    player.dispose();
  }
}

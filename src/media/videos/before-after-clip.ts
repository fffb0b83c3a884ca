import { uniqueTime } from '../../common/unique-time';
import { temporaryDirectory } from '../../data/directories';
import { ffmpeg, type WaitOptions } from '../../platform/ffmpeg';
import { files, type Path } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { readSource } from '../../platform/sources';
import type { Size } from '../../platform/window';
import { isLowEndDevice } from '../low-end';
import { gridSize } from './grid-size';

interface ClipOrder {
  /** What is wiped away, and what comes out beneath. */
  before: Path;
  after: Path;
  to: Path;
}

const longest = 1280;
/** The first picture rests for half a second and is wiped away for three; the second one stays for the rest. */
const [rest, wipe, length] = [0.5, 3, 5];
/** Shorter than this, the music's file isn't the one that comes with the app. */
const leastMusic = 128 * 2 ** 10;

/** Two pictures of so different shapes can't take each other's place. */
export const isPair = (a: Size, b: Size): boolean => Math.abs(a.width / a.height - b.width / b.height) <= 0.1;

/** Makes a clip in which one picture turns into the other, with music. It is there whole, or not at all. */
export async function makeBeforeAfterClip(
  { before, after, to }: ClipOrder,
  { signal, onProgress }: WaitOptions = {},
): Promise<void> {
  const folder = `${temporaryDirectory()}/VideoMaker`;
  const stamp = uniqueTime();
  const pair = [`${folder}/${stamp}-src.png`, `${folder}/${stamp}-dst.png`] as const;
  try {
    const [size, music] = await Promise.all([fitPair([before, after], pair), bringMusic(`${folder}/share-music.m4a`)]);
    signal?.throwIfAborted();
    const job = { pair, music, size, fps: isLowEndDevice() ? 24 : 30, to };
    await ffmpeg.run(planClip(job), { duration: length * 1000, signal, onProgress });
  } finally {
    await Promise.allSettled(pair.map((path) => files.remove(path)));
  }
}

/** Writes both pictures at one size, which it gives. */
async function fitPair(sources: readonly [Path, Path], fitted: readonly [Path, Path]): Promise<Size> {
  const [first, second] = await Promise.all([pictures.size(sources[0]), pictures.size(sources[1])]);
  if (!isPair(first, second)) {
    throw new Error(`Image Aspect error! ${first.width / first.height}, ${second.width / second.height}`);
  }
  const size = gridSize(second.width < first.width ? second : first, longest);
  await Promise.all(sources.map((source, place) => fitPicture(source, size, fitted[place] as Path)));
  return size;
}

async function fitPicture(source: Path, { width, height }: Size, to: Path): Promise<void> {
  const picture = await pictures.decode(source);
  try {
    const fitted = await pictures.draw({ width, height }, (canvas) => canvas.drawImage(picture, 0, 0, width, height));
    if (!(await pictures.writePng(fitted, to))) throw new Error(`There is no place for ${to}`);
  } finally {
    picture.close();
  }
}

async function bringMusic(to: Path): Promise<Path> {
  const size = await files.size(to).catch(() => 0);
  if (size < leastMusic) await files.write(to, await readSource('assets/videos/share_music.m4a'));
  return to;
}

interface ClipJob {
  pair: readonly [Path, Path];
  music: Path;
  size: Size;
  fps: number;
  to: Path;
}

function planClip({ pair: [before, after], music, size, fps, to }: ClipJob): string[] {
  const rate = String(fps);
  // Each picture is read once and repeated by the filter; read anew for every frame, it would take many times as long.
  const still = (seconds: number) => `format=yuv420p,loop=-1:1,trim=0:${seconds}`;
  const filter = [
    `[0]${still(rest + wipe)}[a]`,
    `[1]${still(length - rest)}[b]`,
    `[a][b]xfade=transition=wiperight:offset=${rest}:duration=${wipe}[v]`,
  ].join(';');
  return [
    ...['-framerate', rate, '-i', before, '-framerate', rate, '-i', after, '-t', String(length), '-i', music],
    ...['-filter_complex', filter, '-r', rate, '-s', `${size.width}x${size.height}`, '-map', '[v]', '-map', '2'],
    ...['-c:v', 'libx264', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p', '-stats_period', '0.1'],
    ...['-hide_banner', '-loglevel', 'warning', '-y', to],
  ];
}

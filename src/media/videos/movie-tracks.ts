import { boxesIn, contentOf, lettersAt, readIndex } from './boxes';
import type { Track } from './tracks';

/**
 * Reads what an MP4 or QuickTime file says about its tracks: a few milliseconds, however long the clip is. Gives
 * nothing when the file is of another kind, damaged, or without one index for all of it.
 */
export async function readMovieTracks(file: Blob): Promise<Track[] | undefined> {
  try {
    const movie = await readIndex(file);
    if (!movie) return undefined;
    const boxes = boxesIn(movie);
    if (boxes.some(({ type }) => type === 'mvex')) return undefined;
    const { scale } = readTimes(contentOf(movie, 'mvhd'));
    return boxes.filter(({ type }) => type === 'trak').map(({ content }) => readTrack(content, scale));
  } catch (error) {
    if (error instanceof RangeError) return undefined;
    throw error;
  }
}

/** Newer headers, of version 1, have longer numbers. */
const isLong = (header: DataView): boolean => header.getUint8(0) === 1;

const readTimes = (header: DataView): { scale: number; duration: number } =>
  isLong(header)
    ? { scale: header.getUint32(20), duration: Number(header.getBigUint64(24)) }
    : { scale: header.getUint32(12), duration: header.getUint32(16) };

const kinds: Record<string, Track['kind']> = { vide: 'video', soun: 'audio' };

function readTrack(track: DataView, movieScale: number): Track {
  const media = contentOf(track, 'mdia');
  const kind = kinds[lettersAt(contentOf(media, 'hdlr'), 8)] ?? 'other';
  if (kind !== 'video') return { kind };
  const { scale, duration } = readTimes(contentOf(media, 'mdhd'));
  const { shown, isTurned } = readTrackHeader(contentOf(track, 'tkhd'));
  const samples = contentOf(media, 'minf', 'stbl');
  const format = contentOf(samples, 'stsd');
  const sides = [format.getUint16(40), format.getUint16(42)] as const;
  const [width, height] = isTurned ? [sides[1], sides[0]] : sides;
  // A clip that was cut on the phone may still hold what nobody sees any more.
  const seconds = Math.min(duration / scale, shown / movieScale || Infinity);
  const isAv1 = lettersAt(format, 12) === 'av01';
  return { kind, width, height, seconds, isAv1, rate: scale / usualFrame(contentOf(samples, 'stts')) };
}

function readTrackHeader(header: DataView): { shown: number; isTurned: boolean } {
  const matrix = isLong(header) ? 52 : 40;
  const shown = isLong(header) ? Number(header.getBigUint64(28)) : header.getUint32(20);
  return { shown, isTurned: header.getInt32(matrix) === 0 && header.getInt32(matrix + 4) !== 0 };
}

/** How long a frame is usually shown. The average would call a recorded screen slow for the times when nothing moves. */
function usualFrame(times: DataView): number {
  const runs: { count: number; length: number }[] = [];
  for (let place = 8; runs.length < times.getUint32(4); place += 8) {
    runs.push({ count: times.getUint32(place), length: times.getUint32(place + 4) });
  }
  let half = runs.reduce((sum, { count }) => sum + count, 0) / 2;
  const usual = runs
    .sort((a, b) => a.length - b.length)
    .find(({ count }) => {
      half -= count;
      return half <= 0;
    });
  return usual?.length || Number.POSITIVE_INFINITY;
}

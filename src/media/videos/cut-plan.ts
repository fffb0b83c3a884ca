import { floorTo } from '../../common/numbers';
import type { Path } from '../../platform/files';
import type { Size } from '../../platform/window';
import { gridSize } from './grid-size';
import type { VideoMeta } from './probe';

const maxSide = 1024;
const maxRate = 24;

export interface CutJob {
  video: Pick<VideoMeta, 'file' | 'width' | 'height' | 'fps'>;
  /** The part to keep, in milliseconds. */
  start: number;
  length: number;
  to: Path;
}

/** FFmpeg's arguments for a cut, and the size of what comes out. */
export function planCut({ video, start, length, to }: CutJob): { args: string[]; size: Size } {
  const size = fitSize(video);
  const isScaled = size.width !== video.width || size.height !== video.height;
  const args = [
    ...['-ss', formatTime(start), '-t', formatTime(length), '-i', video.file],
    ...(isScaled ? ['-vf', `scale=${size.width}:${size.height}`] : []),
    ...(video.fps > maxRate ? ['-r', String(maxRate)] : []),
    ...['-c:v', 'libx264', '-crf', '25', '-preset', 'ultrafast', '-pix_fmt', 'yuv420p'],
    ...['-loglevel', 'warning', '-hide_banner', '-y', to],
  ];
  return { args, size };
}

/** 83456 ms are 0:01:23.456. */
function formatTime(ms: number): string {
  const part = (unit: number, count: number, digits: number) =>
    String(Math.floor(ms / unit) % count).padStart(digits, '0');
  return `${part(3_600_000, Infinity, 1)}:${part(60_000, 60, 2)}:${part(1000, 60, 2)}.${part(1, 1000, 3)}`;
}

/** A small clip keeps its size, but for an odd side, which the encoder refuses. */
function fitSize(clip: Size): Size {
  if (Math.max(clip.width, clip.height) > maxSide) return gridSize(clip, maxSide);
  return { width: floorTo(2, clip.width), height: floorTo(2, clip.height) };
}

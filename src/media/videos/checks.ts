import { texts } from '../../l10n/texts';
import type { VideoMeta } from './probe';

const shortest = 2;
const longest = 5 * 60 * 60;

/** What the backend can't restyle, and what the user is told then. The first that holds counts. */
const refusals: [holds: (video: VideoMeta) => boolean, text: () => string][] = [
  [({ duration }) => duration < shortest * 1000, () => texts.value.videoDurationTooShort(shortest)],
  [({ duration }) => duration > longest * 1000, () => texts.value.videoDurationTooLong(longest)],
  [({ fps }) => fps < 12, () => texts.value.videoFrameRateTooLow],
  [({ width, height }) => Math.max(width, height) < 480, () => texts.value.videoLongestEdgeTooSmall],
  [({ width, height }) => Math.max(width, height) > 8192, () => texts.value.videoLongestEdgeTooLarge],
  [({ width, height }) => Math.max(width / height, height / width) > 2.35, () => texts.value.videoAspectRatioRange],
];

/** Tells why a clip can't be used; nothing when it can. */
export function checkVideo(video: VideoMeta | undefined): string | undefined {
  if (!video || video.isAv1) return texts.value.unsupportedVideoFormat;
  return refusals.find(([holds]) => holds(video))?.[1]();
}

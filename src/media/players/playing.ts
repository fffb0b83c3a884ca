import type { VideoPlayer } from '../../platform/video-player';

/** A part of a clip, in milliseconds. */
export interface Span {
  start: number;
  /** After the clip's end it counts as that. */
  length: number;
}

export const wholeClip: Span = { start: 0, length: Infinity };

const lengthOf = (player: VideoPlayer, { length }: Span): number =>
  Number.isFinite(length) ? length : player.state.peek().duration;

/** How much of the span has been played, from 0 to 1. */
export function fractionOf(player: VideoPlayer, span: Span): number {
  const length = lengthOf(player, span);
  const passed = player.element.currentTime * 1000 - span.start;
  return length > 0 ? Math.min(1, Math.max(0, passed / length)) : 0;
}

export const seekTo = (player: VideoPlayer, span: Span, fraction: number): Promise<void> =>
  player.seek(span.start + Math.trunc(fraction * lengthOf(player, span)));

/** Begins anew when so much of the span has been played that nothing is left to see. */
export async function playSpan(player: VideoPlayer, span: Span, all = 1): Promise<void> {
  if (player.state.peek().completed || fractionOf(player, span) >= all) await player.seek(span.start);
  player.play();
}

export function togglePlaying(player: VideoPlayer, span: Span, all?: number): void {
  if (player.state.peek().playing) player.pause();
  else void playSpan(player, span, all);
}

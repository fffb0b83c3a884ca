import { type Clock, systemClock } from '../../../common/clock';
import { appLogWarning } from '../../../common/logger';
import type { Disposable, Off } from '../../../common/scope';
import { effect, signal } from '../../../common/signals';
import { isLowEndDevice } from '../../../media/low-end';
import type { VideoPlayer } from '../../../platform/video-player';
import type { ClipTimeline, Edge } from './timeline';

/** A player that is there sooner would only flash up. */
const soonest = 700;
/** Between two looks at an edge that is dragged. */
const lookEvery = 200;

/** Plays the chosen part of a clip, and shows its edges while they are dragged. */
export class PartPreview implements Disposable {
  readonly isReady = signal(false);
  #edge: Edge | undefined;
  #isLooking = false;
  /** It is on its way to the start of the part. */
  #isToPlay = false;
  #isDisposed = false;
  readonly #unwatch: Off;

  constructor(
    readonly player: VideoPlayer,
    private readonly timeline: ClipTimeline,
    private readonly clock: Clock = systemClock,
  ) {
    void this.#begin();
    this.#unwatch = effect(() => {
      if (!player.state.value.playing) return;
      const { start, length } = timeline.window.value;
      if (player.position.value >= start + length) player.pause();
    });
  }

  toggle(): void {
    if (this.player.state.peek().playing) this.pause();
    else void this.#playPart();
  }

  /** Also what is only about to play. */
  pause(): void {
    this.#isToPlay = false;
    this.player.pause();
  }

  /** An edge moves. */
  look(edge: Edge): void {
    this.pause();
    if (isLowEndDevice()) return;
    this.#edge = edge;
    if (this.#isLooking) return;
    this.#isLooking = true;
    this.clock.after(lookEvery, () => {
      this.#isLooking = false;
      const { start, length } = this.timeline.window.peek();
      if (this.#edge && !this.#isDisposed)
        void this.player.seek(Math.trunc(this.#edge === 'end' ? start + length : start));
      this.#edge = undefined;
    });
  }

  /** The part has been chosen. */
  settle(): void {
    this.#edge = undefined;
    void this.#playPart();
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#unwatch();
    this.player.dispose();
  }

  async #begin(): Promise<void> {
    try {
      await Promise.all([this.player.initialize(), this.clock.sleep(soonest)]);
      if (this.#isDisposed) return;
      this.isReady.value = true;
      this.player.play();
    } catch (error) {
      if (!this.#isDisposed) appLogWarning('The clip does not play', error);
    }
  }

  async #playPart(): Promise<void> {
    this.#isToPlay = true;
    await this.player.seek(Math.trunc(this.timeline.window.peek().start));
    if (this.#isToPlay && !this.#isDisposed) this.player.play();
  }
}

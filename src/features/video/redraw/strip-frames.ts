import { systemClock } from '../../../common/clock';
import { appLogWarning } from '../../../common/logger';
import type { Disposable } from '../../../common/scope';
import { type Signal, signal } from '../../../common/signals';
import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { type VideoPlayer, videoPlayers } from '../../../platform/video-player';
import type { Size } from '../../../platform/window';

/** The strip is 56 px high; twice as many pixels are sharp on every phone. */
const mostPixels = 160;
/** Reading the clip for a picture takes the page's time, which is seen while the film runs. */
const calmAfter = 100;

interface Frame {
  readonly time: number;
  readonly picture: Signal<ImageBitmap | undefined>;
  isTaken: boolean;
  /** How many tiles show it. */
  watchers: number;
}

/** Pictures of a clip at certain times, taken one after the other from a player that nobody sees. */
export class StripFrames implements Disposable {
  /** The time around which frames are wanted first. */
  middle = 0;
  readonly #frames = new Map<number, Frame>();
  readonly #player: VideoPlayer;
  #isWorking = false;
  #isDisposed = false;
  #calmAt = 0;

  constructor(clip: Path) {
    this.#player = videoPlayers.create(clip);
    this.#player.setVolume(0);
  }

  at(time: number): Signal<ImageBitmap | undefined> {
    return this.#frame(time).picture;
  }

  /** Takes the frame as soon as it is its turn; calling that off spares it. */
  want(time: number): () => void {
    const frame = this.#frame(time);
    frame.watchers++;
    // All tiles that come together are known before the first is chosen.
    queueMicrotask(() => void this.#work());
    return () => {
      frame.watchers--;
    };
  }

  /** The film has moved on; when it runs fast, no picture is taken until it slows down. */
  holdBack(): void {
    this.#calmAt = performance.now() + calmAfter;
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#player.dispose();
    for (const { picture } of this.#frames.values()) picture.peek()?.close();
    this.#frames.clear();
  }

  #frame(time: number): Frame {
    const known = this.#frames.get(time);
    if (known) return known;
    const frame: Frame = { time, picture: signal<ImageBitmap | undefined>(undefined), isTaken: false, watchers: 0 };
    this.#frames.set(time, frame);
    return frame;
  }

  #next(): Frame | undefined {
    let found: Frame | undefined;
    const far = ({ time }: Frame) => Math.abs(time - this.middle);
    for (const frame of this.#frames.values()) {
      if (frame.watchers > 0 && !frame.isTaken && (!found || far(frame) < far(found))) found = frame;
    }
    return found;
  }

  async #nextInCalm(): Promise<Frame | undefined> {
    for (let wait = this.#calmAt - performance.now(); wait > 0; wait = this.#calmAt - performance.now())
      await systemClock.sleep(wait);
    return this.#next();
  }

  async #work(): Promise<void> {
    if (this.#isWorking || this.#isDisposed) return;
    this.#isWorking = true;
    try {
      await this.#player.initialize();
      const { width, height } = this.#player.state.peek().size;
      const scale = Math.min(1, mostPixels / Math.max(width, height));
      const size = { width: Math.round(width * scale), height: Math.round(height * scale) };
      for (let frame = await this.#nextInCalm(); frame && !this.#isDisposed; frame = await this.#nextInCalm()) {
        await this.#player.seek(frame.time);
        frame.isTaken = true;
        // The player is on its way to the next one meanwhile.
        void this.#take(frame, size);
      }
    } catch (error) {
      if (!this.#isDisposed) appLogWarning('The strip stays without pictures', error);
    } finally {
      this.#isWorking = false;
    }
  }

  async #take(frame: Frame, size: Size): Promise<void> {
    try {
      const picture = await pictures.frame(this.#player.element, size);
      if (this.#isDisposed) picture.close();
      else frame.picture.value = picture;
    } catch (error) {
      if (!this.#isDisposed) appLogWarning('A picture of the strip is missing', error);
    }
  }
}

import { once } from '../common/once';
import type { Disposable, Off } from '../common/scope';
import { type ReadonlySignal, signal } from '../common/signals';
import { files } from './files';
import { addressOf, openSource } from './sources';
import type { Size } from './window';

export interface VideoState {
  /** Its first frame can be shown. */
  readonly initialized: boolean;
  readonly playing: boolean;
  /** It has come to its end, which one that loops never does. */
  readonly completed: boolean;
  /** In milliseconds. */
  readonly duration: number;
  readonly size: Size;
  readonly error?: string | undefined;
}

export interface VideoPlayer extends Disposable {
  /** Moves from page to page with its player. */
  readonly element: HTMLVideoElement;
  readonly state: ReadonlySignal<VideoState>;
  /** In milliseconds. It changes with every frame while somebody watches it, else a few times a second. */
  readonly position: ReadonlySignal<number>;
  /** Ends when the first frame can be shown; fails when the clip can't be played. */
  initialize(): Promise<void>;
  /** Goes on from where it stands, or from the beginning when that is the end; without a place, once it has one. */
  play(): void;
  pause(): void;
  seek(ms: number): Promise<void>;
  /** 0 to 1. Before the user has touched anything, browsers allow no sound; it comes with the first touch. */
  setVolume(volume: number): void;
  setLooping(loops: boolean): void;
  /** Puts the picture into a box. When that is called off, the picture goes back to the box where it was before. */
  showIn(box: Element): Off;
  /** Stops for as long as nobody sees the picture. */
  rest(): void;
  /** Goes on after a rest, if it was playing. */
  wake(): void;
}

class BrowserVideoPlayer implements VideoPlayer {
  readonly element = document.createElement('video');
  readonly state = signal<VideoState>({
    initialized: false,
    playing: false,
    completed: false,
    duration: 0,
    size: { width: 0, height: 0 },
  });
  readonly position = signal(0, {
    watched: () => this.#followFrames(),
    unwatched: () => this.element.cancelVideoFrameCallback(this.#nextFrame),
  });
  readonly #end = new AbortController();
  /** What was asked for; the browser itself also stops players, such as one that has left its page. */
  #isToPlay = false;
  #nextFrame = 0;
  #loss: string | undefined;
  /** Those that want to show the picture; the last one does. */
  #boxes: Element[] = [];

  constructor(private readonly source: string) {
    const { element } = this;
    element.playsInline = true;
    element.preload = 'auto';
    element.disablePictureInPicture = true;
    for (const event of ['loadeddata', 'resize', 'durationchange', 'play', 'pause', 'ended', 'seeked', 'error']) {
      element.addEventListener(event, () => this.#tell(), this.#end);
    }
    for (const event of ['timeupdate', 'seeking']) {
      element.addEventListener(event, () => this.#tellPosition(), this.#end);
    }
  }

  readonly initialize = once(async () => {
    const { element } = this;
    const { signal } = this.#end;
    const file = await openSource(this.source).catch((error) => {
      this.state.value = { ...this.state.peek(), error: String(error) };
      throw error;
    });
    if (signal.aborted) file.release();
    signal.throwIfAborted();
    signal.addEventListener('abort', file.release);
    await new Promise<void>((resolve, reject) => {
      const settle = () => {
        const problem = problemOf(element);
        if (problem) reject(new Error(problem));
        else resolve();
      };
      for (const event of ['loadeddata', 'error']) element.addEventListener(event, settle, this.#end);
      signal.addEventListener('abort', () => reject(signal.reason));
      element.src = file.url;
    });
    // A file on the device needs no loading in advance: after each seek, seconds of it would go through the page's thread.
    if (addressOf(this.source) === undefined) element.preload = 'metadata';
  });

  play(): void {
    this.#isToPlay = true;
    if (!this.#boxes.length) return;
    // Refused when it is paused again before it has begun; every other fault arrives as an event.
    this.element.play().catch(() => undefined);
  }

  pause(): void {
    this.#isToPlay = false;
    this.element.pause();
  }

  async seek(ms: number): Promise<void> {
    const { element } = this;
    element.currentTime = ms / 1000;
    if (!element.seeking) return;
    const end = new AbortController();
    const patience = setTimeout(() => void this.#lookForFile(), 1000);
    await new Promise((resolve) => {
      // A clip that is disposed is emptied.
      for (const event of ['seeked', 'error', 'emptied']) element.addEventListener(event, resolve, end);
    });
    clearTimeout(patience);
    end.abort();
  }

  setVolume(volume: number): void {
    const { element } = this;
    element.volume = volume;
    const isAllowed = navigator.userActivation.hasBeenActive;
    element.muted = volume === 0 || !isAllowed;
    if (isAllowed) return;
    addEventListener('click', () => this.setVolume(element.volume), { once: true, signal: this.#end.signal });
  }

  setLooping(loops: boolean): void {
    this.element.loop = loops;
  }

  showIn(box: Element): Off {
    this.#boxes.push(box);
    this.#move();
    return () => {
      this.#boxes = this.#boxes.filter((other) => other !== box);
      this.#move();
    };
  }

  rest(): void {
    this.element.pause();
  }

  wake(): void {
    if (this.#isToPlay && !this.element.ended) this.play();
  }

  dispose(): void {
    this.#end.abort();
    this.#boxes = [];
    this.element.remove();
    // Without this the browser keeps the decoder until it collects its garbage.
    this.element.removeAttribute('src');
    this.element.load();
  }

  #move(): void {
    const box = this.#boxes.at(-1);
    if (box && this.element.parentNode !== box) {
      this.element.toggleAttribute('data-moved', this.element.isConnected);
      box.append(this.element);
    }
    if (box) this.wake();
    else this.rest();
  }

  /** The browser asks again and again for a file that has gone, and says nothing. */
  async #lookForFile(): Promise<void> {
    if (addressOf(this.source) !== undefined) return;
    try {
      const file = await files.open(this.source);
      await file.slice(0, 1).arrayBuffer();
    } catch (error) {
      this.#loss = String(error);
      this.#tell();
    }
  }

  #tell(): void {
    const { element } = this;
    const error = this.#loss ?? problemOf(element);
    this.#tellPosition();
    this.state.value = {
      initialized: (!error && isLoaded(element)) || this.state.peek().initialized,
      playing: !element.paused && !element.ended,
      completed: element.ended,
      duration: Number.isFinite(element.duration) ? element.duration * 1000 : 0,
      size: { width: element.videoWidth, height: element.videoHeight },
      error,
    };
  }

  #followFrames(): void {
    this.#tellPosition();
    this.#nextFrame = this.element.requestVideoFrameCallback(() => this.#followFrames());
  }

  #tellPosition(): void {
    this.position.value = this.element.currentTime * 1000;
  }
}

const isLoaded = ({ readyState }: HTMLVideoElement) => readyState >= HTMLMediaElement.HAVE_CURRENT_DATA;

function problemOf(element: HTMLVideoElement): string | undefined {
  const { error, videoWidth } = element;
  if (error) return error.message || `The clip can't be played (${error.code}).`;
  // Of a clip whose picture it doesn't know, the browser still plays the sound.
  return isLoaded(element) && !videoWidth ? 'The browser can show no picture of the clip.' : undefined;
}

export const videoPlayers = {
  /** Makes a player for an address, a file of the app or a path on the device. */
  create: (source: string): VideoPlayer => new BrowserVideoPlayer(source),
};

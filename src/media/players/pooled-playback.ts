import { type Clock, systemClock } from '../../common/clock';
import { appLogWarning } from '../../common/logger';
import { signal } from '../../common/signals';
import { isOnWeb } from '../../platform/sources';
import { type VideoPlayer, videoPlayers } from '../../platform/video-player';
import { cachedVideoPath } from '../downloads/file-cache';
import type { Places } from './places';

/** Plays a view's clip over and over, without sound, on one of the places that it shares with other views. */
export class PooledPlayback {
  /** Set while there is a moving picture. */
  readonly player = signal<VideoPlayer | undefined>(undefined);
  #run: { source: string; end: AbortController } | undefined;

  constructor(
    private readonly places: Places,
    /** Keeps what only passes by from starting, in milliseconds. */
    private readonly delay: number,
    private readonly clock: Clock = systemClock,
  ) {}

  /**
   * Says which clip the view may play now, if any. To be called again whenever something has changed: one that found
   * no place or failed gets another chance then.
   */
  want(source: string | undefined): void {
    if (this.#run?.source === source) return;
    this.stop();
    if (source === undefined) return;
    const end = new AbortController();
    this.#run = { source, end };
    this.#play(source, end).catch((error) => {
      if (end.signal.aborted) return;
      appLogWarning(`The preview ${source} does not play`, error);
      this.stop();
    });
  }

  stop(): void {
    this.player.value = undefined;
    this.#run?.end.abort();
    this.#run = undefined;
  }

  async #play(source: string, { signal }: AbortController): Promise<void> {
    await this.clock.sleep(this.delay, signal);
    const path = isOnWeb(source) ? await cachedVideoPath(source, signal) : source;
    if (!(await this.places.take(signal))) {
      if (!signal.aborted) this.stop();
      return;
    }
    const player = videoPlayers.create(path);
    signal.addEventListener('abort', () => player.dispose());
    player.setVolume(0);
    player.setLooping(true);
    await player.initialize();
    player.play();
    this.player.value = player;
    await new Promise((_, reject) => player.state.subscribe(({ error }) => error && reject(new Error(error))));
  }
}

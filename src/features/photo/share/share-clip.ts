/*
 * Holds the one clip of a share page and leads it from `none` through `making` to `ready` or
 * `failed`. `make` runs an attempt and turns its file into a looping player; after a failure it
 * can be called again. Each attempt has its own `AbortController`, which shuts out whatever a
 * stopped attempt still delivers. `dispose` has to come at the end, as it frees the player.
 */
import { appLogError } from '../../../common/logger';
import type { Disposable } from '../../../common/scope';
import { type Signal, signal } from '../../../common/signals';
import type { Path } from '../../../platform/files';
import { type VideoPlayer, videoPlayers } from '../../../platform/video-player';

export type ClipState =
  { kind: 'none' } | { kind: 'making' } | { kind: 'ready'; path: Path; player: VideoPlayer } | { kind: 'failed' };

/** What a clip needs from the rest of the app. */
export interface ClipServices {
  /** Gives the clip's file, and whether that was there already. */
  make(options: { signal: AbortSignal; onProgress(share: number): void }): Promise<{ path: Path; isNew: boolean }>;
  hasSound(): boolean;
  hear(news: 'made' | 'failed'): void;
}

/** The clip of a picture, from its making to its playing. */
export class ShareClip implements Disposable {
  readonly state: Signal<ClipState> = signal<ClipState>({ kind: 'none' });
  /** From 0 to 1. */
  readonly progress: Signal<number> = signal(0);
  /**
   * Set while an attempt runs, which also keeps a second tap from starting another.
   */
  #making: AbortController | undefined;

  constructor(private readonly services: ClipServices) {}

  /** Begins, unless there is a clip already or one on its way. */
  async make(): Promise<void> {
    if (this.#making || this.state.peek().kind === 'ready') return;
    const making = new AbortController();
    this.#making = making;
    this.progress.value = 0;
    this.state.value = { kind: 'making' };
    const onProgress = (share: number) => {
      // Progress never goes back: after 0.6, a report of 0.5 leaves 0.6. Reports of a stopped
      // attempt would otherwise show up in the next one.
      if (!making.signal.aborted) this.progress.value = Math.max(this.progress.peek(), share);
    };
    try {
      const { path, isNew } = await this.services.make({ signal: making.signal, onProgress });
      // The file may be finished after `stop`; going on would create a player for a clip that is
      // no longer wanted.
      if (making.signal.aborted) return;
      this.state.value = { kind: 'ready', path, player: this.#play(path) };
      if (isNew) this.services.hear('made');
    } catch (error) {
      if (making.signal.aborted) return;
      appLogError('The clip of a picture was not made', error);
      this.state.value = { kind: 'failed' };
      this.services.hear('failed');
    } finally {
      // After `stop` and a new `make`, the field belongs to the newer attempt, and the older one
      // must not clear it.
      if (this.#making === making) this.#making = undefined;
    }
  }

  /** Ends the making; what has been made stays. */
  stop(): void {
    this.#making?.abort();
    // Cleared at once, so that `make` can begin anew before the old attempt has settled.
    this.#making = undefined;
    if (this.state.peek().kind === 'making') this.state.value = { kind: 'none' };
  }

  setSound(isOn: boolean): void {
    const state = this.state.peek();
    // Before `ready` there is nothing to set; `#play` asks `hasSound` when the clip arrives.
    if (state.kind === 'ready') state.player.setVolume(isOn ? 1 : 0);
  }

  dispose(): void {
    this.stop();
    const state = this.state.peek();
    if (state.kind === 'ready') state.player.dispose();
  }

  #play(path: Path): VideoPlayer {
    const player = videoPlayers.create(path);
    player.setLooping(true);
    player.setVolume(this.services.hasSound() ? 1 : 0);
    // The player is handed out before it is initialized. If it can't play, that is only logged,
    // and the state stays `ready`, so the file can still be shared.
    player.initialize().then(
      () => player.play(),
      (error) => appLogError(`${path} does not play`, error),
    );
    return player;
  }
}

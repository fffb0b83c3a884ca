import { systemClock } from '../../common/clock';
import { appLogWarning } from '../../common/logger';
import { signal } from '../../common/signals';
import { isOnWeb } from '../../platform/sources';
import { type VideoPlayer, videoPlayers } from '../../platform/video-player';
import { cachedVideoPath } from '../downloads/file-cache';
import type { Places } from './places';

/** Plays a clip over and over, without sound, on top of what a view shows. */
export class PooledPlayback {
  readonly isPlaying = signal(false);
  #run: { source: string; end: AbortController } | undefined;

  constructor(
    private readonly view: { readonly current: Element | null },
    /** Shared with other views, so that only a few clips play at once. */
    private readonly places: Places,
  ) {}

  /**
   * Says which clip the view may play now, if any. To be called again whenever something has changed: a clip that found
   * no place or failed gets another chance then. The delay, in milliseconds, keeps what only passes by from starting.
   */
  want(source: string | undefined, delay = 0): void {
    if (this.#run?.source === source) return;
    this.#run?.end.abort();
    this.#run = undefined;
    if (source === undefined) return;
    const run = { source, end: new AbortController() };
    this.#run = run;
    void this.#play(source, delay, run.end.signal)
      .catch((error) => run.end.signal.aborted || appLogWarning(`The preview ${source} doesn't play`, error))
      .finally(() => this.#run === run && this.want(undefined));
  }

  /** Ends when the clip can't go on. */
  async #play(source: string, delay: number, signal: AbortSignal): Promise<void> {
    await systemClock.sleep(delay, signal);
    const path = isOnWeb(source) ? await cachedVideoPath(source, signal) : source;
    if (!(await this.places.take(signal))) return;
    const player = videoPlayers.create(path);
    signal.addEventListener('abort', () => this.#takeAway(player));
    player.setVolume(0);
    player.setLooping(true);
    await player.initialize();
    if (!this.view.current) return;
    player.showIn(this.view.current);
    player.play();
    this.isPlaying.value = true;
    await new Promise((_, reject) => player.state.subscribe(({ error }) => error && reject(new Error(error))));
  }

  #takeAway(player: VideoPlayer): void {
    this.isPlaying.value = false;
    if (player.element.isConnected) leavePicture(player.element);
    player.dispose();
  }
}

/** Puts a clip's last picture in its place, which then fades: the still below may look quite different. */
function leavePicture(video: HTMLVideoElement): void {
  const picture = document.createElement('canvas');
  picture.width = video.videoWidth;
  picture.height = video.videoHeight;
  picture.getContext('2d')?.drawImage(video, 0, 0);
  picture.addEventListener('animationend', () => picture.remove());
  video.replaceWith(picture);
}

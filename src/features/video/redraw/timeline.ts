import { signal } from '../../../common/signals';
import type { VideoMeta } from '../../../media/videos/probe';
import { type ClipWindow, firstWindow, isSameWindow, type StripScale, stripScale } from './clip-window';

/** What the user did to the part last. */
export type Edge = 'start' | 'end';

const mostSteps = 129;

/** The chosen part of a clip, and the way back to earlier ones. */
export class ClipTimeline {
  readonly scale: StripScale;
  readonly window;
  /** Parts to go back to, the oldest first. */
  readonly history = signal<readonly ClipWindow[]>([]);
  #saved: ClipWindow;

  constructor({ duration }: Pick<VideoMeta, 'duration'>) {
    this.scale = stripScale(duration);
    this.#saved = firstWindow(duration);
    this.window = signal(this.#saved);
  }

  /** The user has let go: what was before can be taken back to. Gives false when nothing has changed. */
  commit(): boolean {
    const window = this.window.peek();
    if (isSameWindow(window, this.#saved)) return false;
    this.history.value = [...this.history.peek(), this.#saved].slice(-mostSteps);
    this.#saved = window;
    return true;
  }

  /** Gives false when there is nothing to take back. */
  undo(): boolean {
    const before = this.history.peek().at(-1);
    if (!before) return false;
    this.history.value = this.history.peek().slice(0, -1);
    this.#saved = before;
    this.window.value = before;
    return true;
  }
}

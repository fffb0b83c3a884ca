import type { Disposable, Off } from '../../../common/scope';
import { computed, effect, type ReadonlySignal } from '../../../common/signals';
import { newMaskBoard } from '../../../editor/boards/mask-board';
import type { StrokeBoard } from '../../../editor/boards/stroke-board';
import type { Stroke } from '../../../editor/strokes/stroke';
import { files, type Path } from '../../../platform/files';
import type { EditorSession } from '../engine/session';
import { SeenPhotos } from '../page/seen-photos';
import { markingBrushesOf } from './brushes';

interface Rules {
  /** How close two fingers bring the photo. */
  most: number;
  /** Strokes that have done their work are taken off once what they have led to is seen. */
  areDone?(strokes: readonly Stroke[]): boolean;
}

/** The photo that is seen, to be painted on. What was painted on another one waits there. */
export class MaskBoards implements Disposable {
  readonly front: ReadonlySignal<StrokeBoard>;
  readonly #painted = new Map<Path, readonly Stroke[]>();
  readonly #boards: SeenPhotos<StrokeBoard>;
  readonly #watched = new Map<Path, Off>();
  readonly #stop: Off;

  constructor(session: EditorSession, { most, areDone }: Rules) {
    const { brush } = markingBrushesOf(session);
    const path = computed(() => session.seen.value.path);
    this.#boards = new SeenPhotos(path, session.beside, {
      open: (photo) => this.#open(photo, most),
      left: (photo) => {
        this.#watched.get(photo)?.();
        this.#watched.delete(photo);
      },
      follow: (before) => areDone?.(before.strokes.peek().kept) && before.clear(),
    });
    this.front = this.#boards.front;
    this.#stop = effect(() => {
      this.front.value.brush = brush.value;
    });
  }

  /** The board in front shows the photo that is meant, no longer the one before it. */
  get isSettled(): boolean {
    return this.#boards.isSettled;
  }

  dispose(): void {
    this.#stop();
    this.#boards.dispose();
  }

  #open(photo: Path, most: number): StrokeBoard {
    const board = newMaskBoard(photo, { most, strokes: this.#painted.get(photo) });
    const stopNoting = board.strokes.subscribe(({ kept }) => {
      if (board.photo.peek().kind === 'loaded') this.#painted.set(photo, kept);
    });
    // A touch-up changes the picture in its file.
    const stopWatching = files.onWritten(photo, () => this.#boards.renew(photo));
    this.#watched.set(photo, () => {
      stopNoting();
      stopWatching();
    });
    return board;
  }
}

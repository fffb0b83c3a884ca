import type { Disposable, Off } from '../../../common/scope';
import { computed, effect, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import type { StrokeBoard } from '../../../editor/boards/stroke-board';
import { newTouchUpBoard, repairBrush, revealBrush, saveResultImage } from '../../../editor/boards/touch-up';
import type { Stroke } from '../../../editor/strokes/stroke';
import type { Path } from '../../../platform/files';
import { track } from '../../../tracking/events';
import type { EditorSession } from '../engine/session';
import type { ToolPicture } from '../engine/tool-job';
import { Brushes } from '../masks/brushes';

/** A result, on which the user brings back parts of what was there before. */
class Retouched implements Disposable {
  readonly board: StrokeBoard;
  /** There is something that the file doesn't have yet. */
  readonly isChanged: ReadonlySignal<boolean>;
  readonly #saved: Signal<readonly Stroke[]> = signal<readonly Stroke[]>([]);

  constructor(
    private readonly picture: ToolPicture,
    readonly result: Path,
  ) {
    this.board = newTouchUpBoard(this.before, result);
    this.isChanged = computed(() => {
      const [kept, saved] = [this.board.strokes.value.kept, this.#saved.value];
      return kept.length !== saved.length || kept.some((stroke, place) => stroke !== saved[place]);
    });
    // Those of an earlier touch-up are there from the beginning.
    this.board.whenOpen().then(
      ({ strokes }) => {
        this.#saved.value = strokes.history.peek().kept;
      },
      () => undefined,
    );
  }

  get before(): Path {
    return this.picture.job.order.photo.path;
  }

  /** Gives true when the file has what was painted. */
  async save(): Promise<boolean> {
    const { kept } = this.board.strokes.peek();
    const isDone = await saveResultImage(this.board, this.result);
    if (isDone) {
      this.#saved.value = kept;
      this.picture.isSaved = false;
    }
    return isDone;
  }

  dispose(): void {
    this.board.dispose();
  }
}

/** The touch-up of a tool's results, one at a time. */
export class TouchUp implements Disposable {
  readonly brushes = new Brushes([revealBrush, repairBrush]);
  readonly open: Signal<Retouched | undefined> = signal<Retouched | undefined>(undefined);
  /** What was painted stays when the user only looks elsewhere. */
  #last: Retouched | undefined;

  readonly #stop: Off;

  constructor(private readonly session: EditorSession) {
    this.#stop = effect(() => {
      if (this.open.value) this.open.value.board.brush = this.brushes.brush.value;
    });
  }

  /** Opens the picture in front. */
  begin(): void {
    const picture = this.session.front.peek();
    const result = picture?.open.peek()?.path;
    if (!picture || result === undefined) return;
    track('NU_click_eraser', { general_record: 1 });
    if (this.#last?.result !== result) {
      this.#last?.dispose();
      this.#last = new Retouched(picture, result);
    }
    this.open.value = this.#last;
  }

  end(): void {
    this.open.value = undefined;
  }

  /** Leaves the touch-up once the file has it. */
  async save(): Promise<void> {
    if (await this.open.peek()?.save()) this.end();
  }

  dispose(): void {
    this.#stop();
    this.end();
    this.#last?.dispose();
    this.#last = undefined;
  }
}

export const touchUpOf = (session: EditorSession): TouchUp => session.keep('touch-up', () => new TouchUp(session));

import { uniqueTime } from '../../../common/unique-time';
import { renderStrokeMask } from '../../../editor/boards/mask-board';
import type { StrokeBoard } from '../../../editor/boards/stroke-board';
import type { Stroke } from '../../../editor/strokes/stroke';
import { texts } from '../../../l10n/texts';
import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { InputLost } from '../engine/input-lost';

/** What was painted on a photo when a job began. Its file is made when the job needs it. */
export class PaintedMask {
  readonly id = uniqueTime();
  readonly strokes: readonly Stroke[];
  #file: Promise<Path> | undefined;
  /** Let go once the file is there: the chain keeps all its masks. */
  #board: StrokeBoard | undefined;

  constructor(
    board: StrokeBoard,
    private readonly folder: Path,
  ) {
    this.#board = board;
    this.strokes = board.strokes.peek().kept;
  }

  readonly file = (): Promise<Path> => {
    this.#file ??= this.#write().catch((failure) => {
      this.#file = undefined;
      throw new InputLost(texts.value.errorTitle, failure);
    });
    return this.#file;
  };

  /** Names it among the values of a choice. */
  toJSON(): number {
    return this.id;
  }

  async #write(): Promise<Path> {
    const path = `${this.folder}/mask_${this.id}.jpg`;
    const mask = await renderStrokeMask(this.#board as StrokeBoard);
    if (!(await pictures.writeJpeg(mask, path, 90))) throw new Error('There is no place for a mask.');
    this.#board = undefined;
    return path;
  }
}

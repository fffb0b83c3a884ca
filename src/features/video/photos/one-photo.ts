import type { Disposable } from '../../../common/scope';
import { signal } from '../../../common/signals';
import { isAnySize } from '../../../editor/crop/cut-sizes';
import { ImageEditor } from '../../../editor/crop/image-editor';
import { drawFreeCut } from '../../../editor/crop/pixel-cap';
import { files, type Path } from '../../../platform/files';
import type { Size } from '../../../platform/window';
import { inputPath } from '../input-files';
import { writeInput } from './photo-clip';

type EditorOptions = ConstructorParameters<typeof ImageEditor>[1];

/** The photo of a panel, with its editor; both change together. */
export class OnePhoto implements Disposable {
  readonly shown = signal<{ path: Path; editor: ImageEditor } | undefined>(undefined);

  constructor(
    private readonly options: EditorOptions,
    path: Path | undefined,
  ) {
    this.put(path);
  }

  put(path: Path | undefined): void {
    const before = this.shown.peek();
    this.shown.value = path === undefined ? undefined : { path, editor: new ImageEditor(path, this.options) };
    before?.editor.dispose();
  }

  /** Writes what is kept of the photo, in a size. Without one, what is neither cut nor too large is copied. */
  async write(stamp: number, size?: Size): Promise<Path> {
    const { path, editor } = this.shown.peek() ?? {};
    if (path === undefined || !editor) throw new Error('There is no photo.');
    const cut = await (size ? editor.exportEditorImage(isAnySize(size) ? undefined : size) : drawFreeCut(editor));
    if (cut) return writeInput(cut, 'photo', stamp, size ? 90 : 100);
    const copy = inputPath('photo', stamp);
    await files.copy(path, copy);
    return copy;
  }

  dispose(): void {
    this.shown.peek()?.editor.dispose();
  }
}

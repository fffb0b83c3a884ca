import { computed, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { uniqueTime } from '../../../common/unique-time';
import type { EditorSnapshot } from '../../../editor/crop/artwork';
import type { Path } from '../../../platform/files';
import { type DrawnPicture, DrawRefusedError, SensitiveContentException } from '../../jobs';
import type { ResultDraw } from './draw';
import type { PictureFile, PictureFileState } from './picture-file';

/** What is to be seen of one picture. */
export type EntryView =
  /** It waits or is being drawn: the ring. */
  | { kind: 'drawing' }
  /** The drawing is done or others are there already: the stars. */
  | { kind: 'arriving' }
  | { kind: 'failed'; why: 'draw' | 'picture' | 'sensitive' }
  /** Making it once more would end in the same way. */
  | { kind: 'refused'; reason: string }
  | { kind: 'ready'; file: PictureFile; isCovered: boolean };

/** One picture of one draw, from its first moment on. */
export class ResultEntry {
  readonly id = uniqueTime();
  /** A new one when the picture is drawn once more after a failure. */
  readonly draw: ReadonlySignal<ResultDraw>;
  /** Its place among the pictures of the draw. */
  readonly place: ReadonlySignal<number>;
  readonly file: Signal<PictureFileState> = signal<PictureFileState>({ kind: 'none' });
  readonly view: ReadonlySignal<EntryView>;
  /** The picture itself, once it is there and may be seen. */
  readonly open: ReadonlySignal<PictureFile | undefined>;
  readonly isSaved: Signal<boolean> = signal(false);
  /** The picture as the user has decorated it. */
  readonly decorated: Signal<Path | undefined> = signal<Path | undefined>(undefined);
  /** What it was decorated with, for the next time. */
  artwork: EditorSnapshot | undefined;
  readonly #part: Signal<{ draw: ResultDraw; place: number }>;

  constructor(
    draw: ResultDraw,
    place: number,
    /** For a large copy: the picture that it was made from. */
    readonly original?: ResultEntry,
  ) {
    this.#part = signal({ draw, place });
    this.draw = computed(() => this.#part.value.draw);
    this.place = computed(() => this.#part.value.place);
    this.view = computed(() => this.#view());
    this.open = computed(() => {
      const view = this.view.value;
      return view.kind === 'ready' && !view.isCovered ? view.file : undefined;
    });
  }

  /** The draw that the user sees it as a part of; a large copy belongs to that of its original. */
  get ownDraw(): ResultDraw {
    return (this.original ?? this).draw.peek();
  }

  /** The picture as the backend told of it. */
  get picture(): DrawnPicture | undefined {
    return this.draw.value.state.value.pictures[this.place.value];
  }

  /** What is seen while the user holds the picture. */
  get before(): Path {
    const file = this.original?.file.peek();
    return file?.kind === 'ready' ? file.file.shown : this.draw.peek().values.photo;
  }

  moveTo(draw: ResultDraw, place: number): void {
    this.file.value = { kind: 'none' };
    this.#part.value = { draw, place };
  }

  #view(): EntryView {
    const file = this.file.value;
    const state = this.draw.value.state.value;
    if (this.picture) {
      if (file.kind === 'ready') return { kind: 'ready', file: file.file, isCovered: this.picture.flagV2 === 1 };
      return file.kind === 'failed' ? { kind: 'failed', why: 'picture' } : { kind: 'arriving' };
    }
    if (state.kind === 'failed' && state.error instanceof DrawRefusedError) {
      return { kind: 'refused', reason: state.error.message };
    }
    if (state.kind === 'failed') {
      return { kind: 'failed', why: state.error instanceof SensitiveContentException ? 'sensitive' : 'draw' };
    }
    if (state.kind === 'done') return { kind: 'failed', why: 'draw' };
    return { kind: state.pictures.length ? 'arriving' : 'drawing' };
  }
}

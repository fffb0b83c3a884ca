import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError, appLogWarning } from '../../common/logger';
import type { Disposable } from '../../common/scope';
import { computed, type Signal, signal, until } from '../../common/signals';
import { ImageEditor } from '../../editor/crop/image-editor';
import type { DecorateExtra, Decoration } from '../../navigation/routes';
import type { ResourcePack, Sticker } from '../../net/api/answers';
import type { PackLayout } from '../../net/resource-packs';
import { dress, undress } from './dress';
import { placeSingle } from './pack-layout';
import { PackPictures } from './pack-pictures';
import type { DecorateServices } from './services';

/** Stands for a photo without any pack. */
export const noPack = '';

/** A photo that is dressed with packs and stickers. */
export class DecorateState implements Disposable {
  readonly editor: ImageEditor;
  readonly packs: Signal<LoadState<readonly ResourcePack[]>> = signal(loading);
  readonly stickers: Signal<LoadState<readonly Sticker[]>> = signal(loading);
  /** The code of the pack that was chosen last. */
  readonly chosen: Signal<string | undefined> = signal<string | undefined>(undefined);
  readonly work: Signal<'fetching' | 'placing' | undefined> = signal<'fetching' | 'placing' | undefined>(undefined);
  /** The stickers that are on their way. */
  readonly coming: Signal<readonly Sticker[]> = signal<readonly Sticker[]>([]);
  /** Ends what an older choice still has to do. */
  #choice = new AbortController();
  #placing: Promise<void> = Promise.resolve();
  /** The code of what is on the photo. */
  #worn: string | undefined;
  #singles = 0;
  /** How many times something that was chosen couldn't be had. */
  #missed = 0;
  readonly #pictures: PackPictures;
  #isGone = false;

  constructor(
    private readonly extra: DecorateExtra,
    private readonly services: DecorateServices,
  ) {
    const { photo, artwork } = extra;
    this.#pictures = new PackPictures(photo);
    this.editor = new ImageEditor(photo, { mode: artwork?.frame ? 'frame' : 'normal', snapshot: artwork });
    void fill(this.packs, services.packs);
    void fill(this.stickers, services.stickers);
    if (!artwork) void this.#greet();
    void this.#findSubject();
  }

  /** Puts a pack on the photo, or takes all off. One that couldn't be had is tried again. */
  async choose(pack: ResourcePack | undefined): Promise<void> {
    const code = pack?.code ?? noPack;
    if (code === this.chosen.peek()) return;
    const signal = this.#begin(code);
    if (!pack) return this.#place(undefined, signal);
    this.work.value = 'fetching';
    const layout = this.services.builtIn(code) ?? (await this.services.load(pack));
    if (signal.aborted) return;
    if (layout) return this.#place(layout, signal);
    this.#giveUp();
  }

  async addSticker(sticker: Sticker): Promise<void> {
    const { imageUrl, rect } = sticker;
    this.coming.value = [...this.coming.peek(), sticker];
    try {
      const source = await this.services.loadSticker(imageUrl);
      await this.#placing;
      const shown = this.editor.editorShownRect();
      if (!shown) return;
      const place = placeSingle(rect, this.#singles++, shown);
      await this.editor.editorAddSticker({ source, ...place }, { isSelected: true });
    } catch (error) {
      if (this.#isGone) return;
      appLogError(`The sticker ${imageUrl} was not placed`, error);
      this.#tellMissing();
    } finally {
      const coming = this.coming.peek();
      this.coming.value = coming.toSpliced(coming.indexOf(sticker), 1);
    }
  }

  /** Waits for all that was chosen. Gives false when some of it couldn't be had, which the user then knows. */
  async whenDressed(): Promise<boolean> {
    const missed = this.#missed;
    const isDressed = computed(() => !this.work.value && !this.coming.value.length);
    await until(isDressed, Boolean);
    return missed === this.#missed;
  }

  /** Fails when there is no room for the file; everything then stays as it is. */
  async save(): Promise<Decoration> {
    const artwork = this.editor.requestEditorSnapshot();
    const picture = await this.editor.exportEditorImage();
    return { path: await this.services.write(picture, this.extra.modelId), artwork };
  }

  dispose(): void {
    this.#isGone = true;
    this.#choice.abort();
    this.#pictures.dispose();
    this.editor.dispose();
  }

  /** Whoever puts a frame on the photo sooner sees its middle there. */
  async #findSubject(): Promise<void> {
    try {
      this.editor.subject = await this.services.findFace(this.extra.photo);
    } catch (error) {
      appLogWarning('Nobody could look for faces', error);
    }
  }

  /** A photo that was never decorated gets a pack that suits its shape. */
  async #greet(): Promise<void> {
    const photo = await until(this.editor.photo, ({ kind }) => kind !== 'loading');
    if (photo.kind !== 'loaded' || this.chosen.peek() !== undefined) return;
    const code = photo.value.width >= photo.value.height ? '10000' : '10001';
    const layout = this.services.builtIn(code);
    if (layout) return this.#place(layout, this.#begin(code));
    const packs = await until(this.packs, ({ kind }) => kind !== 'loading');
    if (packs.kind === 'loaded' && packs.value[0] && this.chosen.peek() === undefined)
      await this.choose(packs.value[0]);
  }

  #begin(code: string): AbortSignal {
    this.#choice.abort();
    this.#choice = new AbortController();
    this.chosen.value = code;
    return this.#choice.signal;
  }

  #place(layout: PackLayout | undefined, signal: AbortSignal): Promise<void> {
    this.work.value = 'placing';
    const place = async () => {
      try {
        if (layout) await dress(this.editor, layout, this.#pictures, signal);
        else undress(this.editor);
        if (signal.aborted) return;
        this.#worn = this.chosen.peek();
        this.work.value = undefined;
      } catch (error) {
        if (signal.aborted) return;
        appLogError('A pack was not placed', error);
        this.#giveUp();
      }
    };
    this.#placing = place();
    return this.#placing;
  }

  #giveUp(): void {
    this.work.value = undefined;
    this.chosen.value = this.#worn;
    this.#tellMissing();
  }

  #tellMissing(): void {
    this.#missed++;
    this.services.tellMissing();
  }
}

async function fill<T>(list: Signal<LoadState<T>>, load: () => Promise<T>): Promise<void> {
  list.value = await load().then(loaded, failed);
}

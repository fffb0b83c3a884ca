import { once } from '../../../common/once';
import type { Disposable } from '../../../common/scope';
import { type Signal, signal } from '../../../common/signals';
import type { DrawModel } from '../../../data/draw-model';
import type { DrawSource, PaintOrder } from '../../../data/photo-draw';
import type { Path } from '../../../platform/files';
import type { Size } from '../../../platform/window';
import type { ResultEntry } from '../result/entry';
import type { PictureFile } from '../result/picture-file';
import { type ClipServices, ShareClip } from './share-clip';
import { type ShareKind, type ShareView, shareKindOf, shareViewsOf } from './views';

/** What the page needs from the rest of the app. */
export interface ShareServices {
  clip: ClipServices;
  /** The address of a page that shows the picture beside its photo. */
  link(): Promise<string>;
  /** Draws the picture with the photo in a round inset. */
  drawInset(): Promise<Path>;
  /** Lets the user decorate the picture; nothing when that was left. */
  decorate(): Promise<Path | undefined>;
  /** The user looks at the clip for the first time. */
  hearOfClip(): void;
  /** The picture lies in the gallery now; a clip of it doesn't count. */
  hearOfSave(): void;
}

/** What can be told of a picture that is shared. */
export interface ShareOrigin {
  drawnFrom: DrawSource | undefined;
  groupId: string | undefined;
}

/** The page on which a picture is shared, in up to four forms. */
export class SharePageState implements Disposable {
  readonly template: DrawModel;
  readonly paint: PaintOrder | undefined;
  /** The user's own. */
  readonly photo: Path;
  /** As it was drawn, with the app's mark. */
  readonly picture: Path;
  readonly size: Size;
  readonly kind: ShareKind;
  readonly views: readonly ShareView[];
  readonly view: Signal<ShareView>;
  readonly decorated: Signal<Path | undefined>;
  readonly clip: ShareClip;
  readonly link: () => Promise<string>;
  readonly inset: () => Promise<Path>;
  readonly hearOfSave: () => void;
  #hasSeenClip = false;
  #isDecorating = false;

  constructor(
    { draw, decorated }: ResultEntry,
    { shown, size }: PictureFile,
    readonly origin: ShareOrigin,
    private readonly services: ShareServices,
  ) {
    const { values } = draw.peek();
    this.template = values.template;
    this.paint = values.paint;
    this.photo = values.photo;
    this.picture = shown;
    this.size = size;
    this.decorated = decorated;
    this.kind = shareKindOf(values.template);
    this.views = shareViewsOf(values.template, values.size, size);
    this.clip = new ShareClip(services.clip);
    this.link = once(services.link);
    this.inset = once(services.drawInset);
    this.hearOfSave = services.hearOfSave;
    this.view = signal<ShareView>(this.views[0] ?? 'original');
    this.#prepare();
  }

  async select(view: ShareView): Promise<void> {
    if (view === 'decorate' && !this.decorated.peek()) return this.decorate();
    this.view.value = view;
    this.#prepare();
  }

  async decorate(): Promise<void> {
    if (this.#isDecorating) return;
    this.#isDecorating = true;
    this.clip.stop();
    const picture = await this.services.decorate().finally(() => {
      this.#isDecorating = false;
    });
    if (picture !== undefined) {
      this.decorated.value = picture;
      this.view.value = 'decorate';
    }
    this.#prepare();
  }

  dispose(): void {
    this.clip.dispose();
  }

  /** The system shares only right after a tap, so what takes time is there before that. */
  #prepare(): void {
    const view = this.view.peek();
    if (view === 'video') {
      if (!this.#hasSeenClip) this.services.hearOfClip();
      this.#hasSeenClip = true;
      void this.clip.make();
    }
    // Whoever then shares it hears of a failure, and has it tried again.
    if (view === 'compare') (this.kind === 'diylab' ? this.inset() : this.link()).catch(() => undefined);
  }
}

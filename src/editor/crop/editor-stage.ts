import type { Source } from '../../platform/pictures';
import { clipped, largestOf, wholeOf } from '../../platform/rects';
import { hostWindow, type Rect, type Size } from '../../platform/window';
import type { Frames } from '../core/frames';
import type { CanvasPicture } from '../core/picture';
import {
  carriedOver,
  centredOn,
  fitted,
  type Limits,
  middleOf,
  moved,
  type Point,
  rectToPhoto,
  rectToView,
  settled,
  toPhoto,
  type View,
  zoomed,
} from '../core/view';
import type { Artwork, Cut } from './artwork';
import type { CropLook } from './crop-overlay';
import type { Scene } from './editor-screen';
import { MovingSight } from './moving-sight';
import { type CropRatioRange, clampRatio, resolveRatioRange } from './ratio-range';
import { type Sticker, stickerContains, stickerSheet } from './sticker';

export interface NewSticker {
  /** One that is open already is closed with the editor. */
  source: Source | CanvasPicture;
  /** On the screen, or on the frame when it is placed there. */
  size: Size;
  /** Of its upper left corner; without it, the sticker comes to lie in the middle. */
  position?: Point;
  fit?: Sticker['fit'];
  isLocked?: boolean;
}

export type Mode = 'crop' | 'doodle' | 'frame' | 'normal';

/** The crop window must stay full of photo. */
const cropLimits: Limits = { fills: true, most: 3 };
const normalLimits: Limits = { fills: false, most: 3 };
/** So must a frame; fingers may look as closely as they like. */
const frameLimits: Limits = { fills: true, most: Infinity };
const dimAtRest = 0.45;
const ratioOf = ({ left, top, right, bottom }: Rect) => (right - left) / (bottom - top);
const nothing: Rect = wholeOf({ width: 0, height: 0 });

/** An artwork on the screen: how it lies there while it is cut, drawn upon or only looked at. */
export class EditorStage {
  selected: Sticker | undefined;
  /** What leaving a mode without a word returns to. */
  #applied: Cut;
  /** Where the fingers were last; the picture settles around it. */
  anchor: Point = { x: 0, y: 0 };
  /** Nothing shows but what is within the cut. */
  isCut = true;
  readonly sight: MovingSight;
  /** The whole canvas, or the last one. */
  area = nothing;
  /** What the crop window may fill. */
  room = nothing;

  constructor(
    readonly artwork: Artwork,
    /** What the page has chosen. */
    private readonly choice: { readonly mode: Mode; readonly range: CropRatioRange },
    readonly look: CropLook,
    private readonly margins: (canvas: Size) => { x: number; y: number },
  ) {
    this.#applied = artwork.cut;
    const photo = artwork.cut.photoPlace;
    this.sight = new MovingSight({ view: { x: 0, y: 0, scale: 1 }, photo, window: nothing, dim: 0 });
  }

  get mode(): Mode {
    return this.choice.mode;
  }

  get hasPlace(): boolean {
    return this.area.right > 0;
  }

  get ratios(): CropRatioRange {
    return resolveRatioRange(this.choice.range, this.artwork.size);
  }

  /** What is kept of the photo, in its own pixels: as it will be when the picture has settled. */
  get window(): Rect {
    if (this.mode !== 'crop') return this.artwork.cut.window;
    if (!this.hasPlace) return this.#allowed(this.artwork.cut.window);
    const { view, window } = this.sight.goal;
    const rest = this.filling(window, view, this.anchor);
    // A finger may have stopped the window on its way to another shape.
    return this.#allowed(clipped(rectToPhoto(rest, window), this.artwork.size));
  }

  /** Shows everything at its place on a canvas that is new. On one that has changed its size, it glides there. */
  fillCanvas(size: Size, frames: Frames): void {
    const { window, area: before } = this;
    const { x, y } = this.margins(size);
    const how = this.sight.frames === frames ? 'goTo' : 'show';
    this.sight.frames = frames;
    this.area = wholeOf(size);
    this.room = { left: x, top: y, right: this.area.right - x, bottom: this.area.bottom - y };
    if (this.mode === 'crop') {
      this.isCut = false;
      this.sight[how]({ ...this.#cropSight(window), dim: dimAtRest });
    } else if (before.right) {
      this.sight[how]({ view: carriedOver(this.sight.goal.view, window, before, this.area, normalLimits) });
    } else this.sight.show({ view: fitted(window, this.area, false) });
  }

  /** Everything keeps its place for the next canvas. */
  leaveCanvas(): void {
    this.sight.arrive();
    this.sight.frames = undefined;
  }

  /** The page has changed the mode. */
  changeMode(previous: Mode): void {
    this.sight.hold();
    if (this.mode === 'crop') {
      this.selected = undefined;
      this.#openCrop();
      return;
    }
    if (this.isFraming) this.#setCut(this.artwork.cut, this.artwork.cut);
    else if (this.mode !== 'frame') this.#setCut(this.#applied);
    this.isCut = true;
    if (this.mode !== 'doodle' || previous === 'crop' || previous === 'frame') this.showAll();
  }

  /** Keeps what a mode has made of the cut. */
  apply(): void {
    const cut = { ...this.artwork.cut, window: this.window };
    this.#setCut(cut, cut);
  }

  /** The photo fills the frame, which shows its middle, or a part that is worth more. */
  setFrame(frame: CanvasPicture, part?: Rect): void {
    const whole = wholeOf(this.artwork.size);
    const window = centredOn(largestOf(frame.size.width / frame.size.height, whole), middleOf(part ?? whole), whole);
    this.#setCut({ ...this.artwork.whole, window, frame });
    this.showAll();
  }

  clearFrame(): void {
    if (!this.artwork.cut.frame) return;
    this.#setCut(this.artwork.whole, this.artwork.whole);
    this.showAll();
  }

  /** Goes back to the whole photo, or as much of it as the ratios allow. */
  resetCrop(): void {
    this.sight.hold();
    this.isCut = false;
    this.sight.goTo({ ...this.#cropSight(wholeOf(this.artwork.size)), dim: dimAtRest });
  }

  /** Shows all that is kept. */
  showAll(): void {
    this.sight.hold();
    this.sight.goTo({ view: fitted(this.artwork.cut.window, this.area, false) });
  }

  /** The fingers have taken hold of the picture. */
  hold(): void {
    this.sight.hold();
    if (this.mode === 'crop') this.isCut = false;
  }

  /** The fingers have left it. */
  settle(): void {
    const { view, window } = this.sight.goal;
    if (this.mode === 'crop') {
      this.sight.goTo({ view: this.filling(window, view, this.anchor), dim: dimAtRest });
      this.sight.plan(800, () => this.#centreCrop());
    } else if (this.isFraming) {
      const { window, photoPlace } = this.artwork.cut;
      this.sight.goTo({ view: fitted(window, this.area, false), photo: photoPlace });
    } else {
      this.sight.goTo({ view: settled(view, this.artwork.cut.window, this.area, normalLimits, this.anchor) });
    }
  }

  /** Fingers move the photo below its frame. */
  get isFraming(): boolean {
    return this.mode === 'frame' && this.artwork.cut.frame !== undefined;
  }

  movePhoto(factor: number, anchor: Point, by: Point): void {
    const photo = moved(zoomed(this.sight.shown.photo, factor, anchor), by);
    this.artwork.cut = { ...this.artwork.cut, photoPlace: this.#underFrame(photo) };
    this.sight.show({ photo });
  }

  /** Where the photo comes to rest so that no edge of it can be seen. */
  #underFrame(photo: View): View {
    const { cut, size } = this.artwork;
    const { left, top, right, bottom } = cut.window;
    // What is saved has whole pixels.
    const window = { left: Math.floor(left), top: Math.floor(top), right: Math.ceil(right), bottom: Math.ceil(bottom) };
    return settled(photo, wholeOf(size), window, frameLimits, toPhoto(this.sight.shown.view, this.anchor));
  }

  /** The view, changed as little as it takes to fill a crop window with photo. */
  filling(window: Rect, view: View, anchor: Point): View {
    return settled(view, wholeOf(this.artwork.size), window, cropLimits, anchor);
  }

  /** Puts a new sticker on top: at its own size on the screen, or where it belongs on the frame. */
  place(picture: CanvasPicture, sticker: NewSticker, isOnFrame: boolean): void {
    const { size, position, fit = 'scale-down', isLocked = false } = sticker;
    const { frame, window } = this.artwork.cut;
    const { area, view } = this.#onScreen;
    const isFramed = isOnFrame && frame;
    const scale = isFramed ? (window.right - window.left) / frame.size.width : 1 / view.scale;
    const middle = { x: (area.right - size.width) / 2, y: (area.bottom - size.height) / 2 };
    const corner = isFramed
      ? { x: window.left + (position?.x ?? 0) * scale, y: window.top + (position?.y ?? 0) * scale }
      : toPhoto(view, position ?? middle);
    const center = { x: corner.x + (size.width * scale) / 2, y: corner.y + (size.height * scale) / 2 };
    const placed = { picture, size, fit, isLocked, center, scale, angle: 0, isMirrored: false };
    this.artwork.stickers = [...this.artwork.stickers, placed];
    this.sight.frames?.ask();
  }

  /** What the canvas shows of all that is kept. */
  get shownRect(): Rect {
    const { area, view } = this.#onScreen;
    return clipped(rectToView(view, this.artwork.cut.window), { width: area.right, height: area.bottom });
  }

  /** The uppermost sticker that can be touched there. */
  stickerAt(place: Point): Sticker | undefined {
    return this.artwork.stickers.findLast((sticker) => !sticker.isLocked && stickerContains(sticker, place));
  }

  /** The chosen one comes to lie on top. While the photo is cut, nobody can touch it. */
  select(sticker: Sticker | undefined): void {
    this.selected = this.mode === 'crop' ? undefined : sticker;
    const { stickers } = this.artwork;
    if (sticker) this.artwork.stickers = [...stickers.filter((other) => other !== sticker), sticker];
    this.sight.frames?.ask();
  }

  change(sticker: Sticker, change: Partial<Sticker>): void {
    Object.assign(sticker, change);
    this.sight.frames?.ask();
  }

  remove(sticker: Sticker): void {
    if (this.selected === sticker) this.selected = undefined;
    this.artwork.stickers = this.artwork.stickers.filter((other) => other !== sticker);
    sticker.picture.close();
    this.sight.frames?.ask();
  }

  dispose(): void {
    this.#setCut(this.#applied);
    this.artwork.dispose();
  }

  get scene(): Scene {
    const { view, photo, window, dim } = this.sight.shown;
    const { artwork, isCut, look } = this;
    const canvas = { width: this.area.right, height: this.area.bottom };
    return {
      view,
      part: isCut ? clipped(rectToView(view, artwork.cut.window), canvas) : this.area,
      ground: artwork.ground(isCut, photo),
      line: artwork.doodles.current,
      stickers: artwork.stickers.map(stickerSheet),
      selected: this.selected,
      crop: this.mode === 'crop' && !isCut ? { window, dim, look } : undefined,
    };
  }

  /** Without a canvas, the picture lies as it would on a whole screen. */
  get #onScreen(): { area: Rect; view: View } {
    if (this.hasPlace) return { area: this.area, view: this.sight.goal.view };
    const area = wholeOf(hostWindow.metrics().size);
    return { area, view: fitted(this.artwork.cut.window, area, false) };
  }

  /** Closes the frames that are left behind. */
  #setCut(cut: Cut, applied = this.#applied): void {
    for (const frame of new Set([this.artwork.cut.frame, this.#applied.frame])) {
      if (frame !== cut.frame && frame !== applied.frame) frame?.close();
    }
    this.artwork.cut = cut;
    this.#applied = applied;
    this.sight.show({ photo: cut.photoPlace });
  }

  /** The picture moves first; then all that was cut off appears around it. */
  #openCrop(): void {
    const { window } = this.artwork.cut;
    const sight = this.#cropSight(window);
    this.sight.show({ window: sight.window, dim: this.artwork.isWhole(window) ? 0 : 1 });
    this.sight.goTo(sight);
    this.sight.plan(350, () => this.#uncut());
  }

  #uncut(): void {
    this.isCut = false;
    this.sight.goTo({ dim: dimAtRest });
  }

  /** Lets a crop window that was made smaller fill its room again. */
  #centreCrop(): void {
    this.sight.goTo(this.#cropSight(this.window));
  }

  /** As much of a part as has a shape that the page allows. */
  #allowed(part: Rect): Rect {
    return largestOf(clampRatio(ratioOf(part), this.ratios), part);
  }

  #cropSight(part: Rect) {
    const shown = this.#allowed(part);
    const window = largestOf(ratioOf(shown), this.room);
    return { view: this.filling(window, fitted(shown, window, false), middleOf(window)), window };
  }
}

import { type Clock, systemClock } from '../../common/clock';
import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import type { Disposable, Off } from '../../common/scope';
import { signal } from '../../common/signals';
import type { FaceSides } from '../../media/faces/sides';
import { files } from '../../platform/files';
import type { Source } from '../../platform/pictures';
import { areaOf, wholeOf } from '../../platform/rects';
import { hostWindow, type Rect, type Size } from '../../platform/window';
import type { DrawsItself } from '../CanvasView';
import { CanvasPicture } from '../core/picture';
import { type Sheet, sheetAt } from '../core/sheets';
import { readTouches, type TouchPoint, type TouchReactions } from '../core/touches';
import { around, fitted, moveTime, type Pace, toPhoto, type View } from '../core/view';
import { ZoomCanvas } from '../core/zoom-canvas';
import { type Closeness, doubleTapped, faceAt, lookAt, regionAt } from './close-looks';
import { FaceMarks, type Marked } from './face-marks';
import { SharpPart } from './sharp-part';

interface ViewerKind extends Closeness {
  pace: Pace;
  /** Chooses the largest region, and shows all of them; a tap on one looks at it, also when it is chosen. */
  choosesItself: boolean;
  /** Which region a tap means. */
  regionAt: typeof regionAt;
}

/** For a close look at a photo. */
export const closeLook: ViewerKind = {
  most: 8,
  isTapFull: false,
  pace: { pixel: 4, scale: 400 },
  choosesItself: false,
  regionAt,
};

/** For choosing one of the faces in a photo. */
export const faceChoice: ViewerKind = {
  most: 2,
  isTapFull: true,
  pace: { pixel: 5, scale: 500 },
  choosesItself: true,
  regionAt: faceAt,
};

/** A photo to look at closely, and regions of it to choose from. */
export class PhotoViewer implements DrawsItself, Disposable {
  readonly photo = signal<LoadState<Size>>(loading);
  /** The chosen one, in the photo's pixels. */
  readonly region = signal<Rect | undefined>(undefined);
  /** The last one that the user has tapped. */
  readonly tapped = signal<Rect | undefined>(undefined);
  readonly #zoom: ZoomCanvas;
  readonly #marks = new FaceMarks();
  /** Only draws; another one reads the touches. */
  readonly picture: DrawsItself = { attach: (element) => this.#zoom.show(element) };
  readonly touches: TouchReactions;
  #source: Source | undefined;
  /** The latest one; what comes of others is too late. */
  #opening: object | undefined;
  #stopWatching: Off = () => undefined;
  #picture: CanvasPicture | undefined;
  #sharpPart: SharpPart | undefined;
  #marked: Marked = { faces: [], chosen: undefined, sides: undefined };
  /** Is seen from near at first. */
  #home: Rect | undefined;
  #cancelLook: Off = () => undefined;
  /** Where the picture was going when a finger came down. */
  #goal: View | undefined;
  #lastTap: TouchPoint | undefined;
  #isHeld = false;

  constructor(
    private readonly kind = closeLook,
    private readonly clock: Clock = systemClock,
  ) {
    this.#zoom = new ZoomCanvas({
      limits: { fills: false, most: kind.most },
      pace: kind.pace,
      sheets: (seen) => this.#sheets(seen),
      above: this.#marks.element,
      home: (photo, area) => this.#homeIn(photo, area),
    });
    const { touches } = this.#zoom;
    this.touches = {
      ...touches,
      start: (at) => {
        this.#isHeld = true;
        this.#cancelLook();
        this.#goal = this.#zoom.isMoving ? this.#zoom.restingView : undefined;
        touches.start(at);
      },
      end: (at, isTap) => isTap && this.#tap(at),
      rest: () => {
        this.#isHeld = false;
        touches.rest();
      },
    };
  }

  /** How the photo lies on the screen. */
  get view(): View {
    return this.#zoom.view;
  }

  attach(element: HTMLCanvasElement): Off {
    const leave = this.#zoom.show(element);
    const stop = readTouches(element, this.touches, { waits: true });
    return () => {
      stop();
      this.#isHeld = false;
      leave();
    };
  }

  /**
   * Shows another photo when it is there; one of the same shape is seen from as near as the one before. So is a file that
   * is written anew.
   */
  async show(source: Source): Promise<void> {
    if (source === this.#source) return;
    this.#source = source;
    this.#stopWatching();
    if (typeof source === 'string') this.#stopWatching = files.onWritten(source, () => void this.#open(source));
    this.photo.value = loading;
    await this.#open(source);
  }

  async #open(source: Source): Promise<void> {
    const opening = {};
    this.#opening = opening;
    try {
      const picture = await CanvasPicture.open(source);
      if (opening !== this.#opening) return picture.close();
      this.#put(picture);
      this.photo.value = loaded(picture.size);
      if (this.kind.choosesItself) this.#lookSoon();
    } catch (error) {
      if (opening !== this.#opening) return;
      appLogError('A photo to look at could not be opened', error);
      this.#put(undefined);
      this.photo.value = failed(error);
    }
  }

  /** What can be chosen by a tap, in the photo's pixels. */
  offerRegions(regions: readonly Rect[]): void {
    if (regions === this.#marked.faces) return;
    this.#marked = { faces: regions, chosen: this.region.value, sides: undefined };
    const largest = regions.toSorted((a, b) => areaOf(b) - areaOf(a)).at(0);
    if (this.kind.choosesItself) {
      this.#choose(largest);
      this.#lookSoon();
    } else if (this.region.value && !regions.includes(this.region.value)) this.#choose(undefined);
    this.#zoom.repaint();
  }

  /** Marks the faces among the regions by their sides, and the others by corners. Without it nothing is marked. */
  markRegions(sides: ReadonlyMap<Rect, FaceSides> | undefined): void {
    this.#marked = { ...this.#marked, sides };
    this.#zoom.repaint();
  }

  /** Moves the picture as far as its edges allow, and gives how far it went to the side. */
  slide(x: number, y: number): number {
    return this.#zoom.slide({ x, y });
  }

  goHome(): void {
    this.#zoom.goHome();
  }

  /** Comes close to a region that is small, which is its home from then on; otherwise that is the whole photo. */
  settleOn(region: Rect | undefined): void {
    if (region === this.#home) return;
    this.#home = region;
    const { photo, area } = this.#zoom;
    if (photo && area) this.#goTo(this.#homeIn(photo, area));
  }

  dispose(): void {
    this.#cancelLook();
    this.#stopWatching();
    this.#source = this.#opening = undefined;
    this.#zoom.freeze();
    this.#put(undefined);
  }

  #put(picture: CanvasPicture | undefined): void {
    this.#sharpPart?.dispose();
    this.#picture?.close();
    this.#picture = picture;
    this.#sharpPart = picture && new SharpPart(picture, this.clock, () => this.#zoom.repaint());
    this.#zoom.setPhoto(picture?.size);
  }

  #choose(region: Rect | undefined): void {
    this.region.value = region;
    this.#marked = { ...this.#marked, chosen: region };
    this.#zoom.repaint();
  }

  #lookSoon(): void {
    this.#cancelLook();
    const corners = this.#marked.faces.flatMap(({ left, top, right, bottom }) => [
      { x: left, y: top },
      { x: right, y: bottom },
    ]);
    if (!corners.length) return;
    this.#cancelLook = this.clock.after(
      150,
      () => !this.#isHeld && !this.#zoom.isMoving && this.#lookAt(around(corners, 0)),
    );
  }

  #lookAt(region: Rect): void {
    const { photo, area } = this.#zoom;
    if (photo && area) this.#goTo(lookAt(region, photo, area, this.kind.most));
  }

  #homeIn(photo: Size, area: Size): View {
    const whole = fitted(wholeOf(photo), wholeOf(area), false);
    const near = this.#home && lookAt(this.#home, photo, area, this.kind.most, 0.8);
    // What is large enough is better seen with all around it.
    return near && near.scale > 1.5 * whole.scale ? near : whole;
  }

  #goTo(view: View): void {
    this.#zoom.moveTo(view, moveTime(this.view, view, this.kind.pace) && 300);
  }

  #tap(at: TouchPoint): void {
    const { view, photo, area } = this.#zoom;
    const last = this.#lastTap;
    const isDouble = last && at.time - last.time < 300 && Math.hypot(at.x - last.x, at.y - last.y) < 50;
    this.#lastTap = isDouble ? undefined : at;
    const region = photo && this.kind.regionAt(this.#marked.faces, toPhoto(view, at));
    // The second tap of two often comes while the first one's answer is under way.
    if (this.#goal) this.#zoom.moveTo(this.#goal);
    else if (isDouble && photo && area) this.#zoom.moveTo(doubleTapped(view, at, photo, area, this.kind));
    else if (region && (this.kind.choosesItself || region !== this.region.value)) {
      this.#choose(region);
      this.tapped.value = region;
      this.#lookAt(region);
    }
  }

  #sheets(seen: Rect): Sheet[] {
    this.#showMarks();
    if (!this.#picture) return [];
    const { copy, size } = this.#picture;
    const pixel = this.view.scale * hostWindow.metrics().pixelRatio;
    return [sheetAt(wholeOf(size), copy), ...(this.#sharpPart?.sheets(seen, pixel) ?? [])];
  }

  #showMarks(): void {
    const { photo, area } = this.#zoom;
    this.#marks.element.style.visibility = photo ? 'visible' : 'hidden';
    if (!photo || !area) return;
    const home = fitted(wholeOf(photo), wholeOf(area), false).scale;
    this.#marks.show(this.#marked, this.view, home, area);
  }
}

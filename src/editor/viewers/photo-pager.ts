import { clamp } from '../../common/numbers';
import type { Disposable, Off } from '../../common/scope';
import { signal } from '../../common/signals';
import type { Source } from '../../platform/pictures';
import type { Rect } from '../../platform/window';
import { motionTime } from '../../ui/motion';
import { readTouches, type TouchPoint } from '../core/touches';
import type { Point } from '../core/view';
import { dragged, pageAfterSwipe } from './pages';
import { PhotoViewer } from './photo-viewer';

export interface Page {
  /** By which the page in front is known again when others before it come or go. */
  id?: string | number | undefined;
  photo?: Source | undefined;
  /** Of the photo: is seen from near, if it is small. */
  part?: Rect | undefined;
  /** Fingers neither zoom nor move its photo. */
  isStill?: boolean;
}

/** Between two pages, in pixels. */
const gap = 16;

/** From the first page to another, as a length of CSS. */
export const wayTo = (position: number): string => `calc(${position} * (100% + ${gap}px))`;

const shift = (position: number) => `translateX(${wayTo(-position)})`;

/** Photos side by side: a finger moves the one it has zoomed up to its edge, and from there turns the pages. */
export class PhotoPager implements Disposable {
  readonly page = signal(0);
  /** On the way to a page further off, the one that is left stands in for the last one before it. */
  readonly left = signal<{ page: number; place: number } | undefined>(undefined);
  canSwipe = true;
  #pages: readonly Page[] = [];
  readonly #viewers = new Map<number, PhotoViewer>();
  #track: HTMLElement | undefined;
  /** In pages from the first one. */
  #position = 0;
  #move: { from: number; animation: Animation } | undefined;
  /** Of the one finger, as long as they tell how fast it is. */
  #trail: TouchPoint[] = [];

  /** The track holds the pages and is moved; the box around it is touched. */
  attach(box: HTMLElement, track: HTMLElement): Off {
    this.#track = track;
    this.#place(this.page.value);
    let wasMoving = false;
    let speed = 0;
    /** Where the finger has led the pages. */
    let last: Point = { x: 0, y: 0 };
    const stop = readTouches(
      box,
      {
        start: (at) => {
          wasMoving = this.#move !== undefined;
          this.#hold();
          speed = 0;
          this.#trail = [at];
          last = at;
          this.#touched?.touches.start?.(at);
        },
        move: (places, to) => {
          const now = places.at(-1)?.time ?? 0;
          this.#trail = [...this.#trail, ...places].filter(({ time }) => now - time < 100);
          this.#drag(to.x - last.x, to.y - last.y, box.clientWidth + gap);
          last = to;
        },
        end: (at, isTap) => {
          const [first] = this.#trail;
          if (isTap && !wasMoving) this.#touched?.touches.end?.(at, true);
          else if (first && at.time > first.time) {
            speed = ((first.x - at.x) / (at.time - first.time) / box.clientWidth) * 1000;
          }
        },
        pinch: (change) => this.#touched?.touches.pinch?.(change),
        rest: () => {
          this.#touched?.touches.rest?.();
          this.#goTo(pageAfterSwipe(this.#position, speed, this.#last), 200);
          speed = 0;
        },
      },
      { waits: true },
    );
    return () => {
      stop();
      this.#hold();
      this.#track = undefined;
    };
  }

  /** The pages may change at any time; one that keeps its photo stays as it is. */
  show(pages: readonly Page[]): void {
    const id = this.#pages[this.page.value]?.id;
    this.#pages = pages;
    const place = id === undefined ? -1 : pages.findIndex((page) => page.id === id);
    if (place >= 0 && place !== this.page.value) this.#renumber(place - this.page.value);
    if (this.page.value > this.#last) this.turnTo(this.#last, false);
    for (const [index, viewer] of this.#viewers) this.#fill(index, viewer);
  }

  viewerOf(page: number): PhotoViewer {
    const known = this.#viewers.get(page);
    if (known) return known;
    const viewer = new PhotoViewer();
    this.#viewers.set(page, viewer);
    this.#fill(page, viewer);
    return viewer;
  }

  turnTo(page: number, isAnimated = true): void {
    const to = clamp(page, 0, this.#last);
    const from = this.page.value;
    this.#hold();
    if (isAnimated && Math.abs(to - from) > 1) {
      const place = to - Math.sign(to - from);
      this.left.value = { page: from, place };
      this.#place(place);
    }
    this.page.value = to;
    if (isAnimated) this.#goTo(to, 300);
    else this.#arrive();
  }

  dispose(): void {
    for (const viewer of this.#viewers.values()) viewer.dispose();
    this.#viewers.clear();
  }

  /** The last page; the first one, as long as there are none. */
  get #last(): number {
    return Math.max(0, this.#pages.length - 1);
  }

  get #touched(): PhotoViewer | undefined {
    const page = this.page.value;
    return this.#pages[page]?.isStill ? undefined : this.#viewers.get(page);
  }

  #renumber(by: number): void {
    const viewers = [...this.#viewers];
    this.#viewers.clear();
    for (const [page, viewer] of viewers) this.#viewers.set(page + by, viewer);
    this.#hold();
    this.page.value += by;
    this.#arrive();
  }

  #fill(page: number, viewer: PhotoViewer): void {
    const { photo, part } = this.#pages[page] ?? {};
    if (!photo) return;
    viewer.settleOn(part);
    void viewer.show(photo);
  }

  #drag(x: number, y: number, width: number): void {
    this.#touched?.slide(0, y);
    const position = dragged(this.#position, -x / width, this.#last, (step) =>
      this.#touched ? -this.#touched.slide(-step * width, 0) / width : 0,
    );
    if (!this.canSwipe) return;
    this.#place(position);
    this.page.value = clamp(Math.round(position), 0, this.#last);
  }

  #place(position: number): void {
    this.#position = position;
    if (this.#track) this.#track.style.transform = shift(position);
  }

  /** Stops the pages where they are; a way that leads past others is cut short. */
  #hold(): void {
    if (!this.#move) return;
    const { from, animation } = this.#move;
    const part = animation.effect?.getComputedTiming().progress ?? 1;
    this.#move = undefined;
    animation.cancel();
    if (this.left.value) this.#arrive();
    else this.#place(from + (this.#position - from) * part);
  }

  #goTo(page: number, duration: number): void {
    this.page.value = page;
    const from = this.#position;
    this.#place(page);
    if (!this.#track || Math.abs(page - from) < 0.008) {
      this.#arrive();
      return;
    }
    const animation = this.#track.animate([{ transform: shift(from) }, { transform: shift(page) }], {
      duration: motionTime(this.#track, duration),
      easing: 'ease-out',
    });
    this.#move = { from, animation };
    animation.onfinish = () => {
      this.#move = undefined;
      this.#arrive();
    };
  }

  /** Photos that are out of sight are seen whole again, and those further off are closed. */
  #arrive(): void {
    const page = this.page.value;
    this.#place(page);
    this.left.value = undefined;
    for (const [index, viewer] of this.#viewers) {
      if (index !== page) viewer.goHome();
      if (Math.abs(index - page) <= 1) continue;
      viewer.dispose();
      this.#viewers.delete(index);
    }
  }
}

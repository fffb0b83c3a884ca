import type { Off } from '../common/scope';
import { record } from './journal';

export interface Size {
  width: number;
  height: number;
}
export interface Rect {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
export type LifecycleState = 'resumed' | 'inactive' | 'hidden' | 'paused' | 'detached';

interface HostWindow {
  lockPortrait(): Promise<void>;
  /** Takes the launch picture away, which stands until the first page is there. */
  releaseFirstFrame(): void;
  setSystemBars(shown: ('top' | 'bottom')[], dark: boolean): void;
  /** Keeps the menu away that a browser opens at a long press on a picture. Texts that can be selected keep theirs. */
  forgoPictureMenu(): void;
  /** Keeps the browser from leaving the app for a file that is dropped on it. `takesFiles` of `ui/` takes some. */
  forgoDroppedFiles(): void;
  onLifecycle(callback: (state: LifecycleState) => void): Off;
  /** The size is that of the screen, which may be smaller than the window. */
  metrics(): { size: Size; pixelRatio: number; insets: { top: number; bottom: number }; textScale: number };
  /** Where an element lies on the screen. `position: fixed` counts from the same corner. */
  placeOf(element: Element): DOMRect;
  onMetrics(callback: () => void): Off;
  /** Gives true when the app has left the screen but goes on. */
  moveToBackground(): Promise<boolean>;
}

function cssPixels(property: string): number {
  return Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue(property)) || 0;
}

let measured: ReturnType<HostWindow['metrics']> | undefined;

/** Asking makes the browser lay the page out at once, so what it said is kept until the window changes. */
function measure(): ReturnType<HostWindow['metrics']> {
  // Heard before all others who want to know the new sizes.
  addEventListener('resize', forget, { capture: true, once: true });
  const { maxWidth, maxHeight } = getComputedStyle(document.body);
  return {
    size: {
      width: Math.min(innerWidth, Number.parseFloat(maxWidth) || Infinity),
      height: Math.min(innerHeight, Number.parseFloat(maxHeight) || Infinity),
    },
    pixelRatio: devicePixelRatio,
    insets: { top: cssPixels('--inset-top'), bottom: cssPixels('--inset-bottom') },
    textScale: 1,
  };
}
function forget(): void {
  measured = undefined;
}

export const hostWindow: HostWindow = {
  async lockPortrait() {
    // Only an installed app may do this; its manifest asks for portrait as well.
    const orientation = screen.orientation as ScreenOrientation & { lock?(to: 'portrait'): Promise<void> };
    await orientation?.lock?.('portrait').catch(() => undefined);
  },

  releaseFirstFrame() {
    const picture = document.getElementById('launch');
    if (!picture) return;
    picture.dataset.leaving = 'true';
    setTimeout(() => picture.remove(), 300);
  },

  setSystemBars(_shown, dark) {
    document.querySelector('meta[name="theme-color"]')?.setAttribute('content', dark ? '#000000' : '#ffffff');
  },

  forgoPictureMenu() {
    addEventListener('contextmenu', (event) => {
      const isTouch = (event as PointerEvent).pointerType === 'touch';
      if (isTouch && getComputedStyle(event.target as Element).userSelect === 'none') event.preventDefault();
    });
  },

  forgoDroppedFiles() {
    const keep = (event: DragEvent) => {
      if (!event.dataTransfer?.types.includes('Files')) return;
      event.preventDefault();
      const isTaken = (event.target as Element).closest('[data-takes-files]');
      event.dataTransfer.dropEffect = isTaken ? 'copy' : 'none';
    };
    addEventListener('dragover', keep);
    addEventListener('drop', keep);
  },

  onLifecycle(callback) {
    const end = new AbortController();
    let last: LifecycleState | undefined;
    const tell = (state: LifecycleState) => {
      if (state === last) return;
      last = state;
      callback(state);
    };
    const follow = () => tell(document.visibilityState === 'hidden' ? 'paused' : 'resumed');
    document.addEventListener('visibilitychange', follow, end);
    addEventListener('pagehide', () => tell('paused'), end);
    addEventListener('pageshow', follow, end);
    return () => end.abort();
  },

  metrics() {
    measured ??= measure();
    return measured;
  },

  onMetrics(callback) {
    addEventListener('resize', callback);
    return () => removeEventListener('resize', callback);
  },

  placeOf(element) {
    const { x, y, width, height } = element.getBoundingClientRect();
    const screen = document.body.getBoundingClientRect();
    return new DOMRect(x - screen.x, y - screen.y, width, height);
  },

  async moveToBackground() {
    record('hostWindow', 'moveToBackground');
    return true;
  },
};

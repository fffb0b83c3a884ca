import { motionTime } from './motion';

type Axis = 'x' | 'y';
/** What styles and scripts call the same thing along either axis. */
const names = {
  x: { pan: 'pan-x', overflow: 'overflowX', overscroll: 'overscrollBehaviorX' },
  y: { pan: 'pan-y', overflow: 'overflowY', overscroll: 'overscrollBehaviorY' },
} as const;

/** So far from its first place the mouse drags, and is no tap any more. */
const threshold = 8;
/** How long a list that is let go would run on at its first speed, in milliseconds. */
const momentum = 325;

/** Where a list stands, and how far it can go. */
const placeOf = (list: Element, axis: Axis): number => (axis === 'x' ? list.scrollLeft : list.scrollTop);
const endOf = (list: Element, axis: Axis): number =>
  axis === 'x' ? list.scrollWidth - list.clientWidth : list.scrollHeight - list.clientHeight;

/** What a finger would scroll that moves by `way`: the nearest list that can go there, or else the nearest one. */
function listToScroll(from: Element, axis: Axis, way: number): HTMLElement | undefined {
  const { pan, overflow, overscroll } = names[axis];
  let nearest: HTMLElement | undefined;
  for (let element: Element | null = from; element; element = element.parentElement) {
    const style = getComputedStyle(element);
    const isPannable = /auto|manipulation/.test(style.touchAction) || style.touchAction.includes(pan);
    if (!nearest && !isPannable) return;
    const end = endOf(element, axis);
    if (end < 1 || !/auto|scroll/.test(style[overflow]) || !(element instanceof HTMLElement)) continue;
    nearest ??= element;
    const place = placeOf(element, axis);
    if (way > 0 ? place > 0 : place < end - 1) return element;
    if (style[overscroll] !== 'auto') break;
  }
  return nearest;
}

/** A list that follows the mouse and, let go, runs on to where it may rest. */
class Drag {
  /** Where it rested last, or will once it has run out. */
  #start: number;
  /** Where the mouse was during the last moments. */
  #trail: { at: number; time: number }[] = [];
  #frame = 0;
  isRunning = false;

  constructor(
    readonly list: HTMLElement,
    readonly axis: Axis,
  ) {
    this.#start = placeOf(list, axis);
    this.#letRest(false);
  }

  /** Whether the list goes by itself to the nearest place where it may rest. */
  #letRest(may: boolean): void {
    this.list.style.scrollSnapType = may ? '' : 'none';
  }

  #scroll(how: 'scrollBy' | 'scrollTo', way: number): void {
    this.list[how]({ [this.axis === 'x' ? 'left' : 'top']: way, behavior: 'instant' });
  }

  /** The mouse takes it, perhaps while it still runs. */
  hold(): void {
    cancelAnimationFrame(this.#frame);
    this.isRunning = false;
    this.#trail = [];
  }

  follow({ clientX, clientY, timeStamp: time }: PointerEvent): void {
    const at = this.axis === 'x' ? clientX : clientY;
    const last = this.#trail.at(-1);
    this.#trail = [...this.#trail.filter((point) => time - point.time < 100), { at, time }];
    if (last) this.#scroll('scrollBy', last.at - at);
  }

  /** In pixels a millisecond; none once the mouse has stopped. */
  #speed(now: number): number {
    const [first] = this.#trail;
    const last = this.#trail.at(-1);
    if (!first || !last || first === last || now - last.time > 50) return 0;
    return (first.at - last.at) / (last.time - first.time);
  }

  /** Where it comes to rest after `way` more. The browser itself tries that out, before anything is painted. */
  #goal(way: number): number {
    const here = placeOf(this.list, this.axis);
    const wholeWay = here + way - this.#start;
    this.#letRest(true);
    if (wholeWay * way > 0) {
      this.#scroll('scrollTo', this.#start);
      this.#scroll('scrollBy', wholeWay);
    } else this.#scroll('scrollTo', here + way);
    const goal = placeOf(this.list, this.axis);
    this.#letRest(false);
    this.#scroll('scrollTo', here);
    return goal;
  }

  release(now: number): void {
    const speed = this.#speed(now);
    const goal = this.#goal(speed * momentum);
    this.#start = goal;
    const way = goal - placeOf(this.list, this.axis);
    const pace = motionTime(this.list, Math.min(momentum, Math.max(100, way / speed || 0)));
    const start = performance.now();
    let shown = placeOf(this.list, this.axis);
    const run = () => {
      const left = way * Math.exp((start - performance.now()) / pace);
      const isThere = Math.abs(left) < 0.5;
      // Whoever else scrolls it meanwhile has a reason to.
      const isTaken = Math.abs(placeOf(this.list, this.axis) - shown) > 1;
      if (!isTaken) this.#scroll('scrollTo', isThere ? goal : goal - left);
      shown = placeOf(this.list, this.axis);
      this.isRunning = !isTaken && !isThere;
      if (this.isRunning) this.#frame = requestAnimationFrame(run);
      else this.#letRest(true);
    };
    run();
  }
}

/** Lets a mouse drag all that scrolls, as a finger does. Text that can be selected still is. */
export function scrollWithMouse(): void {
  /** Held down, and not moved by much yet. */
  let press: PointerEvent | undefined;
  let drag: Drag | undefined;
  let isDragging = false;

  function take(event: PointerEvent, next: Drag): void {
    isDragging = true;
    drag = next;
    drag.hold();
    drag.list.setPointerCapture(event.pointerId);
  }

  function begin(event: PointerEvent): void {
    const { target, pointerType, button } = event;
    if (pointerType !== 'mouse' || button !== 0 || !(target instanceof Element)) return;
    if (getComputedStyle(target).userSelect !== 'none') return;
    if (drag?.isRunning && drag.list.contains(target)) take(event, drag);
    else press = event;
  }

  function follow(event: PointerEvent): void {
    if (press) leave(press, event);
    if (isDragging) drag?.follow(event);
  }

  function leave({ target, clientX, clientY }: PointerEvent, event: PointerEvent): void {
    const [x, y] = [event.clientX - clientX, event.clientY - clientY];
    if (Math.hypot(x, y) < threshold) return;
    press = undefined;
    const [axis, way] = Math.abs(x) > Math.abs(y) ? (['x', x] as const) : (['y', y] as const);
    const list = listToScroll(target as Element, axis, way);
    if (!list) return;
    // What waits for a long press learns that this is none, as it does from a finger that scrolls.
    target?.dispatchEvent(new PointerEvent('pointercancel', { pointerId: event.pointerId, bubbles: true }));
    take(event, new Drag(list, axis));
  }

  function end({ timeStamp }: PointerEvent): void {
    press = undefined;
    if (!isDragging) return;
    isDragging = false;
    drag?.release(timeStamp);
    addEventListener('click', refuse, { capture: true, once: true });
    setTimeout(() => removeEventListener('click', refuse, true));
  }

  const refuse = (click: Event) => {
    click.preventDefault();
    click.stopImmediatePropagation();
  };
  addEventListener('pointerdown', begin, true);
  addEventListener('pointermove', follow, true);
  addEventListener('pointerup', end, true);
  addEventListener('pointercancel', end, true);
}

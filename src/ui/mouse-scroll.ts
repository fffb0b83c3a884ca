import { motionTime } from './motion';

type Axis = 'x' | 'y';
/** What styles and scripts call the same thing along either axis. */
const names = {
  x: { pan: 'pan-x', back: 'pan-left', on: 'pan-right', overflow: 'overflowX', overscroll: 'overscrollBehaviorX' },
  y: { pan: 'pan-y', back: 'pan-up', on: 'pan-down', overflow: 'overflowY', overscroll: 'overscrollBehaviorY' },
} as const;

/** So far from its first place the mouse drags, and is no tap any more. */
const threshold = 8;
/** How long a list that is let go would run on at its first speed, in milliseconds. */
const momentum = 325;
/** It would creep over its last pixels, so it makes for a place this much further and stops on the way. */
const beyond = 4;

/** Where a list stands, and how far it can go. */
const placeOf = (list: Element, axis: Axis): number => (axis === 'x' ? list.scrollLeft : list.scrollTop);
const endOf = (list: Element, axis: Axis): number =>
  axis === 'x' ? list.scrollWidth - list.clientWidth : list.scrollHeight - list.clientHeight;

/** What a finger would scroll that moves by `way`: the nearest list that can go there, or else the nearest one. */
function listToScroll(from: Element, axis: Axis, way: number): HTMLElement | undefined {
  const { pan, back, on, overflow, overscroll } = names[axis];
  const pannable = ['auto', 'manipulation', pan, way > 0 ? back : on];
  let nearest: HTMLElement | undefined;
  for (let element: Element | null = from; element; element = element.parentElement) {
    const style = getComputedStyle(element);
    const isPannable = style.touchAction.split(' ').some((action) => pannable.includes(action));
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
  /** What is left of its own way. */
  #left = 0;
  #pace = 1;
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

  /** The mouse stops it; tells whether it was still on the move for the eye. */
  hold(): boolean {
    cancelAnimationFrame(this.#frame);
    this.isRunning = false;
    this.#trail = [];
    return Math.abs(this.#left / this.#pace) > 0.1;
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
    this.#run(this.#speed(now) * momentum);
  }

  /** Goes further than it already would. */
  roll(by: number): void {
    const left = this.isRunning ? this.#left : 0;
    this.hold();
    this.#run(left + by);
  }

  #run(wanted: number): void {
    let shown = placeOf(this.list, this.axis);
    const goal = this.#goal(wanted);
    this.#start = goal;
    const way = goal - shown;
    // To a place of rest it goes more quickly than it would run out.
    const isFree = Math.abs(way - wanted) < 1;
    this.#pace = motionTime(this.list, isFree ? momentum : 110);
    const start = performance.now();
    const further = Math.sign(way) * beyond;
    const run = () => {
      this.#left = (way + further) * Math.exp((start - performance.now()) / this.#pace) - further;
      const isThere = this.#left * Math.sign(way) < 0.5;
      // Whoever else scrolls it meanwhile has a reason to.
      const isTaken = Math.abs(placeOf(this.list, this.axis) - shown) > 1;
      if (!isTaken) this.#scroll('scrollTo', isThere ? goal : goal - this.#left);
      shown = placeOf(this.list, this.axis);
      this.isRunning = !isTaken && !isThere;
      if (this.isRunning) this.#frame = requestAnimationFrame(run);
      else this.#letRest(true);
    };
    run();
  }
}

/** What a wheel beside the screen turns: the list at its height, or else the one in the middle. */
function listBeside(height: number, way: number): HTMLElement | undefined {
  const { left, right, top, bottom } = document.body.getBoundingClientRect();
  for (const y of [height, (top + bottom) / 2]) {
    const element = document.elementFromPoint((left + right) / 2, y);
    const list = element && listToScroll(element, 'y', way);
    if (list) return list;
  }
}

/**
 * Lets a mouse drag all that scrolls, as a finger does. Text that can be selected still is. Its wheel also works in the
 * empty space beside the screen.
 */
export function scrollWithMouse(): void {
  /** Held down, and not moved by much yet. */
  let press: PointerEvent | undefined;
  let drag: Drag | undefined;
  let isHeld = false;
  let isTap = true;

  function begin(event: PointerEvent): void {
    const { target, pointerType, button } = event;
    if (pointerType !== 'mouse' || button !== 0 || !(target instanceof Element)) return;
    if (getComputedStyle(target).userSelect !== 'none') return;
    press = event;
    isHeld = Boolean(drag?.isRunning && drag.list.contains(target));
    isTap = !(isHeld && drag?.hold());
  }

  function follow(event: PointerEvent): void {
    // Let go where nobody could hear it, such as over a menu of the system.
    if (!event.buttons) end(event);
    if (press) leave(press, event);
    if (isHeld && !press) drag?.follow(event);
  }

  /** Finds out what the mouse drags as soon as it is far enough from where it was pressed. */
  function leave(from: PointerEvent, to: PointerEvent): void {
    const [x, y] = [to.clientX - from.clientX, to.clientY - from.clientY];
    if (Math.hypot(x, y) < threshold) return;
    press = undefined;
    const [axis, way] = Math.abs(x) > Math.abs(y) ? (['x', x] as const) : (['y', y] as const);
    const list = listToScroll(from.target as Element, axis, way);
    if (!isHeld || drag?.list !== list || drag?.axis !== axis) {
      if (isHeld) drag?.release(to.timeStamp);
      isHeld = false;
      if (!list) {
        isTap = false;
        return;
      }
      // What waits for a long press learns that this is none, as it does from a finger that scrolls.
      from.target?.dispatchEvent(new PointerEvent('pointercancel', { pointerId: to.pointerId, bubbles: true }));
      list.setPointerCapture(to.pointerId);
      drag = new Drag(list, axis);
    }
    drag.follow(from);
    isHeld = true;
    isTap = false;
  }

  function end({ timeStamp }: PointerEvent): void {
    press = undefined;
    if (isHeld) drag?.release(timeStamp);
    isHeld = false;
    if (isTap) return;
    isTap = true;
    addEventListener('click', refuse, { capture: true, once: true });
    setTimeout(() => removeEventListener('click', refuse, true));
  }

  function roll({ target, clientY, deltaY, ctrlKey }: WheelEvent): void {
    if (target !== document.documentElement || ctrlKey || isHeld) return;
    const list = listBeside(clientY, -deltaY);
    if (!list) return;
    if (!drag?.isRunning || drag.list !== list || drag.axis !== 'y') drag = new Drag(list, 'y');
    drag.roll(deltaY);
  }

  const refuse = (click: Event) => {
    click.preventDefault();
    click.stopImmediatePropagation();
  };
  addEventListener('pointerdown', begin, true);
  addEventListener('pointermove', follow, true);
  addEventListener('pointerup', end, true);
  addEventListener('pointercancel', end, true);
  addEventListener('wheel', roll, { passive: true });
}

import { afterEach, expect, test, vi } from 'vitest';
import { scrollWithMouse } from './mouse-scroll';
import './theme.css';

scrollWithMouse();
afterEach(() => document.body.replaceChildren());

const tap = vi.fn();

/** A list 100 pixels wide and high with as many squares as it should have; what they hold may be a list as well. */
function list(flow: 'row' | 'column', length: number, content = () => document.createElement('span')) {
  const box = document.createElement('div');
  box.style.cssText = `display: flex; flex-flow: ${flow}; width: 100px; height: 100px; overflow: auto`;
  for (let place = 0; place < length; place++) {
    const square = document.createElement('button');
    square.style.cssText = 'flex: 0 0 100px; height: 100px; scroll-snap-align: start; scroll-snap-stop: always';
    square.append(content());
    box.append(square);
  }
  box.addEventListener('click', tap);
  return box;
}

/** Moves the pressed mouse in steps of 10 ms, waits, lets go, and clicks as a browser would. */
async function drag(target: Element, way: { x?: number; y?: number }, { steps = 5, rest = 0 } = {}): Promise<void> {
  tap.mockClear();
  let time = performance.now();
  function tell(type: string, part: number): void {
    const event = new PointerEvent(type, {
      pointerId: 1,
      pointerType: 'mouse',
      buttons: type === 'pointerup' ? 0 : 1,
      bubbles: true,
      clientX: 50 + (way.x ?? 0) * part,
      clientY: 50 + (way.y ?? 0) * part,
    });
    // A busy machine would make the mouse slower.
    Object.defineProperty(event, 'timeStamp', { value: time });
    target.dispatchEvent(event);
  }
  tell('pointerdown', 0);
  for (let step = 1; step <= steps; step++) {
    time += 10;
    tell('pointermove', step / steps);
  }
  time += rest;
  tell('pointerup', 1);
  target.dispatchEvent(new MouseEvent('click', { bubbles: true }));
  // Only this click is refused.
  await new Promise((resolve) => setTimeout(resolve));
}

test.each([
  { what: 'a quick short way turns one page', x: -40, place: 100 },
  { what: 'a very quick one too', x: -90, steps: 2, place: 100 },
  { what: 'a short way with a rest at its end turns none', x: -40, rest: 100, place: 0 },
  { what: 'a long one does', x: -80, rest: 100, place: 100 },
  { what: 'before the first page there is none', x: 60, place: 0 },
])('in a pager: $what, and nothing is tapped', async ({ x, place, ...how }) => {
  const style = document.createElement('style');
  style.textContent = 'body > div { scroll-snap-type: x mandatory }';
  const pager = list('row', 4);
  document.body.append(style, pager);
  await drag(pager.children[0] as Element, { x }, how);
  // It may rest by itself again once it has arrived.
  await expect.poll(() => pager.style.scrollSnapType).toBe('');
  expect(pager.scrollLeft).toBe(place);
  expect(tap).not.toHaveBeenCalled();
});

test('a list follows the mouse along its own axis, runs on, and stands still at a press', async () => {
  const page = list('column', 20, () => list('row', 30));
  document.body.append(page);
  const row = page.querySelector('div') as HTMLElement;
  await drag(row.children[0] as Element, { x: -60, y: 5 });
  expect(row.scrollLeft).toBeGreaterThan(40);
  // It is pressed in the moment in which it moves.
  await vi.waitUntil(() => row.scrollLeft > 100, { interval: 0, timeout: 10_000 });
  await drag(row.children[2] as Element, {});
  expect(tap).not.toHaveBeenCalled();
  await drag(row.children[2] as Element, { x: 3, y: 3 });
  expect(tap).toHaveBeenCalled();
  const { scrollLeft } = row;
  await drag(row.children[2] as Element, { x: 5, y: -60 });
  expect(page.scrollTop).toBeGreaterThan(40);
  expect(row.scrollLeft).toBe(scrollLeft);
});

test('a wheel beside the screen turns the list in it, notch by notch', async () => {
  const page = list('column', 20);
  page.style.width = '100%';
  document.body.append(page);
  const turn = { deltaY: 100, clientY: 50, bubbles: true };
  const notch = () => document.documentElement.dispatchEvent(new WheelEvent('wheel', turn));
  notch();
  await vi.waitUntil(() => page.scrollTop > 0, { interval: 0 });
  notch();
  await expect.poll(() => page.scrollTop).toBe(200);
});

test('text in a field is selected, and what moves by itself moves alone', async () => {
  const field = document.createElement('textarea');
  const canvas = document.createElement('canvas');
  canvas.style.touchAction = 'none';
  const page = list('column', 5);
  page.prepend(field, canvas);
  document.body.append(page);
  for (const element of [field, canvas]) await drag(element, { y: -60 });
  expect(page.scrollTop).toBe(0);
  expect(tap).not.toHaveBeenCalled();
});

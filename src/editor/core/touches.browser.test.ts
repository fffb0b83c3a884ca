import { expect, test } from 'vitest';
import { readTouches } from './touches';

/** A canvas that writes down what its touches mean. */
function newCanvas(options?: { waits: boolean }) {
  const element = document.body.appendChild(document.createElement('div'));
  element.style.cssText = 'position: fixed; left: 100px; top: 50px; width: 200px; height: 200px';
  const notes: string[] = [];
  const place = ({ x, y }: { x: number; y: number }) => `${x},${y}`;
  readTouches(
    element,
    {
      start: (at) => notes.push(`start ${place(at)}`),
      move: (places) => notes.push(`move ${places.map(place).join(' ')}`),
      end: (at, isTap) => notes.push(`${isTap ? 'tap' : 'end'} ${place(at)}`),
      drop: () => notes.push('drop'),
      pinch: ({ from, to, factor }) => notes.push(`pinch ${place(from)} ${place(to)} ${factor}`),
      rest: () => notes.push('rest'),
    },
    options,
  );
  const event = (type: string, pointerId: number, x = 0, y = 0, gathered: PointerEvent[] = [], kind = {}) =>
    new PointerEvent(`pointer${type}`, {
      ...kind,
      pointerId,
      isPrimary: pointerId === 1,
      clientX: 100 + x,
      clientY: 50 + y,
      coalescedEvents: gathered,
    });
  const touch = (...details: Parameters<typeof event>) => element.dispatchEvent(event(...details));
  const roll = (deltaY: number, ctrlKey = false) =>
    element.dispatchEvent(new WheelEvent('wheel', { deltaY, ctrlKey, clientX: 150, clientY: 100, cancelable: true }));
  return { touch, event, roll, heard: () => notes.splice(0) };
}

test('one finger draws, with every place that the browser has gathered', () => {
  const { touch, event, heard } = newCanvas();
  touch('down', 1, 10, 10);
  touch('move', 1, 30, 10, [event('move', 1, 20, 12), event('move', 1, 30, 10)]);
  touch('up', 1, 30, 10);
  expect(heard()).toEqual(['start 10,10', 'move 20,12 30,10', 'end 30,10', 'rest']);
});

test('a second finger drops the stroke and pinches; nothing draws until all fingers have left', () => {
  const { touch, heard } = newCanvas();
  touch('down', 1, 10, 10);
  touch('move', 1, 20, 10);
  touch('down', 2, 40, 10);
  expect(heard()).toEqual(['start 10,10', 'move 20,10', 'drop']);
  touch('move', 2, 60, 10);
  touch('down', 3, 70, 40);
  touch('up', 3, 70, 40);
  touch('up', 1, 20, 10);
  touch('move', 2, 65, 15);
  expect(heard()).toEqual(['pinch 30,10 40,10 2', 'pinch 60,10 65,15 1']);
  touch('up', 2, 65, 15);
  touch('down', 1, 5, 5);
  expect(heard()).toEqual(['rest', 'start 5,5']);
});

test('the wheel of a mouse pinches, and the page stays where it is', async () => {
  const { touch, roll, heard } = newCanvas();
  expect(roll(-400 * Math.log(2))).toBe(false);
  expect(heard()).toEqual(['pinch 50,50 50,50 2']);
  await expect.poll(heard).toEqual(['rest']);
  touch('down', 1, 10, 10);
  roll(100);
  expect(heard()).toEqual(['start 10,10']);
});

test('a notch of the wheel enlarges as much with the Ctrl key, which is how a trackpad tells of its pinches', () => {
  const { roll, heard } = newCanvas();
  roll(-100);
  roll(-100, true);
  roll(-10, true);
  const factors = heard().map((note) => Number(note.split(' ').at(-1)));
  expect(factors).toEqual([Math.exp(0.25), Math.exp(0.25), Math.exp(0.1)]);
});

test('where a mouse paints, another button moves the picture', () => {
  const { touch, heard } = newCanvas();
  const [mouse, right] = [{ pointerType: 'mouse' }, { pointerType: 'mouse', button: 2 }];
  touch('down', 1, 10, 10, [], right);
  touch('move', 1, 30, 15, [], mouse);
  touch('up', 1, 30, 15, [], right);
  expect(heard()).toEqual(['pinch 10,10 30,15 1', 'rest']);
});

test('a touch that the system takes away, or that ends without a word, draws nothing', () => {
  const { touch, heard } = newCanvas();
  touch('down', 1, 10, 10);
  touch('cancel', 1);
  expect(heard()).toEqual(['start 10,10', 'drop', 'rest']);
  touch('down', 1, 10, 10);
  touch('down', 1, 20, 20);
  touch('up', 1, 20, 20);
  expect(heard()).toEqual(['start 10,10', 'drop', 'start 20,20', 'tap 20,20', 'rest']);
});

test('where taps count, a trembling finger moves nothing, and one that moves loses nothing', () => {
  const { touch, heard } = newCanvas({ waits: true });
  touch('down', 1, 10, 10);
  touch('move', 1, 13, 10);
  touch('up', 1, 13, 10);
  expect(heard()).toEqual(['start 10,10', 'tap 13,10', 'rest']);
  touch('down', 1, 10, 10);
  touch('move', 1, 13, 10);
  touch('move', 1, 20, 10);
  expect(heard()).toEqual(['start 10,10', 'move 13,10 20,10']);
});

test('what has waited for its finger sets out without a jerk, and is soon below it', () => {
  const element = document.body.appendChild(document.createElement('div'));
  const ways: number[] = [0];
  readTouches(element, { move: (_, to) => ways.push(to.x) }, { waits: true });
  const touch = (type: string, clientX: number) =>
    element.dispatchEvent(new PointerEvent(`pointer${type}`, { isPrimary: true, clientX }));
  const { left } = element.getBoundingClientRect();
  touch('down', left);
  for (let x = 2; x <= 40; x += 2) touch('move', left + x);
  const steps = ways.slice(1).map((way, index) => way - (ways[index] ?? 0));
  expect(Math.max(...steps)).toBeLessThan(3);
  expect(ways.at(-1)).toBe(40);
});

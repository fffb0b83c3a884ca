import { expect, test } from 'vitest';
import { PhotoPager } from './photo-pager';

test('a finger that comes before the pages leaves the first one to be seen', () => {
  const pager = new PhotoPager();
  const box = document.body.appendChild(document.createElement('div'));
  box.style.width = '400px';
  pager.attach(box, box.appendChild(document.createElement('div')));
  for (const [type, clientX] of [
    ['down', 300],
    ['move', 100],
    ['up', 100],
  ] as const) {
    box.dispatchEvent(new PointerEvent(`pointer${type}`, { pointerId: 1, isPrimary: true, clientX }));
  }
  pager.show([{}, {}]);
  expect(pager.page.value).toBe(0);
});

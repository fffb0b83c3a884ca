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

test('the photo in front stays there when a page before it goes', () => {
  const pager = new PhotoPager();
  const pages = ['one', 'two', 'three'].map((id) => ({ id, photo: `/assets/images/${id}.png` }));
  pager.show(pages);
  pager.turnTo(2, false);
  const viewer = pager.viewerOf(2);
  pager.show(pages.toSpliced(1, 1));
  expect([pager.page.value, pager.viewerOf(1) === viewer]).toEqual([1, true]);
  // One that has gone itself makes way for the next, or for the one before.
  pager.show(pages.toSpliced(1));
  expect(pager.page.value).toBe(0);
  pager.dispose();
});

import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { render } from 'vitest-browser-react';
import { LoopPager } from './LoopPager';

test.each([
  [2, [1, 0, 1]],
  [3, [1, 2, 0, 1]],
])('%i pages come round by themselves, one at a time', async (count, order) => {
  const onPage = vi.fn();
  const pages = Array.from({ length: count }, (_, index) => `Page ${index}`);
  // No whole pixels: over many rounds their parts would add up.
  await render(
    <div style={{ display: 'grid', width: 329.6, height: 100 }}>
      <LoopPager pages={pages} share={0.9} stay={100} onPage={onPage} />
    </div>,
  );
  await expect.element(page.getByText('Page 0').first()).toBeVisible();
  await vi.waitFor(() => expect(onPage.mock.calls.length).toBeGreaterThanOrEqual(order.length), 20_000);
  expect(onPage.mock.calls.slice(0, order.length).flat()).toEqual(order);
});

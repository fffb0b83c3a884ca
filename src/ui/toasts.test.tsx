import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderPage } from './test-page';
import {
  dismissAllToasts,
  dismissCurrentToast,
  isPersistentToastShown,
  showIconToast,
  showPersistentToast,
  showToast,
} from './toasts';

afterEach(() => {
  dismissAllToasts();
  vi.useRealTimers();
});

const shown = (): string => document.querySelector('[role=status]')?.textContent ?? '';

test('toasts wait for each other; each goes when its own time is over', async () => {
  await renderPage(() => 'Page');
  vi.useFakeTimers();
  showToast('First');
  showIconToast('Second', { duration: 3000 });
  showToast('Third');
  for (const [at, text] of [
    [1690, 'First'],
    [20, 'Second'],
    [3180, 'Second'],
    [20, 'Third'],
    [1700, ''],
  ] as const) {
    vi.advanceTimersByTime(at);
    await expect.poll(shown).toBe(text);
  }
});

test('a red toast goes at a tap, which also reaches the page beneath', async () => {
  const onClick = vi.fn();
  await renderPage(() => <button style={{ width: '100%', height: 100 }} onClick={onClick} />);
  showToast('Gone', 60_000);
  await expect.element(page.getByText('Gone')).toBeVisible();
  await page.getByRole('button').click({ position: { x: 100, y: 20 } });
  await expect.poll(shown).toBe('');
  expect(onClick).toHaveBeenCalledOnce();
});

test('a persistent toast replaces the one on screen and stays until it is closed', async () => {
  await renderPage(() => 'Page');
  showToast('Short');
  showPersistentToast('Lasting');
  showToast('Next');
  await expect.poll(shown).toBe('Lasting');
  expect(isPersistentToastShown()).toBe(true);
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.poll(shown).toBe('Next');
  expect(isPersistentToastShown()).toBe(false);
  dismissCurrentToast();
});

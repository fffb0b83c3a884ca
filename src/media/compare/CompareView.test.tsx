import { expect, test } from 'vitest';
import { renderPage } from '../../ui/test-page';
import { CompareView } from './CompareView';

test('wipes from one picture to the other and ends with the second', async () => {
  const source = (color: string) => `${location.origin}/assets/images/ic_back.png?${color}`;
  // The wipe is short; a busy machine may look too late.
  let wasDivided = false;
  const watch = new MutationObserver(() => {
    wasDivided ||= document.querySelector('[data-ready][data-divided]') !== null;
  });
  watch.observe(document.body, { subtree: true, childList: true, attributes: true });
  await renderPage(() => (
    <div style={{ height: 300 }}>
      <CompareView first={source('red')} second={source('blue')} sweeps={2} period={500} loading="Loading" />
    </div>
  ));
  const stage = () => document.querySelector<HTMLElement>('[data-ready]');
  await expect.poll(() => wasDivided).toBe(true);
  watch.disconnect();
  await expect.poll(() => stage()?.style.getPropertyValue('--divider')).toBe('1');
  await expect.poll(() => document.body.textContent).not.toContain('Loading');
});

test.each([undefined, '', 'assets/absent.png'])(
  'without a first picture (%s) there is the placeholder',
  async (first) => {
    const screen = await renderPage(() => (
      <div style={{ height: 300 }}>
        <CompareView first={first} second="assets/images/ic_back.png" placeholder="Nothing to compare" />
      </div>
    ));
    await expect.element(screen.getByText('Nothing to compare')).toBeVisible();
  },
);

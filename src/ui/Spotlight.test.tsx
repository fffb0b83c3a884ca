/*
 * Checks the spotlight in a real page: a button at a fixed place registers as the target `redraw`,
 * and the view prints the hole it is given, so that geometry can be read as text. The second test
 * covers the cases that give undefined without showing a guide.
 */
import { expect, test, vi } from 'vitest';
import { appRouter, searchRoute } from '../navigation/routes';
import { showSpotlight, useSpotlightTarget } from './Spotlight';
import { renderPage } from './test-page';

const onTap = vi.fn();

function PageWithTarget() {
  const target = useSpotlightTarget<HTMLButtonElement>('redraw');
  return (
    <button
      ref={target}
      onClick={onTap}
      style={{ position: 'absolute', left: 40, top: 60, width: 100, height: 30, background: '#fff' }}
    >
      Redraw
    </button>
  );
}

test('a spotlight tells where its target is, takes the taps, and closes with back', async () => {
  const screen = await renderPage(PageWithTarget);
  const answer = showSpotlight('redraw', (_close, { x, y, width, height }) => <p>{[x, y, width, height].join()}</p>, {
    padding: 4,
  });
  // The target at 40,60 of 100 by 30 grows by the padding of 4 on each side: 40 - 4, 60 - 4, 100 +
  // 8, 30 + 8.
  await expect.element(screen.getByText('36,56,108,38')).toBeVisible();
  // 90,75 is the middle of the button, so finding the view's text there proves that the view lies
  // over it.
  await expect.poll(() => document.elementFromPoint(90, 75)?.textContent).toBe('36,56,108,38');
  await appRouter.back();
  expect(await answer).toBeUndefined();
  expect(onTap).not.toHaveBeenCalled();
});

test('nothing is shown for a target that is missing or covered by another page', async () => {
  const screen = await renderPage(PageWithTarget);
  expect(await showSpotlight('other', () => 'Guide')).toBeUndefined();
  void appRouter.push(searchRoute);
  // Waits until the new page covers the button; asked earlier, the spotlight could still find its
  // target on screen.
  await expect.element(screen.getByText('Redraw')).not.toBeVisible();
  expect(await showSpotlight('redraw', () => 'Guide')).toBeUndefined();
});

import { expect, it, vi } from 'vitest';
import { render } from 'vitest-browser-react';
import { WishPhraseTicker } from './WishPhraseTicker';

it('shows another phrase at each turn, even when chance picks the same', async () => {
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const { container } = await render(<WishPhraseTicker />);
  const shown: (string | null)[] = [];
  const changes = { childList: true, characterData: true, subtree: true };
  new MutationObserver(() => shown.push(container.textContent)).observe(container, changes);
  await expect.poll(() => shown.length).toBeGreaterThan(3);
  expect(new Set(shown)).toEqual(new Set(['a son 👦🏻', 'pregnant 🤰🏻']));
  vi.restoreAllMocks();
});

import { expect, test, vi } from 'vitest';
import { blockedWordsIn } from '../../net/blocked-words';
import { renderPage } from '../../ui/test-page';
import { dismissAllToasts } from '../../ui/toasts';
import { checkPromptBlockedWords } from './prompt-check';

vi.mock('../../net/blocked-words', () => ({ blockedWordsIn: vi.fn() }));

test.each([
  ['a blocked word, named once', async () => ['nude', 'nude'], 'Inappropriate keywords detected: nude.'],
  ['a list that can not be loaded', () => Promise.reject(new Error('offline')), 'Network Error. Please try again.'],
])('a prompt waits, and the user is told of %s', async (_, words, message) => {
  vi.mocked(blockedWordsIn).mockImplementation(words);
  const screen = await renderPage(() => 'Page');
  expect(await checkPromptBlockedWords('A nude, a nude')).toBe(false);
  await expect.element(screen.getByText(message)).toBeVisible();
  dismissAllToasts();
  await expect.element(screen.getByText(message)).not.toBeInTheDocument();
});

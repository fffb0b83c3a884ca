import type { Page } from '@playwright/test';
import type { Bench } from './run.ts';

const wordCount = 5000;
const typed = ['sunst', 'wintr', 'ocaen', 'comc', 'suns'];

/** Typing into the search field when 5,000 words are known, the processor slowed 4 times. */
export default async function measure({ openPage, address, print }: Bench): Promise<void> {
  const { page, context } = await openPage(4);
  const word = (place: number) => `${['sunset', 'winter night', 'ocean', 'comic'][place % 4]} ${place.toString(36)}`;
  const search_info = Array.from({ length: wordCount / 5 }, (_, entry) => ({
    model: 'Golden Hour',
    model_id: '101',
    key_words: [0, 1, 2, 3, 4].map((place) => word(entry * 5 + place)),
    heat: entry,
  }));
  const body = { search_info, top_word: [{ content: 'sunset', heat: '1' }], sensitive_word: [] };
  await context.request.post(`${address}/__control/answers`, {
    data: [{ path: '/filter_search', times: 9, status: 200, body }],
  });
  await page.goto(address);
  await page.getByRole('button', { name: 'Search', exact: true }).tap({ timeout: 60_000 });
  await page.getByRole('button', { name: 'sunset', exact: true }).waitFor();

  const letters = await noteLetters(page);
  const suggestions: number[] = [];
  for (const text of typed) {
    const suggested = timeOfSuggestions(page);
    await page.getByRole('textbox').pressSequentially(text, { delay: 150 });
    suggestions.push(await suggested);
    await page.getByRole('button', { name: 'Clear' }).tap();
  }
  const shown = middle(await letters());
  await page.setContent('<input>');
  const bareLetters = await noteLetters(page);
  await page.getByRole('textbox').pressSequentially(typed.join(''), { delay: 150 });
  const bare = middle(await bareLetters());
  print('From a key until its letter shows, ms (at most 50)', `${shown} (in a bare page ${bare})`);
  print('From the end of the pause until the suggestions show, ms (at most 300)', middle(suggestions));
  await context.close();
}

const middle = (times: number[]): number =>
  Math.round(times.sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN);

/** Notes how long each letter takes until the frame that shows it is drawn. */
async function noteLetters(page: Page): Promise<() => Promise<number[]>> {
  await page.evaluate(() => {
    const letters: number[] = [];
    addEventListener('keydown', ({ timeStamp }) =>
      requestAnimationFrame(() => setTimeout(() => letters.push(performance.now() - timeStamp))),
    );
    Object.assign(window, { letters });
  });
  return () => page.evaluate(() => (window as unknown as { letters: number[] }).letters);
}

/** From half a second after the last letter on. */
const timeOfSuggestions = (page: Page): Promise<number> =>
  page.evaluate(
    () =>
      new Promise((resolve) => {
        let last = 0;
        const note = ({ timeStamp }: Event) => (last = timeStamp);
        addEventListener('keydown', note);
        new MutationObserver((_, observer) => {
          if (!document.querySelector('img[src*="ic_search_key"]')) return;
          observer.disconnect();
          removeEventListener('keydown', note);
          resolve(performance.now() - last - 500);
        }).observe(document.body, { childList: true, subtree: true });
      }),
  );

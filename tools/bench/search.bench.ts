import type { Page } from '@playwright/test';
import type { Bench } from './run.ts';

const wordCount = 5000;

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

  const letters: number[] = [];
  const suggestions: number[] = [];
  for (const text of ['sunst', 'wintr', 'ocaen', 'comc', 'suns']) {
    const [shown, suggested] = await type(page, text);
    letters.push(...shown);
    suggestions.push(suggested);
    await page.getByRole('button', { name: 'Clear' }).tap();
  }
  print('From a key until its letter shows, ms (at most 50)', middle(letters));
  print('From the end of the pause until the suggestions show, ms (at most 300)', middle(suggestions));
  await context.close();
}

const middle = (times: number[]): number =>
  Math.round(times.sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN);

/** Gives how long each letter took to show, and the suggestions after the pause that follows the last one. */
async function type(page: Page, text: string): Promise<[number[], number]> {
  const times = page.evaluate(
    () =>
      new Promise<[number[], number]>((resolve) => {
        const letters: number[] = [];
        let last = 0;
        const typing = new AbortController();
        const note = ({ timeStamp }: Event) => {
          last = timeStamp;
          // The end of the frame that shows it.
          requestAnimationFrame(() => setTimeout(() => letters.push(performance.now() - timeStamp)));
        };
        addEventListener('keydown', note, typing);
        new MutationObserver((_, observer) => {
          if (!document.querySelector('img[src*="ic_search_key"]')) return;
          observer.disconnect();
          typing.abort();
          resolve([letters, performance.now() - last - 500]);
        }).observe(document.body, { childList: true, subtree: true });
      }),
  );
  await page.getByRole('textbox').pressSequentially(text, { delay: 150 });
  return times;
}

import { expect, test, vi } from 'vitest';
import { followLocale, texts } from './texts';

vi.mock('./ko', () => ({
  get ko() {
    throw new Error('no network');
  },
}));

function speak(...languages: string[]): void {
  vi.spyOn(navigator, 'languages', 'get').mockReturnValue(languages);
  dispatchEvent(new Event('languagechange'));
}

test('texts follow the languages of the browser', async () => {
  speak('en-US@posix', 'de-AT', 'en');
  followLocale();
  expect(texts.value.cancel).toBe('Cancel');
  await vi.waitFor(() => expect(texts.value.cancel).toBe('Abbrechen'));

  speak('fr');
  speak('zh-TW');
  await vi.waitFor(() => expect(texts.value.saveFailed).toBe('儲存失敗'));
  expect(document.documentElement.lang).toBe('zh-Hant');

  // A language that can't be loaded.
  speak('ko');
  await vi.waitFor(() => expect(texts.value.cancel).toBe('Cancel'));
});

import { expect, test } from 'vitest';
import { showTextsIn } from '../../l10n/texts';
import { catalogSources } from './sources';

test("the home that comes with the app names its sections in the user's language", async () => {
  await showTextsIn('zh_Hant');
  const { config } = await catalogSources.builtIn();
  expect(config.tabs.map(({ localTabName }) => localTabName)).toEqual(['最新', '影片', '正在流行']);
});

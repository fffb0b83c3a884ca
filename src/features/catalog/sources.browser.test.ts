import { expect, test } from 'vitest';
import { showTextsIn } from '../../l10n/texts';
import { catalogSources } from './sources';

test("the home that comes with the app names all that it shows in the user's language", async () => {
  await showTextsIn('zh_Hant');
  const { config, templates } = await catalogSources.builtIn();
  expect(config.tabs.map(({ localTabName }) => localTabName)).toEqual(['最新', '影片', '正在流行']);
  expect(config.introList?.[0]?.title).toBe('漫步霓虹夜雨');
  expect(templates[0]?.name).toBe('黃金時刻');
});

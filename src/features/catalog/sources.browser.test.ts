import { expect, test } from 'vitest';
import { initAppDirectories } from '../../data/directories';
import { showTextsIn } from '../../l10n/texts';
import { files } from '../../platform/files';
import { catalogSources } from './sources';

test("the home that comes with the app names all that it shows in the user's language", async () => {
  await showTextsIn('zh_Hant');
  const { config, templates } = await catalogSources.builtIn();
  expect(config.tabs.map(({ localTabName }) => localTabName)).toEqual(['最新', '影片', '正在流行']);
  expect(config.introList?.[0]?.title).toBe('漫步霓虹夜雨');
  expect(templates[0]?.name).toBe('黃金時刻');
});

test('a kept list of templates that is damaged is fetched once more', async () => {
  await initAppDirectories();
  const address = URL.createObjectURL(new Blob(['[{"model_id": 7, "model_name": "Spring"}]']));
  const fetchNames = async () => {
    const templates = await catalogSources.templates(address, new AbortController().signal);
    return templates.map(({ name }) => name);
  };
  expect(await fetchNames()).toEqual(['Spring']);
  const [kept] = await files.list('/data/templates');
  await files.write(`/data/templates/${kept?.name}`, '[{"mo');
  expect(await fetchNames()).toEqual(['Spring']);
});

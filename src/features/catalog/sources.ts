import { listOf } from '../../common/record';
import { supportDirectory } from '../../data/directories';
import { type DrawModel, drawModel } from '../../data/draw-model';
import { homeConfig } from '../../data/home-config';
import { languageTag, texts } from '../../l10n/texts';
import { fetchHomeConfig, fetchPersonalizedPool } from '../../net/api/lists';
import { connectivity } from '../../platform/connectivity';
import { digests } from '../../platform/digests';
import { download } from '../../platform/downloader';
import { files } from '../../platform/files';
import { readSource } from '../../platform/sources';
import type { CatalogSources } from './home-catalog';

const templateList = listOf(drawModel);

/** A list never changes under its address, so its file is kept until another address takes its place. */
async function fetchTemplates(address: string, signal: AbortSignal): Promise<DrawModel[]> {
  const folder = `${supportDirectory()}/templates`;
  const name = `${await digests.digest('sha256', address)}.json`;
  const path = `${folder}/${name}`;
  const wasKept = await files.exists(path);
  if (!wasKept) await download(address, path, { signal });
  try {
    const templates = templateList.read(JSON.parse(await files.readText(path)));
    const others = (await files.list(folder)).filter((file) => file.name !== name);
    await Promise.all(others.map((file) => files.remove(`${folder}/${file.name}`)));
    return templates;
  } catch (error) {
    await files.remove(path);
    // What was whole at an earlier start is so where it came from.
    if (wasKept) return fetchTemplates(address, signal);
    throw error;
  }
}

/** A file that comes with the app; its tabs, templates and interests have their names in all languages. */
async function readAsset(path: string): Promise<unknown> {
  const text = await (await readSource(path)).text();
  const language = languageTag(texts.value);
  return JSON.parse(text, (_key, value) => {
    if (value?.local_tab_names) return { ...value, local_tab_name: value.local_tab_names[language] };
    if (value?.local_model_names) {
      return { ...value, model_name: value.local_model_names[language] ?? value.model_name };
    }
    if (value?.local_titles) return { ...value, title: value.local_titles[language] ?? value.title };
    return value;
  });
}

export const catalogSources: CatalogSources = {
  config: fetchHomeConfig,
  templates: fetchTemplates,
  recommendedIds: fetchPersonalizedPool,
  async builtIn() {
    const [config, templates] = await Promise.all([
      readAsset('assets/config/home.json'),
      readAsset('assets/config/models.json'),
    ]);
    return { config: homeConfig.read(config), templates: templateList.read(templates) };
  },
  connectivity,
};

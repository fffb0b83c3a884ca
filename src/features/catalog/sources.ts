import { wholeNumber } from '../../common/numbers';
import { converted, int, json, listOf } from '../../common/record';
import { type DrawModel, drawModel } from '../../data/draw-model';
import { homeConfig } from '../../data/home-config';
import { apiGet } from '../../net/request';
import { openAsset } from '../../platform/assets';
import { connectivity } from '../../platform/connectivity';
import { digests } from '../../platform/digests';
import { download } from '../../platform/downloader';
import { files } from '../../platform/files';
import type { CatalogSources } from './home-catalog';
import type { CountSources } from './use-counts';

const hour = 3_600_000;
const templateList = listOf(drawModel);
const idList = listOf(int);

/** A list never changes under its address, so its file is kept until another address takes its place. */
async function fetchTemplates(address: string, signal: AbortSignal): Promise<DrawModel[]> {
  const folder = `${await files.supportDir()}/templates`;
  const name = `${await digests.digest('sha256', address)}.json`;
  const path = `${folder}/${name}`;
  if (!(await files.exists(path))) await download(address, path, { signal });
  try {
    const templates = templateList.read(JSON.parse(await files.readText(path)));
    const others = (await files.list(folder)).filter((file) => file.name !== name);
    await Promise.all(others.map((file) => files.remove(`${folder}/${file.name}`)));
    return templates;
  } catch (error) {
    await files.remove(path);
    throw error;
  }
}

async function readAsset(path: string): Promise<unknown> {
  return JSON.parse(await (await openAsset(path)).text());
}

export const catalogSources: CatalogSources = {
  config: (signal) =>
    apiGet('/config/v4', homeConfig, {
      attempts: 2,
      wait: 1000,
      cache: { mode: 'refresh', maxAge: hour },
      signal,
    }),
  templates: fetchTemplates,
  recommendedIds: (signal) => apiGet('/config/user_personalized_pool', idList, { signal }),
  async builtIn() {
    const [config, templates] = await Promise.all([
      readAsset('assets/config/home.json'),
      readAsset('assets/config/models.json'),
    ]);
    return { config: homeConfig.read(config), templates: templateList.read(templates) };
  },
  connectivity,
};

/** Anything but a whole number counts as 0. */
const lenientCount = converted((value) => wholeNumber(String(value)) ?? 0, json.write);
const countsById = converted(
  (value) => new Map(Object.entries(json.read(value) as object).map(([id, count]) => [Number(id), int.read(count)])),
  (counts) => Object.fromEntries(counts),
);

export const countSources: CountSources = {
  one: (id) => apiGet('/config/filter/count', lenientCount, { query: { model_id: id } }),
  many: (ids) => apiGet('/config/filter/count/v2', countsById, { query: { model_ids: ids } }),
};

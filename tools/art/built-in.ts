import { copyFile, mkdir, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import sharp from 'sharp';
import { blockedWords } from '../../server/content/blocked-words.ts';
import { home } from '../../server/content/home.ts';
import { translations } from '../../server/content/language.ts';
import { photoStyles } from '../../server/content/photo-styles.ts';
import { tools } from '../../server/content/tools.ts';
import { videoStyles } from '../../server/content/video-styles.ts';

/**
 * Writes what the app has with it for a first start without a network: a small home with its templates, the blocked words
 * and the editor's two standard packs. All of it comes from what the backend serves.
 */
const root = new URL('../../', import.meta.url).pathname;
const pictures = 'assets/images/builtin';

const shownTabs = ['New', 'Video', 'Trending'];
const shownStyles = [101, 102, 103, 104, 105, 107, 108, 109, 110, 112, 113, 115, 123];
const shownTools = [30001];
const shownClips = [30013, 40000, 307, 308, 309, 310, 311, 312];

/** A smaller copy of a served picture; gives its address in the app. */
async function withApp(address: string): Promise<string> {
  const name = address.slice(address.lastIndexOf('/') + 1);
  await sharp(join(root, 'server', address))
    .resize(300, 450, { fit: 'cover' })
    .webp({ quality: 70, effort: 6 })
    .toFile(join(root, pictures, name));
  return `${pictures}/${name}`;
}

interface CoverPair {
  gen_image: string;
  gen_image_blur_hash: string;
}

await mkdir(join(root, pictures), { recursive: true });
await mkdir(join(root, 'assets/config'), { recursive: true });
await mkdir(join(root, 'assets/raw'), { recursive: true });
await mkdir(join(root, 'assets/template'), { recursive: true });

/** Nobody translates these files on the way to the user, so each tab and template has its name in every language. */
const inAllLanguages = (text: string) =>
  Object.fromEntries(Object.entries(translations).map(([code, texts]) => [code, texts[text]]));

const models: Record<string, unknown>[] = [];
for (const { template } of photoStyles) {
  if (!shownStyles.includes(template.model_id)) continue;
  const [cover] = template.cover_image_series as CoverPair[];
  if (!cover) continue;
  const { gen_image, gen_image_blur_hash } = cover;
  models.push({
    ...template,
    logo_image_url: null,
    recommendation_image: null,
    cover_image_series: [{ gen_image: await withApp(gen_image), gen_image_blur_hash }],
  });
}
for (const { template } of videoStyles) {
  if (!shownClips.includes(template.model_id)) continue;
  const still = await withApp(template.cover_image_url2 as string);
  models.push({ ...template, cover_image_url: still, cover_image_url2: still });
}
for (const { template } of tools) {
  // Most tools are reached by their buttons; their placeholders are enough.
  const cover = shownTools.includes(template.model_id) ? await withApp(template.gen_image_url as string) : null;
  models.push({ ...template, original_image_url: null, original_image_blur_hash: null, gen_image_url: cover });
}

const ids = new Set([...shownStyles, ...shownTools, ...shownClips].map(String));
type Tab = (typeof home.tabs)[number];
const reduced = (tabs: readonly Tab[]) =>
  tabs
    .map((tab) => ({
      ...tab,
      local_tab_names: inAllLanguages(tab.tab_name),
      model_id_list: tab.model_id_list.filter((id) => ids.has(id)),
    }))
    .filter((tab) => tab.model_id_list.length > 0);

const intro_list: unknown[] = [];
for (const { cover, ...interest } of home.intro_list) {
  // A still is enough of a clip.
  const still = cover.replace('.mp4', '.webp');
  const copy = join(pictures, basename(still));
  await copyFile(join(root, 'server', still), join(root, copy));
  intro_list.push({ ...interest, local_titles: inAllLanguages(interest.title), cover: copy });
}

const config = {
  last_update_time: 0,
  intro_list,
  model_url: 'assets/config/models.json',
  imagination_models: home.imagination_models,
  tabs: reduced(home.tabs.filter((tab) => shownTabs.includes(tab.tab_name))),
  ai_photo_tabs: reduced(home.ai_photo_tabs),
  ai_video_tabs: reduced(home.ai_video_tabs),
  ai_filter_tabs: reduced(home.ai_filter_tabs),
};

const json = (value: unknown) => `${JSON.stringify(value, null, 1)}\n`;
const named = models.map((model) => ({ ...model, local_model_names: inAllLanguages(model.model_name as string) }));
await writeFile(join(root, 'assets/config/models.json'), json(named));
await writeFile(join(root, 'assets/config/home.json'), json(config));
await writeFile(join(root, 'assets/raw/black.word'), `${blockedWords.join('\n')}\n`);
for (const code of ['10000', '10001']) {
  await copyFile(
    join(root, `server/media/packs/${code}.zip`),
    join(root, `assets/template/local_template00_${code}.zip`),
  );
}

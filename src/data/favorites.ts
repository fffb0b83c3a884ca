import { flag, int, jsonText, optional, record, required, text } from '../common/record';
import type { Row } from '../platform/database';
import { openAppDatabase } from './app-database';
import { type DrawModel, makeDrawModel, ratio, templateSizes } from './draw-model';

/** As much of a template as draws and shows it while the catalogue doesn't have it. */
const favorite = record({
  id: required('model_id', int),
  name: required('model_name', text),
  type: optional('content_type', int, 0),
  modelType: optional('model_type', int, 0),
  modelStyle: optional('model_style', int, 0),
  videoUrl: optional('cover_image_url', text),
  videoCoverUrl: optional('cover_image_url2', text),
  logoImageUrl: optional('logo_image_url', text),
  moreStyleImage: optional('more_style_image', text),
  originalUrl: optional('original_image_url', text),
  originalBlurHash: optional('original_image_blur_hash', text),
  compositeUrl: optional('gen_image_url', text),
  compositeBlurHash: optional('gen_image_blur_hash', text),
  ratio: optional('cover_width_height_ratio', ratio, 1),
  url: optional('url', text),
  supportCustom: optional('support_custom_prompt_new', flag, false),
  isLive: optional('is_live', flag, false),
  supportSizes: optional('support_sizes', jsonText(templateSizes)),
  defaultSizeIndex: optional('default_size_index', int, 0),
  isFixedSize: optional('is_fixed_size', flag, false),
  generateCount: optional('generate_count', int, 1),
});

/** The templates that the user likes; the one used last comes first. */
export async function listFavorites(): Promise<DrawModel[]> {
  const db = await openAppDatabase();
  const rows = await db.select('SELECT * FROM favorite ORDER BY used_at DESC');
  return rows.map((row) => makeDrawModel(favorite.read(row)));
}

/** Notes that the user likes a template, or no longer does. */
export async function setFavorite(template: DrawModel, isLiked: boolean, now = Date.now()): Promise<void> {
  const db = await openAppDatabase();
  if (!isLiked) {
    await db.change('DELETE FROM favorite WHERE model_id = ?', [template.id]);
    return;
  }
  const row = { ...(favorite.write(template) as Row), used_at: now };
  const columns = Object.keys(row);
  await db.change(
    `INSERT OR REPLACE INTO favorite (${columns}) VALUES (${columns.map(() => '?')})`,
    Object.values(row),
  );
}

/** Notes that a template was used; does nothing when the user doesn't like it. */
export async function touchFavorite(modelId: number, now = Date.now()): Promise<void> {
  const db = await openAppDatabase();
  await db.change('UPDATE favorite SET used_at = ? WHERE model_id = ?', [now, modelId]);
}

export const currentVersion = 19;

const localTime = `DEFAULT (datetime(CURRENT_TIMESTAMP,'localtime'))`;

/** By version: the statements that lead from it to the next one. A new file takes them all. */
const steps: Record<number, string[]> = {
  0: [
    `CREATE TABLE IF NOT EXISTS composite_saved (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      draw_id TEXT NOT NULL,
      path TEXT NOT NULL UNIQUE,
      create_at DATETIME NOT NULL DEFAULT CURRENT_TIMESTAMP
    )`,
  ],
  1: [
    `CREATE TABLE IF NOT EXISTS used_photo_history (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      path TEXT NOT NULL UNIQUE,
      used_at DATETIME NOT NULL ${localTime}
    )`,
  ],
  2: [
    `CREATE TABLE IF NOT EXISTS favorite (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      model_id INTEGER NOT NULL UNIQUE,
      model_name TEXT NOT NULL,
      url TEXT,
      cover_image_url TEXT,
      original_image_url TEXT,
      original_image_blur_hash TEXT,
      gen_image_url TEXT,
      gen_image_blur_hash TEXT,
      slide_cover_original_image_url TEXT,
      slide_cover_original_image_blur_hash TEXT,
      slide_cover_gen_image_url TEXT,
      slide_cover_gen_image_blur_hash TEXT,
      cover_width_height_ratio TEXT
    )`,
  ],
  3: [
    'ALTER TABLE favorite ADD COLUMN content_type INTEGER NOT NULL DEFAULT (0)',
    'ALTER TABLE favorite ADD COLUMN support_sizes TEXT',
    'ALTER TABLE favorite ADD COLUMN support_custom_prompt BOOLEAN NOT NULL DEFAULT FALSE',
    'ALTER TABLE favorite ADD COLUMN default_size_index INTEGER NOT NULL DEFAULT (0)',
  ],
  4: [
    'ALTER TABLE favorite ADD COLUMN model_type INTEGER NOT NULL DEFAULT (0)',
    'ALTER TABLE favorite ADD COLUMN logo_image_url TEXT',
  ],
  5: ['ALTER TABLE favorite ADD COLUMN model_style INTEGER NOT NULL DEFAULT (0)'],
  6: [
    `CREATE TABLE IF NOT EXISTS face_history (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      local_path TEXT NOT NULL UNIQUE,
      oss_key TEXT,
      asset TEXT,
      used_at DATETIME NOT NULL ${localTime}
    )`,
  ],
  8: ['ALTER TABLE favorite ADD COLUMN used_at INTEGER NOT NULL DEFAULT (0)'],
  9: [
    `CREATE TABLE IF NOT EXISTS search_record (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      keyword TEXT NOT NULL,
      timestamp INTEGER NOT NULL,
      create_at DATETIME NOT NULL DEFAULT CURRENT_TIMESTAMP
    )`,
  ],
  11: ['ALTER TABLE favorite ADD COLUMN more_style_image TEXT'],
  12: ['ALTER TABLE favorite ADD COLUMN is_live INTEGER NOT NULL DEFAULT (0)'],
  13: [
    `CREATE TABLE IF NOT EXISTS model_history (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      local_path TEXT NOT NULL UNIQUE,
      asset TEXT,
      used_at DATETIME NOT NULL ${localTime}
    )`,
    `CREATE TABLE IF NOT EXISTS magic_input_history (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      content TEXT NOT NULL UNIQUE,
      used_at DATETIME NOT NULL ${localTime}
    )`,
  ],
  14: [
    'ALTER TABLE favorite ADD COLUMN cover_image_url2 TEXT',
    `CREATE TABLE IF NOT EXISTS photo_history (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      asset_id TEXT NOT NULL UNIQUE,
      model_position TEXT,
      model_id INTEGER,
      model_name TEXT,
      create_at DATETIME NOT NULL ${localTime}
    )`,
  ],
  15: [
    'ALTER TABLE favorite ADD COLUMN is_fixed_size INTEGER',
    'ALTER TABLE favorite ADD COLUMN generate_count INTEGER',
  ],
  16: [
    'ALTER TABLE favorite ADD COLUMN support_custom_prompt_new INTEGER NOT NULL DEFAULT (0)',
    'UPDATE favorite SET support_custom_prompt_new = CASE WHEN support_custom_prompt = true THEN 1 ELSE 0 END',
  ],
  17: [
    'DROP TABLE IF EXISTS video_history',
    `CREATE TABLE IF NOT EXISTS ai_photo_render_history (
      _id INTEGER PRIMARY KEY AUTOINCREMENT,
      group_id TEXT,
      group_name TEXT,
      profile_cover_url TEXT,
      profile_ids TEXT NOT NULL,
      model_ids TEXT NOT NULL,
      photo_count INTEGER NOT NULL DEFAULT (0),
      photo_urls TEXT,
      photo_paths TEXT,
      draw_id TEXT,
      task_state TEXT,
      is_unread INTEGER NOT NULL DEFAULT (1),
      created_at DATETIME NOT NULL ${localTime}
    )`,
  ],
};

/** The steps that bring a file from one version to another, in their order. */
export function stepsBetween(from: number, to: number): { version: number; statements: string[] }[] {
  return Object.entries(steps)
    .map(([version, statements]) => ({ version: Number(version), statements }))
    .filter(({ version }) => version >= from && version < to);
}

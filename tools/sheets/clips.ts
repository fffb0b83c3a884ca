/*
 * Makes the rows of sheets whose cells are films of four seconds: some from sentences in ten
 * languages, others from photos. The video styles are turned into rows by the `kind` of their way,
 * which decides whether a film gets one photo or two side by side. Both sorts end in `clip`, which
 * writes the film next to the page and returns the tag that plays it.
 */
import { readdirSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import sharp from 'sharp';
import { type ClipOrder, makeClip } from '../../server/clips/clip-maker.ts';
import { ways } from '../../server/clips/ways.ts';
import { videoStyles } from '../../server/content/video-styles.ts';
import type { Families, Row } from './row.ts';

/**
 * `path` has no ending yet. The tag names just the file, as the page lies in the same folder.
 */
async function clip(path: string, order: Omit<ClipOrder, 'target' | 'seconds'>): Promise<string> {
  const target = `${path}.mp4`;
  await makeClip({ ...order, target, seconds: 4 });
  return `<video src="${basename(target)}" style="max-width: 100%" muted loop autoplay playsinline></video>`;
}

/** As people type them. The words are known by now: whoever wants to know how well others do, writes new ones. */
const sentences: Record<string, string[]> = {
  en: [
    'a sleepy panda floating down a river on a rubber ring, summer afternoon',
    'pirate ship in a storm, lightning everywhere',
  ],
  de: ['Ein Igel läuft durch buntes Herbstlaub', 'Zwei Eisbären schauen sich nachts die Nordlichter an'],
  fr: [
    'une girafe qui mange les feuilles d’un arbre dans la savane',
    'un couple qui danse sous la pluie à Paris la nuit',
  ],
  es: [
    'un gato naranja durmiendo sobre los libros de una biblioteca',
    'globos aerostáticos volando sobre las montañas al amanecer',
  ],
  pt: ['um cachorro surfando nas ondas do Rio de Janeiro', 'uma coruja numa árvore em noite de lua cheia'],
  ja: ['雪の中を歩くペンギンの親子', '夏祭りで花火を見る浴衣の女の子'],
  ko: ['눈 덮인 산을 오르는 등산객', '꽃밭에서 나비를 쫓는 강아지'],
  th: ['ปลาโลมากระโดดเหนือทะเลตอนพระอาทิตย์ตก', 'หุ่นยนต์เดินเล่นในเมืองตอนกลางคืน'],
  zh: ['一只小狐狸在雪地里奔跑，清晨的阳光', '奶奶在厨房里做饺子'],
  'zh-hant': ['夜晚的海邊燈塔，滿天星星', '小女孩騎著獨角獸飛過彩虹'],
};

/** Whom the people of a photo meet: those of the next one in its folder. */
function friendOf(photo: string): string {
  const folder = dirname(photo);
  const photos = readdirSync(folder).filter((file) => /\.(jpe?g|png|webp)$/i.test(file));
  // The last photo wraps round to the first: of three, index 2 gives (2 + 1) % 3 = 0. A photo
  // alone in its folder meets itself.
  return join(folder, photos[(photos.indexOf(basename(photo)) + 1) % photos.length] as string);
}

/** Two photos side by side, as the app sends them. */
async function besideFriend(photo: string, path: string): Promise<string> {
  const target = `${path}-both.jpg`;
  // `rotate()` without an angle turns the photo upright by its EXIF data, which has to happen
  // before it is cropped. Two halves of 900 by 1200 fill the sheet of 1800 by 1200 exactly.
  const [left, right] = await Promise.all(
    [photo, friendOf(photo)].map((file) => sharp(file).rotate().resize(900, 1200, { fit: 'cover' }).toBuffer()),
  );
  const sheet = sharp({ create: { width: 1800, height: 1200, channels: 3, background: '#fff' } });
  const both = sheet.composite([
    { input: left, left: 0, top: 0 },
    { input: right, left: 900, top: 0 },
  ]);
  writeFileSync(target, await both.jpeg().toBuffer());
  return target;
}

const ofPhotos = videoStyles.flatMap(({ template: { model_id, model_name } }): Row[] => {
  // Styles without a way, and drawn ones, give no row; `flatMap` drops the empty list.
  const way = ways[model_id];
  if (!way || way.kind === 'drawn') return [];
  const alone = (picture: string, path: string) => clip(path, { picture, way, sentence: '' });
  const paired = async (photo: string, path: string) =>
    clip(path, { picture: await besideFriend(photo, path), isPair: true, way, sentence: '' });
  const rows = [{ name: model_name, make: way.kind === 'change' ? paired : alone }];
  // A `change` is made from two photos alone. `hug` and `together` get a second row, so that one
  // photo can be compared with two.
  return ['hug', 'together'].includes(way.kind) ? [...rows, { name: `${model_name}, two photos`, make: paired }] : rows;
});

export const clips: Families = {
  'Films of sentences': [0, 1].map((turn) => ({
    name: '',
    cells: Object.keys(sentences).length,
    make: async (_photo, path, column) => {
      // The column picks the language in the order of `sentences`, the turn one of its two: column
      // 2 in turn 1 is the second French one.
      const sentence = Object.values(sentences)[column]?.[turn] ?? '';
      // These rows have neither a name nor a photo, so `path` is the same for all their cells.
      // Turn and column keep the films from overwriting each other.
      return `${await clip(`${path}${turn}${column}`, { sentence })}<br>${sentence}`;
    },
  })),
  'Photos in motion': ofPhotos,
};

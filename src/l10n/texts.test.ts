import { describe, expect, test } from 'vitest';
import { readLocale } from '../platform/locale';
import { de } from './de';
import { en, type L } from './en';
import { es } from './es';
import { fr } from './fr';
import { ja } from './ja';
import { ko } from './ko';
import { type MarkupNode, parseMarkup } from './markup';
import { pt } from './pt';
import { tableFor } from './texts';
import { th } from './th';
import { zh } from './zh';
import { zhHant } from './zh-hant';

const tables = [en, de, es, fr, ja, ko, pt, th, zh, zhHant];

/** The text with an argument that can be found again. */
const fill = (text: L[keyof L]): string => (typeof text === 'string' ? text : text(42 as never));
const lineBreaks = (text: string): number => text.split('\n').length - 1;

/** Every tag with its attributes, then all words that are left. */
function readTags(nodes: readonly MarkupNode[]): { tags: string[]; words: string } {
  const tags: string[] = [];
  let words = '';
  for (const node of nodes) {
    if (typeof node === 'string') words += node;
    else {
      const inner = readTags(node.children ?? []);
      tags.push(`${node.tag} ${[...node.attributes].join()} ${inner.tags}`);
      words += inner.words;
    }
  }
  return { tags: tags.sort(), words };
}

describe.each(tables)('the texts of "$localeName"', (table) => {
  /** Short words under sample photos: some languages need two lines, others one. */
  const oneOrTwoLines = ['faceBlocked', 'facingSideways', 'halfFace', 'dimLight'];

  test('have the tags, arguments and lines of the English ones', () => {
    const faults = Object.keys(en).filter((name) => {
      const key = name as keyof L;
      const [text, english] = [fill(table[key]), fill(en[key])];
      const [found, expected] = [readTags(parseMarkup(text)), readTags(parseMarkup(english))];
      const sameLines = oneOrTwoLines.includes(key) || lineBreaks(text) === lineBreaks(english);
      const sameArguments = typeof table[key] === 'string' || text.includes('42');
      return !(
        text &&
        sameLines &&
        sameArguments &&
        `${found.tags}` === `${expected.tags}` &&
        !/[<>]/.test(found.words)
      );
    });
    expect(faults).toEqual([]);
  });

  test('name buttons as they are labelled', () => {
    expect(table.createRightsConfirm).toContain(table.createAction);
    expect(table.faceDataConsent).toContain(table.continueAction);
    expect(table.tapRetryToReloadFilters).toContain(table.retryUpper);
  });
});

test.each([
  [
    en,
    'Select 0 Profile, Select a Profile, Select Two Profile, Select 5 Profile',
    '0 Photos, 1 Photo, 2 Photos, 5 Photos',
  ],
  [
    de,
    'Wählen Sie 0 Gesichtsprofile, Wählen Sie ein Gesichtsprofil, Wählen Sie zwei Gesichtsprofile, Wählen Sie 5 Gesichtsprofile',
    '0 Fotos, 1 Foto, 2 Fotos, 5 Fotos',
  ],
  [
    es,
    'Selecciona 0 perfiles faciales, Selecciona un perfil facial, Selecciona dos perfiles faciales, Selecciona 5 perfiles faciales',
    '0 Fotos, 1 Foto, 2 Fotos, 5 Fotos',
  ],
  // French and Portuguese count nothing as one.
  [
    fr,
    'Sélectionnez un profil de visage, Sélectionnez un profil de visage, Sélectionnez deux profils de visage, Sélectionnez 5 profils de visage',
    '0 photo, 1 photo, 2 photos, 5 photos',
  ],
  [
    pt,
    'Selecione um perfil de rosto, Selecione um perfil de rosto, Selecione dois perfis de rosto, Selecione 5 perfis de rosto',
    '0 Foto, 1 Foto, 2 Fotos, 5 Fotos',
  ],
  [
    ja,
    ' 0つの顔プロフィールを選択, 顔プロフィールを選択, 2つの顔プロフィールを選択,  5つの顔プロフィールを選択',
    '0枚, 1枚, 2枚, 5枚',
  ],
  [ko, '프로필 0개 선택, 프로필 선택, 프로필 두 개 선택, 프로필 5개 선택', '0장 사진, 사진 1장, 2장 사진, 5장 사진'],
  [
    th,
    'เลือกโปรไฟล์ใบหน้า 0 รายการ, เลือกโปรไฟล์ใบหน้า, เลือกโปรไฟล์ใบหน้าสองรายการ, เลือกโปรไฟล์ใบหน้า 5 รายการ',
    '0 รูป, 1 รูป, 2 รูป, 5 รูป',
  ],
  [zh, '选择 0个面部档案, 选择一个面部档案, 选择两个面部档案, 选择 5个面部档案', '0张图, 单图, 双图, 5张图'],
  [zhHant, '選擇 0個臉部檔案, 選擇一個臉部檔案, 選擇兩個臉部檔案, 選擇 5個臉部檔案', '0張圖, 單圖, 雙圖, 5張圖'],
])('counts 0, 1, 2 and 5 in "$localeName"', (table, profiles, photos) => {
  expect([0, 1, 2, 5].map(table.selectFaceProfiles).join(', ')).toBe(profiles);
  expect([0, 1, 2, 5].map(table.photoCountSingleDouble).join(', ')).toBe(photos);
});

test.each([
  ['zh-TW', 'zh_Hant'],
  ['zh-Hant-HK', 'zh_Hant'],
  ['zh-CN', 'zh'],
  ['zh-Hans-TW', 'zh'],
  ['pt-BR', 'pt'],
  ['en-GB', 'en'],
  ['he ja de', 'ja'],
  ['it', 'en'],
])('a user with %s reads the texts of "%s"', (languages, table) => {
  expect(tableFor(languages.split(' ').map(readLocale))).toBe(table);
});

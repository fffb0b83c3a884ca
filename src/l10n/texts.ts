import { appLogError } from '../common/logger';
import { computed, signal, useValue } from '../common/signals';
import { type Locale, locales } from '../platform/locale';
import { en, type L } from './en';

export type { L } from './en';

/** Each table arrives when its language is asked for. */
const tables = {
  en: async () => en,
  de: async () => (await import('./de')).de,
  es: async () => (await import('./es')).es,
  fr: async () => (await import('./fr')).fr,
  ja: async () => (await import('./ja')).ja,
  ko: async () => (await import('./ko')).ko,
  pt: async () => (await import('./pt')).pt,
  th: async () => (await import('./th')).th,
  zh: async () => (await import('./zh')).zh,
  zh_Hant: async () => (await import('./zh-hant')).zhHant,
};
export type TableName = keyof typeof tables;

const current = signal<L>(en);
/** The texts of the current locale, for code that is no component. */
export const texts = computed(() => current.value);
/** The texts of the current locale, for components. */
export const useTexts = (): L => useValue(texts);

/** The language of a table as browsers write it: "zh-Hant". */
export const languageTag = ({ localeName }: Pick<L, 'localeName'>): string => localeName.replace('_', '-');

/** The table for the first of the user's languages that has one. */
export function tableFor(preferred: readonly Locale[]): TableName {
  for (const { language, script } of preferred) {
    const name = language === 'zh' && script === 'Hant' ? 'zh_Hant' : language;
    if (name in tables) return name as TableName;
  }
  return 'en';
}

let wanted: TableName = 'en';

export async function showTextsIn(name: TableName): Promise<void> {
  wanted = name;
  const table = await tables[name]().catch((error) => {
    appLogError(`The texts of "${name}" could not be loaded`, error);
    return en;
  });
  if (wanted !== name) return;
  current.value = table;
  document.documentElement.lang = languageTag(table);
}

/** Shows all texts in the user's language, also when that changes while the app runs. */
export function followLocale(): void {
  const show = () => void showTextsIn(tableFor(locales.preferred()));
  locales.onChange(show);
  show();
}

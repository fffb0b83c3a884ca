import de from './texts/de.json' with { type: 'json' };
import es from './texts/es.json' with { type: 'json' };
import fr from './texts/fr.json' with { type: 'json' };
import ja from './texts/ja.json' with { type: 'json' };
import ko from './texts/ko.json' with { type: 'json' };
import pt from './texts/pt.json' with { type: 'json' };
import th from './texts/th.json' with { type: 'json' };
import zh from './texts/zh.json' with { type: 'json' };
import zhHant from './texts/zh-Hant.json' with { type: 'json' };

/** All content is written in English. These are its texts in the app's other languages, by what they say in English. */
export const translations: Record<string, Record<string, string>> = {
  de,
  es,
  fr,
  ja,
  ko,
  pt,
  th,
  zh,
  'zh-Hant': zhHant,
};

const shownTexts = [
  'category',
  'rec_subtitle',
  'notice_text',
  'title',
  'sub_title',
  'btn_text',
  'model_name',
  'name',
  'prompt',
  'expression',
  'mode',
  'strength',
];

/**
 * A document as users of a language read it, as far as its texts are known there. Names of tabs stay and get a local one
 * beside them.
 */
export function inLanguage<T>(document: T, language = ''): T {
  const texts = translations[language];
  if (!texts) return document;
  return JSON.parse(JSON.stringify(document), (key, value) => {
    if (shownTexts.includes(key)) return texts[value] ?? value;
    return value?.tab_name ? { ...value, local_tab_name: texts[value.tab_name] } : value;
  });
}

import type { Off } from '../common/scope';

export interface Locale {
  language: string;
  script?: string;
  country?: string;
}

interface Locales {
  /** The user's languages, the favourite first. */
  preferred(): Locale[];
  onChange(callback: () => void): Off;
}

/** Reads a browser's language tag as phones give it: Chinese always says its script, which decides its texts. */
export function readLocale(tag: string): Locale {
  const { language, script, region } = new Intl.Locale(tag);
  const written = language === 'zh' ? new Intl.Locale(tag).maximize().script : script;
  return { language, ...(written && { script: written }), ...(region && { country: region }) };
}

function isTag(text: string): boolean {
  try {
    return Boolean(new Intl.Locale(text));
  } catch {
    return false;
  }
}

export const locales: Locales = {
  // Some systems name a language in a form of their own, such as "en-US@posix".
  preferred: () => navigator.languages.filter(isTag).map(readLocale),

  onChange(callback) {
    addEventListener('languagechange', callback);
    return () => removeEventListener('languagechange', callback);
  },
};

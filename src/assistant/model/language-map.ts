import { texts } from '../../localization';

/** Text by language code, or one text for all languages. */
export type LanguageMap = string | Record<string, string>;

/** Returns the text in the user's language, otherwise in English, otherwise in any language. */
export const inLanguage = (text: LanguageMap): string =>
  typeof text === 'string' ? text : (text[texts._language] ?? text.en ?? Object.values(text)[0] ?? '');

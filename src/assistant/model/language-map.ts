import { texts } from '../../localization';

/** A text by language code, or one text for all languages. */
export type LanguageMap = string | Record<string, string>;

/** The user's language, else English, else whichever there is. */
export const inLanguage = (text: LanguageMap): string =>
  typeof text === 'string' ? text : (text[texts._language] ?? text.en ?? Object.values(text)[0] ?? '');

import type { LanguageMap } from '../model/language-map';

/** "None of these" in all languages: doctors read a summary in theirs, and a page has only the texts of its patient. */
export const noneOfThese: LanguageMap = {
  bg: 'Нито едно от тези',
  de: 'Nichts davon',
  en: 'None of these',
  es: 'Ninguno de estos',
  pl: 'Żadne z powyższych',
};

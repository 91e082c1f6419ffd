import type { LanguageMap } from '../model/language-map';

/** "None of these" in all languages, because the doctor may read another language than the patient. */
export const noneOfThese: LanguageMap = {
  bg: 'Нито едно от тези',
  de: 'Nichts davon',
  en: 'None of these',
  es: 'Ninguno de estos',
  pl: 'Żadne z powyższych',
};

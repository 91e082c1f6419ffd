/** Text in each language of the pages. */
export interface Text {
  en: string;
  de: string;
  bg: string;
}

export const text = (en: string, de = en, bg = en): Text => ({ en, de, bg });

export const inLanguage = (value: Text, language: string): string => value[language as keyof Text] ?? value.en;

/** Returns all languages in a single text, as the service sends names and labels. */
export const multilingual = (value: Text): string =>
  Object.entries(value)
    .map(([language, part]) => `${language}: ${part}`)
    .join('\n');

/** Returns one language of a text that `multilingual` has made. */
export function spoken(value = '', language: string): string {
  const lines = value.split('\n');
  const line = [language, 'en'].map((id) => lines.find((one) => one.startsWith(`${id}: `))).find(Boolean);
  return line?.slice(4) ?? value;
}

/** Returns a time `days` days ago. A time that is still to come today is moved to yesterday. */
export function daysAgo(days: number, hour = 9, minute = 0): string {
  const date = new Date();
  date.setHours(hour, minute, 0, 0);
  if (days === 0 && date.getTime() > Date.now()) date.setDate(date.getDate() - 1);
  date.setDate(date.getDate() - days);
  return date.toISOString();
}

/** Character at which a long word may break. Searches ignore it, because people don't type it. */
export const SOFT_HYPHEN = '\u00ad';

/** Returns a name in the form in which searches compare it. */
export const asTyped = (name: string): string => name.replaceAll(SOFT_HYPHEN, '').trim().toLowerCase();

/** One text in the languages of the pages. */
export interface Text {
  en: string;
  de: string;
  bg: string;
}

export const text = (en: string, de = en, bg = en): Text => ({ en, de, bg });

export const inLanguage = (value: Text, language: string): string => value[language as keyof Text] ?? value.en;

/** All languages in one value, as names and labels of the service come. */
export const multilingual = (value: Text): string =>
  Object.entries(value)
    .map(([language, part]) => `${language}: ${part}`)
    .join('\n');

/** One language of such a value. */
export function spoken(value = '', language: string): string {
  const lines = value.split('\n');
  const line = [language, 'en'].map((id) => lines.find((one) => one.startsWith(`${id}: `))).find(Boolean);
  return line?.slice(4) ?? value;
}

/** By the clock of the service’s machine. What lies ahead today was yesterday. */
export function daysAgo(days: number, hour = 9, minute = 0): string {
  const date = new Date();
  date.setHours(hour, minute, 0, 0);
  if (days === 0 && date.getTime() > Date.now()) date.setDate(date.getDate() - 1);
  date.setDate(date.getDate() - days);
  return date.toISOString();
}

/** Where a long word may break. Nobody types it. */
export const SOFT_HYPHEN = '\u00ad';

/** A name as a search compares it. */
export const asTyped = (name: string): string => name.replaceAll(SOFT_HYPHEN, '').trim().toLowerCase();

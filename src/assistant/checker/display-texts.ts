import { texts } from '../../localization';

/** `n` from 1; any other number has no text. */
export const resolveSeverity = (n = 0): string =>
  ['', texts.veryLow, texts.low, texts.medium, texts.high, texts.veryHigh][n] ?? '';

export const periods = (): string[] => [
  texts.lessThanDay,
  texts.dayToWeek,
  texts.weekToMonth,
  texts.monthToYear,
  texts.moreThanYear,
];

export const resolvePeriod = (n: number): string => periods()[n - 1] ?? '';

/** The first three, and how many more there are. */
export function resolveSymptoms<Item extends { name: string }>(list: readonly Item[]): (Item | { name: string })[] {
  if (list.length <= 3) return [...list];
  return [...list.slice(0, 3), { name: `${texts.and} ${list.length - 3} ${texts.more}` }];
}

/** A name or an answer inside a sentence. German nouns keep their capital. */
export const inSentence = (text: string): string => (texts._language === 'de' ? text : text.toLowerCase());

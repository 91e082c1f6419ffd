import { texts } from '../../localization';

/** Returns the text for a severity from 1 to 5, and an empty text for any other number. */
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

/** Returns the first three names, followed by the number of the remaining ones. */
export function resolveSymptoms<Item extends { name: string }>(list: readonly Item[]): (Item | { name: string })[] {
  if (list.length <= 3) return [...list];
  return [...list.slice(0, 3), { name: `${texts.and} ${list.length - 3} ${texts.more}` }];
}

/** Returns a name or an answer as it is written inside a sentence. German nouns keep their capital letter. */
export const inSentence = (text: string): string => (texts._language === 'de' ? text : text.toLowerCase());

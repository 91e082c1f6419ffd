import { formatNumber } from './format-number';
import { texts } from './texts';

/** Returns a number with its noun, such as "1 review" or "5 reviews". `word` is the usual form of the noun. `few`
 *  contains the forms for special numbers, by plural category, such as `{ one: 'review' }`. */
export function counted(count: number, few: Partial<Record<Intl.LDMLPluralRule, string>>, word: string): string {
  const form = new Intl.PluralRules(texts._language).select(count);
  return `${formatNumber(count)} ${few[form] ?? word}`;
}

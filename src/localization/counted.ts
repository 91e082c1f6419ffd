import { formatNumber } from './format-number';
import { texts } from './texts';

/** Returns a number with its noun, such as "1 review" or "5 reviews". `few` contains the forms of the noun for some
 *  numbers, by plural rule, such as "one". `word` is the form for all other numbers. */
export function counted(count: number, few: Partial<Record<Intl.LDMLPluralRule, string>>, word: string): string {
  const form = new Intl.PluralRules(texts._language).select(count);
  return `${formatNumber(count)} ${few[form] ?? word}`;
}

import { formatNumber } from './format-number';
import { texts } from './texts';

/** Returns a number with its noun, such as "5 reviews". `few` has the forms that differ from `word`, such as
 *  `{ one: 'review' }`. */
export function counted(count: number, few: Partial<Record<Intl.LDMLPluralRule, string>>, word: string): string {
  const form = new Intl.PluralRules(texts._language).select(count);
  return `${formatNumber(count)} ${few[form] ?? word}`;
}

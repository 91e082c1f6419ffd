import { formatNumber } from './format-number';
import { texts } from './texts';

/** A number with its word: "1 review", "5 reviews". `few` has the words that a language uses with small numbers. */
export function counted(count: number, few: Partial<Record<Intl.LDMLPluralRule, string>>, word: string): string {
  const form = new Intl.PluralRules(texts._language).select(count);
  return `${formatNumber(count)} ${few[form] ?? word}`;
}

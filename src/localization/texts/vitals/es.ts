/*
 * Spanish text for vitals; `Partial` lets keys be left out.
 */
import type en from './en.ts';

export default {
  valuesAsTable: 'Valores en una tabla',
} satisfies Partial<typeof en>;

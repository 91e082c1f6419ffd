/*
 * Polish text for vitals, type-checked against the English keys.
 */
import type en from './en.ts';

export default {
  valuesAsTable: 'Wartości w tabeli',
} satisfies Partial<typeof en>;

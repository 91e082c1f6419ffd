/*
 * Bulgarian text for vitals; `homeTable` fills missing keys with English.
 */
import type en from './en.ts';

export default {
  valuesAsTable: 'Стойностите в таблица',
} satisfies Partial<typeof en>;

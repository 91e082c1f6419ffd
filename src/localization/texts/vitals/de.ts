/*
 * German text for vitals; `satisfies` rejects keys unknown in English.
 */
import type en from './en.ts';

export default {
  valuesAsTable: 'Werte als Tabelle',
} satisfies Partial<typeof en>;

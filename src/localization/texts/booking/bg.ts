/*
 * Supplies the Bulgarian booking text, checked against the keys of the English table.
 */
import type en from './en';

export default {
  bookingTab: 'Нов час',
} satisfies Partial<typeof en>;

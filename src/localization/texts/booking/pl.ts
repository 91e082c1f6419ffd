/*
 * Supplies the Polish booking text; the English table is imported only as a type.
 */
import type en from './en';

export default {
  bookingTab: 'Umów',
} satisfies Partial<typeof en>;

/*
 * Supplies the Spanish booking text; `Partial` lets a translation omit keys.
 */
import type en from './en';

export default {
  bookingTab: 'Reservar',
} satisfies Partial<typeof en>;

/*
 * Supplies the German booking text; a key unknown in English fails the type check.
 */
import type en from './en';

export default {
  bookingTab: 'Buchen',
} satisfies Partial<typeof en>;

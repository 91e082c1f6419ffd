import type { TextTable } from './texts/english';

/** What the installer adds to the page's table. */
interface LanguageFacts {
  /** full names, Sunday first */
  _weekDays: string[];
  _weekDaysShort: string[];
  _defaultDateFormat: string;
  _defaultTimeFormat: string;
}

/** All texts of the page's language, filled before anything else runs. Read a text where it is shown, never while a
 *  module loads. */
export const texts = {} as TextTable & LanguageFacts;

import type { TextTable } from './texts/english';

/** Texts that `installTexts` adds to the page's own table. */
interface LanguageFacts {
  /** full names of the weekdays, Sunday first */
  _weekDays: string[];
  _weekDaysShort: string[];
  _defaultDateFormat: string;
  _defaultTimeFormat: string;
}

/** All texts in the page's language. Read a text only when it is shown: while modules are loading, this table may still
 *  be empty. */
export const texts = {} as TextTable & LanguageFacts;

import { formatDate, getLanguageText, readDate } from '../../localization';
import { readFormat } from '../dates/date-text';
import { cleanMarkup } from './clean-markup';

/** Returns a date as text. `format` is a pattern or the name of one, such as "FORMAT7". */
export function dateText(value: Parameters<typeof readDate>[0], format = ''): string {
  const date = readDate(value);
  return date ? formatDate(date, readFormat(format)) : 'N/A';
}

/** Returns the part in the user's language, from a text that contains several languages. */
export const localText = (value?: string | null): string => getLanguageText(value) ?? '';
export const localHtml = (value?: string | null): string => cleanMarkup(localText(value));

import { formatDate, getLanguageText, parseDate, scheduledDatesHelper } from '../../localization';
import { cleanMarkup } from './clean-markup';

type DateValue = Parameters<typeof parseDate>[0];

/** `format` is a pattern or the name of one, such as "FORMAT7". */
export function dateText(value: DateValue, format: string): string {
  const date = parseDate(value);
  const named = format.startsWith('FORMAT') && scheduledDatesHelper[format as 'FORMAT7'];
  return date ? formatDate(date, named || format) : 'N/A';
}

/** The user's language of a text in several. */
export const localText = (value?: string | null): string => getLanguageText(value) ?? '';
export const localHtml = (value?: string | null): string => cleanMarkup(localText(value));

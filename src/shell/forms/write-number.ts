import { numberFormat, texts } from '../../localization';

/** Returns a number as text for an input, without separators for thousands. Returns an empty text for 0 and for a
 *  missing number. */
export const writeNumber = (value?: number | null): string =>
  value ? numberFormat(texts._language, { maximumFractionDigits: 2, useGrouping: false }).format(value) : '';

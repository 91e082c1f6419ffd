import { numberFormat, texts } from '../../localization';

/** Returns a number as text for an input, without separators for thousands. Returns an empty text if there is no
 *  number. */
export const writeNumber = (value?: number | null): string =>
  value ? numberFormat(texts._language, { maximumFractionDigits: 2, useGrouping: false }).format(value) : '';

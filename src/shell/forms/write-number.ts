import { numberFormat, texts } from '../../localization';

/** A number as it could have been typed into a field: nothing stands between thousands, and no number is an empty field. */
export const writeNumber = (value?: number | null): string =>
  value ? numberFormat(texts._language, { maximumFractionDigits: 2, useGrouping: false }).format(value) : '';

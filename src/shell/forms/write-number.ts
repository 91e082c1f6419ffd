import { texts } from '../../localization';

/** A number as it could have been typed into a field: nothing stands between thousands, and no number is an empty field. */
export const writeNumber = (value?: number | null): string =>
  value ? new Intl.NumberFormat(texts._language, { maximumFractionDigits: 2, useGrouping: false }).format(value) : '';

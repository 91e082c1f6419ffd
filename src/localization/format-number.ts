import { texts } from './texts';

/** A number as the user's language writes it. */
export const formatNumber = (value: number, decimals = 1): string =>
  new Intl.NumberFormat(texts._language, { maximumFractionDigits: decimals }).format(value);

import { numberFormat } from './number-format';
import { texts } from './texts';

/** Returns a number as the user's language writes it, with at most `decimals` and at least `least` decimals. */
export const formatNumber = (value: number, decimals = 1, least = 0): string =>
  numberFormat(texts._language, { maximumFractionDigits: decimals, minimumFractionDigits: least }).format(value);

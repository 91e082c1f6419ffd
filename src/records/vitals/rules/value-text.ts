import { formatNumber } from '../../../localization';
import type { Values } from '../model/vital';

/** A reading in words: "128/81". Empty while a number is missing. */
export const writeValues = (values: Values, decimals = 2, least = 0): string =>
  values.every(Boolean) ? values.map((value) => formatNumber(value!, decimals, least)).join('/') : '';

/** What belongs together stays on one line. */
export const withUnit = (value: string, unit: string): string => (unit ? `${value}\u00a0${unit}` : value);

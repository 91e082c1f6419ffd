import { formatNumber } from '../../../localization';
import type { Values } from '../model/vital';

/** Returns a reading as text, such as "128/81". Empty if a number is missing or 0. */
export const writeValues = (values: Values, decimals = 2, least = 0): string =>
  values.every(Boolean) ? values.map((value) => formatNumber(value!, decimals, least)).join('/') : '';

/** Returns a value with its unit. A non-breaking space keeps both on one line. */
export const withUnit = (value: string, unit: string): string => (unit ? `${value}\u00a0${unit}` : value);

/*
 * Checks the unit conversions by exact comparison, which works because each result is rounded.
 */
import { expect, test } from 'vitest';
import { unitConverter as convert } from './unit-converter';

test.each([
  [convert.fahrenheitToCelsius(98.6), 37],
  [convert.celsiusToFahrenheit(37), 98.6],
  [convert.mgDlToMmL(100), 5.55],
  [convert.mmLToMgDl(5.55), 100],
  [convert.lbToKg(150), 68.04],
  [convert.kgToLb(68.04), 150],
  [convert.inchesToMeters(70), 1.78],
  [convert.inchesToCentimeters(70), 178],
])('conversion %#', (converted, expected) => {
  expect(converted).toBe(expected);
});

test.each([
  [72, 6, null],
  [6, null, 6],
  [71.97, 6, null],
  [65.5, 5, 5.5],
  [0, null, null],
  [undefined, null, null],
])('%s inches are %s feet and %s inches', (total, feet, inches) => {
  expect(convert.inchesToFeetAndInches(total)).toEqual({ feet, inches });
});

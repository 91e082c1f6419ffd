/*
 * Checks that entered values reach their stored unit and that a displayed weight survives a save
 * unchanged.
 */
import { expect, test } from 'vitest';
import { valueConverter } from './value-converter';

// With weightUnit 1, 80 is taken as kilograms and becomes 176.37 pounds; with 0 the number stays.
// Whole-number fields cut off decimals, so 72.9 gives 72, and turn empty text into null instead of
// NaN.
test.each([
  ['weight', 80, { weightUnit: 1 }, 176.37],
  ['weight', 176.37, { weightUnit: 0 }, 176.37],
  ['bodyTemperature', '37', { temperatureUnit: 1 }, 98.6],
  ['bloodGlucose', '5.5', { bloodGlucoseUnit: 1 }, 99.1],
  ['pulseRate', '72.9', {}, 72],
  ['pulseRate', 0, {}, 0],
  ['pulseRate', '', {}, null],
  ['weight', '', { weightUnit: 1 }, Number.NaN],
] as const)('%s entered as %s is stored in its one unit', (key, entered, units, stored) => {
  expect(valueConverter.getValue(key, { [key]: entered, ...units })).toEqual(stored);
});

test('both halves of a blood pressure are stored together', () => {
  const record = { bloodPressure: { systolic: '128' as unknown as number } };
  // The missing half is read as NaN, which becomes null.
  expect(valueConverter.getValue('bloodPressure.systolic', record)).toEqual({ systolic: 128, diastolic: null });
});

test('a weight shown in kilograms and saved unchanged stays the same', () => {
  const shown = valueConverter.convertValue('weight', 176.37, { weightUnit: 1 });
  expect(shown).toBe(80);
  expect(valueConverter.getValue('weight', { weight: shown, weightUnit: 1 })).toBe(176.37);
});

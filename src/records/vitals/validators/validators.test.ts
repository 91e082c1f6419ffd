/*
 * Runs validators on single values and compares both the result and the message. The limits come
 * from the validators' constants, so changing one of those means changing the table here.
 */
import { expect, test } from 'vitest';
import { validators } from './validators';

type Name = keyof typeof validators;

const EMPTY = 'Please enter a value first';
const NO_NUMBER = 'You need to enter a numeric value';
/**
 * No `unitName` is set in these tests, so the message ends with the bare upper limit.
 */
const between = (min: number, max: number) => `Please enter a value between ${min} and ${max}`;
const pressure = (systolic: number, diastolic: number) => ({ systolic, diastolic });

// NaN, 0 and blank text count as nothing entered, so they fail before any limit is compared. This
// holds for a glucose of 0 too, although its message names 0 as the lower limit. For 251 over 29,
// only the systolic error is expected.
test.each<[Name, unit: number, value: unknown, error: string]>([
  ['pulseRateValidator', 0, 30, ''],
  ['pulseRateValidator', 0, 351, between(30, 350)],
  ['pulseRateValidator', 0, Number.NaN, EMPTY],
  ['respiratoryRateValidator', 0, 60, ''],
  ['respiratoryRateValidator', 0, 61, between(1, 60)],
  ['respiratoryRateValidator', 0, 0, EMPTY],
  ['bodyTemperatureValidator', 1, 42, ''],
  ['bodyTemperatureValidator', 0, 42, between(91, 108)],
  ['bodyTemperatureValidator', 0, 108, ''],
  ['bodyTemperatureValidator', 1, 32.9, between(33, 42)],
  ['bloodGlucoseValidator', 1, 25, ''],
  ['bloodGlucoseValidator', 1, 25.01, between(0, 25)],
  ['bloodGlucoseValidator', 0, 400, ''],
  ['bloodGlucoseValidator', 0, 400.5, between(0, 400)],
  ['bloodGlucoseValidator', 0, 0, EMPTY],
  ['weightValidator', 0, 0, EMPTY],
  ['weightValidator', 0, 360.5, ''],
  ['weightValidator', 1, 360.5, between(0, 360)],
  ['weightValidator', 0, '7a', NO_NUMBER],
  ['weightValidator', 0, 'a', NO_NUMBER],
  ['weightValidator', 0, ' ', EMPTY],
  ['bloodPressureValidator', 0, pressure(250, 200), ''],
  ['bloodPressureValidator', 0, pressure(251, 29), 'Systolic value should be between 55 and 250'],
  ['bloodPressureValidator', 0, pressure(120, 29), 'Diastolic value should be between 30 and 200'],
  ['bloodPressureValidator', 0, pressure(120, Number.NaN), NO_NUMBER],
])('%s with unit %i of %j says "%s"', (name, unit, value, error) => {
  // The unit has to be set before `validate`, which chooses the limits by it.
  const validator = Object.assign(new validators[name](), { unit });
  expect([validator.validate(value as never), validator.getValidationError()]).toEqual([!error, error]);
});

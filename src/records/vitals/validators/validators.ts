/*
 * Builds the validators from pairs of limits. Each call of `between` returns a new class that
 * differs from its base only in the range check, and without a second pair the same limits apply
 * in both units. Blood pressure has a class of its own because it consists of two numbers.
 */
import { consts } from '../consts';
import { BloodPressureValidator } from './blood-pressure-validator';
import { ValidatorBase } from './validator-base';

type Limits = readonly [min: number, max: number];

/** Returns a validator class for one number. In the metric unit, other limits can apply. */
const between = (us: Limits, metric = us) =>
  class extends ValidatorBase<unknown> {
    override isInRange(value: unknown): boolean {
      // Chosen at every check, because `unit` can change after construction. A weight of 360.5
      // passes with unit 0 but fails with unit 1, where the limit is 360.
      [this.minValue, this.maxValue] = this.unit ? metric : us;
      return super.isInRange(value);
    }
  };

/** Validators by the names that a clinic's scripts use. */
export const validators = {
  pulseRateValidator: between([consts.MIN_PULSE_RATE_VALUE, consts.MAX_PULSE_RATE_VALUE]),
  respiratoryRateValidator: between([consts.MIN_RESPIRATORY_RATE_VALUE, consts.MAX_RESPIRATORY_RATE_VALUE]),
  bodyTemperatureValidator: between(
    [consts.MIN_BODY_TEMPERATURE_FAHRENHEIT, consts.MAX_BODY_TEMPERATURE_FAHRENHEIT],
    [consts.MIN_BODY_TEMPERATURE_CELSIUS, consts.MAX_BODY_TEMPERATURE_CELSIUS],
  ),
  bloodGlucoseValidator: between(
    [consts.MIN_BLOOD_GLUCOSE_MGDL, consts.MAX_BLOOD_GLUCOSE_MGDL],
    [consts.MIN_BLOOD_GLUCOSE_MML, consts.MAX_BLOOD_GLUCOSE_MML],
  ),
  weightValidator: between([consts.MIN_WEIGHT, consts.MAX_WEIGHT_LB], [consts.MIN_WEIGHT, consts.MAX_WEIGHT_KG]),
  bloodPressureValidator: BloodPressureValidator,
};

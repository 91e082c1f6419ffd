/*
 * Validates a reading of two numbers, the systolic value first. Each check sets `wrongPart` along
 * with the error.
 */
import { consts } from '../consts';
import { ValidatorBase } from './validator-base';

interface Pressure {
  systolic: unknown;
  diastolic: unknown;
}

export class BloodPressureValidator extends ValidatorBase<Pressure> {
  override isNumeric({ diastolic, systolic }: Pressure): boolean {
    const unreadable = [systolic, diastolic].findIndex((value) => !Number.isFinite(value));
    // `findIndex` gives -1 if both are numbers, which becomes 0. For 120 and NaN it is 1.
    this.wrongPart = Math.max(0, unreadable);
    return this.refuseUnless(unreadable < 0, consts.NUMERIC_VALUE_VALIDATION_MSG);
  }

  override isInRange({ diastolic, systolic }: Pressure): boolean {
    const { MAX_DIASTOLIC_VALUE, MAX_SYSTOLIC_VALUE, MIN_DIASTOLIC_VALUE, MIN_SYSTOLIC_VALUE } = consts;
    const { ADD_DIASTOLIC_VALIDATION_MSG, ADD_SYSTOLIC_VALIDATION_MSG } = consts;
    this.wrongPart = 0;
    if (!this.isBetween(Number(systolic), MIN_SYSTOLIC_VALUE, MAX_SYSTOLIC_VALUE, ADD_SYSTOLIC_VALIDATION_MSG))
      return false;
    // Reached only if the systolic value is in range, so one error is reported at a time.
    this.wrongPart = 1;
    return this.isBetween(Number(diastolic), MIN_DIASTOLIC_VALUE, MAX_DIASTOLIC_VALUE, ADD_DIASTOLIC_VALIDATION_MSG);
  }

  /**
   * Lets a missing number through to `isNumeric`, which also finds out which one it is.
   */
  protected override isPresent(): boolean {
    return true;
  }
}

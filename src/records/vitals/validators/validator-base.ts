import { format } from '../../../localization';
import { consts } from '../consts';
import { withUnit } from '../rules/value-text';

/** Base class for validators of typed readings. After a failed validation, `error` says what is wrong. */
export class ValidatorBase<Value = unknown> {
  error = '';
  /** index of the wrong number in a reading that has several: 1 is the diastolic blood pressure */
  wrongPart = 0;
  requiredValidationMsg: string = consts.VITAL_REQUIRED_VALIDATION_MESSAGE;
  minValue?: number;
  maxValue?: number;
  /** unit of the value: 0 US, 1 metric */
  unit = 0;
  /** name of the unit, shown beside the limits */
  unitName = '';

  validate(value: Value): boolean {
    return (
      this.refuseUnless(this.isPresent(value), this.requiredValidationMsg) &&
      this.isNumeric(value) &&
      this.isInRange(value)
    );
  }

  getValidationError(): string {
    return this.error;
  }

  isNumeric(value: Value): boolean {
    return this.refuseUnless(typeof value === 'number', consts.NUMERIC_VALUE_VALIDATION_MSG);
  }

  isInRange(value: Value): boolean {
    return this.isBetween(Number(value), this.minValue!, this.maxValue!, consts.WRONG_INTERVAL_VALIDATION_MSG);
  }

  /** Returns false if nothing was entered. The number 0 counts as nothing too, because nobody measures 0. */
  protected isPresent(value: Value): boolean {
    return Boolean(typeof value === 'string' ? value.trim() : value);
  }

  protected isBetween(value: number, min: number, max: number, text: string): boolean {
    return this.refuseUnless(value >= min && value <= max, format(text, min, withUnit(String(max), this.unitName)));
  }

  protected refuseUnless(isRight: boolean, text: string): boolean {
    if (!isRight) this.error = text;
    return isRight;
  }
}

import { format } from '../../../localization';
import { consts } from '../consts';
import { withUnit } from '../rules/value-text';

/** Checks what somebody entered; `error` says what is wrong with it. */
export class ValidatorBase<Value = unknown> {
  error = '';
  /** which of several numbers that is */
  wrongPart = 0;
  requiredValidationMsg: string = consts.VITAL_REQUIRED_VALIDATION_MESSAGE;
  minValue?: number;
  maxValue?: number;
  /** in which the value is given: 0 US, else metric */
  unit = 0;
  /** as it stands beside the limits */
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

  /** Nobody measures 0: it is an empty entry. */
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

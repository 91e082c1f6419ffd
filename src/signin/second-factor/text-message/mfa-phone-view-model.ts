import { texts } from '../../../localization';
import type { UserPhone } from '../../../platform/identity/mfa-helper';
import { stored } from '../../../shell/storage/keys';
import { codeOf } from '../../../widgets/inputs/telephone-code';
import type { Refusals } from '../../parts/account-form';
import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

/** No country has shorter ones for telephones that take text messages; with its code a number has 15 digits at most. */
const SHORTEST = 5;
const LONGEST = 15;

export interface ChosenPhone {
  phoneNumber: string;
  phoneNumberVerified: boolean;
  /** The account has this number already. */
  phoneNumberExisting: boolean;
}

/** Asks where login codes are to be sent. */
export class MfaPhoneViewModel extends StepViewModel<ChosenPhone> {
  /** entry of the country list such as "Bulgaria +359", or only "+359" */
  selectedCodeOption = stored.countryCode.read() ?? '';
  /** the part behind the country's code */
  phoneNumber = '';
  protected override readonly refusals: Refusals = {
    InvalidParameterException: { field: 'phoneNumber', text: () => texts.clientMfaInvalidPhoneNumber },
  };

  constructor(
    services: SignInServices,
    private readonly existing: UserPhone,
    readonly countries: readonly string[],
  ) {
    super(services);
    if (existing.phoneNumber) this.setPhoneNumber(existing.phoneNumber);
  }

  setPhoneNumber(number: string): void {
    const code = this.countries.map(codeOf).find((known) => number.startsWith(known));
    if (!code) return;
    this.selectedCodeOption = code;
    this.phoneNumber = number.slice(code.length);
  }

  next(): void {
    const { phoneNumber: existing, phoneNumberVerified } = this.existing;
    const code = codeOf(this.selectedCodeOption);
    // Zeros before it are only dialled at home.
    const national = /^0*([1-9]\d*)$/.exec(this.phoneNumber.trim())?.[1];
    const phoneNumber = `${code}${national}`;
    if (national && phoneNumber === existing)
      this.trigger('next', { phoneNumber, phoneNumberVerified, phoneNumberExisting: true });
    else if (!this.phoneNumber.trim()) this.refuse('phoneNumber', texts.clientMfaEmptyPhoneNumber);
    else if (!national || national.length < SHORTEST || digitsOf(phoneNumber) > LONGEST)
      this.refuse('phoneNumber', texts.clientMfaInvalidPhoneNumber);
    else if (!code) this.refuse('selectedCodeOption', texts.clientMfaEmptyCountryCode);
    else this.trigger('next', { phoneNumber, phoneNumberVerified: false, phoneNumberExisting: false });
  }
}

const digitsOf = (number: string) => number.replace(/\D/g, '').length;

import { texts } from '../../../localization';
import type { UserPhone } from '../../../platform/identity/mfa-helper';
import { stored } from '../../../shell/storage/keys';
import { codeOf } from '../../../widgets/inputs/telephone-code';
import { readTelephoneNumber } from '../../../widgets/inputs/telephone-number';
import type { Refusals } from '../../parts/account-form';
import type { SignInServices } from '../../services';
import { StepViewModel } from '../step-view-model';

/** Limits for the number of digits: `SHORTEST` applies to the number without its country code, `LONGEST` to the number
 *  with it. */
const SHORTEST = 4;
const LONGEST = 15;

export interface ChosenPhone {
  phoneNumber: string;
  phoneNumberVerified: boolean;
  /** true if the account already has this number */
  phoneNumberExisting: boolean;
}

/** Asks for the telephone number to which login codes will be sent. */
export class MfaPhoneViewModel extends StepViewModel<ChosenPhone> {
  /** entry of the country list such as "Bulgaria +359", or a code alone such as "+359" */
  selectedCodeOption = stored.countryCode.read() ?? '';
  /** digits after the country code */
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

  /** Removes spaces and other signs from the typed number. If the user has typed a country code with the number,
   *  selects that country code. */
  tidy(): void {
    const { code, number } = readTelephoneNumber(this.phoneNumber, codeOf(this.selectedCodeOption));
    this.phoneNumber = number;
    if (code !== codeOf(this.selectedCodeOption)) this.selectedCodeOption = code;
  }

  next(): void {
    const { phoneNumber: existing, phoneNumberVerified } = this.existing;
    this.tidy();
    const code = codeOf(this.selectedCodeOption);
    const national = this.phoneNumber;
    const phoneNumber = `${code}${national}`;
    if (national && phoneNumber === existing)
      this.trigger('next', { phoneNumber, phoneNumberVerified, phoneNumberExisting: true });
    else if (!national) this.refuse('phoneNumber', texts.clientMfaEmptyPhoneNumber);
    else if (national.length < SHORTEST || digitsOf(phoneNumber) > LONGEST)
      this.refuse('phoneNumber', texts.clientMfaInvalidPhoneNumber);
    else if (!code) this.refuse('selectedCodeOption', texts.clientMfaEmptyCountryCode);
    else this.trigger('next', { phoneNumber, phoneNumberVerified: false, phoneNumberExisting: false });
  }
}

const digitsOf = (number: string) => number.replace(/\D/g, '').length;

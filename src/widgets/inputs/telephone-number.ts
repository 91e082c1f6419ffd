import { parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { latinDigits } from '../../localization';

export interface TelephoneNumber {
  /** digits after the country code */
  number: string;
  /** country code such as "+359", which may have been typed with the number */
  code: string;
}

/** Reads a telephone number as people write and copy it: with or without the country code, with a national prefix, with
 *  an extension. `code`: code of the chosen country, if any. */
export function readTelephoneNumber(text: string, code = ''): TelephoneNumber {
  const typed = latinDigits(text).replace(/^[^\d+]*00/, '+');
  const found = parsePhoneNumberFromString(typed, { defaultCallingCode: code.slice(1) });
  if (found) return { number: found.nationalNumber, code: `+${found.countryCallingCode}` };
  // The number is too short, or its country is unknown.
  return { number: typed.replace(/\D/g, '').replace(/^0+/, ''), code };
}

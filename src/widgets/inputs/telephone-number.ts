import { parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { latinDigits } from '../../localization';

export interface TelephoneNumber {
  /** what follows the country's code */
  number: string;
  /** of the country, such as "+359"; it may have been written with the number */
  code: string;
}

/** Reads a number as people write and copy it: with the country's code or without, with what is dialled before it at home,
 *  with an extension. `code`: of the country that was chosen, if any. */
export function readTelephoneNumber(text: string, code = ''): TelephoneNumber {
  const typed = latinDigits(text).replace(/^[^\d+]*00/, '+');
  const found = parsePhoneNumberFromString(typed, { defaultCallingCode: code.slice(1) });
  if (found) return { number: found.nationalNumber, code: `+${found.countryCallingCode}` };
  // Too short to be one, or of an unknown country.
  return { number: typed.replace(/\D/g, '').replace(/^0+/, ''), code };
}

import { parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { latinDigits } from '../../localization';

export interface TelephoneNumber {
  /** digits after the country code */
  number: string;
  /** country code such as "+359": the one that was typed with the number, or else the one of the chosen country */
  code: string;
}

/** Parses a telephone number with or without its country code. `code`: code of the chosen country, if any. */
export function readTelephoneNumber(text: string, code = ''): TelephoneNumber {
  const typed = latinDigits(text).replace(/^[^\d+]*00/, '+');
  const found = parsePhoneNumberFromString(typed, { defaultCallingCode: code.slice(1) });
  if (found) return { number: found.nationalNumber, code: `+${found.countryCallingCode}` };
  // The number is too short, or its country is unknown.
  return { number: typed.replace(/\D/g, '').replace(/^0+/, ''), code };
}

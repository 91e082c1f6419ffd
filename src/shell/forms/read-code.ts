import { latinDigits } from '../../localization';

const LENGTH = 6;

/** Returns the six digits of the code in a message, such as "137 832", "137-832" or "Code: 137832". Digits of other
 *  scripts become Latin ones. If there is no complete code yet, returns the digits that were typed so far. */
export function readCode(text: string): string {
  const typed = latinDigits(text);
  const [whole = typed] = /(?<!\d)\d{3}[\s\p{Pd}]?\d{3}(?!\d)/u.exec(typed) ?? [];
  return whole.replace(/\D/g, '').slice(0, LENGTH);
}

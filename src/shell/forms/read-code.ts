import { latinDigits } from '../../localization';

const LENGTH = 6;

/** A code as a message brought it, in the digits of any script: "137 832", "137-832" or "Code: 137832". Without one, the
 *  digits that are there so far. */
export function readCode(text: string): string {
  const typed = latinDigits(text);
  const [whole = typed] = /(?<!\d)\d{3}[\s\p{Pd}]?\d{3}(?!\d)/u.exec(typed) ?? [];
  return whole.replace(/\D/g, '').slice(0, LENGTH);
}

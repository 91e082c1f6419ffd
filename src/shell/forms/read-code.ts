import { latinDigits } from '../../localization';

const LENGTH = 6;

/** Returns the code in a text such as "Code: 137-832". Without a complete code, returns the digits typed so far. */
export function readCode(text: string): string {
  const typed = latinDigits(text);
  const [whole = typed] = /(?<!\d)\d{3}[\s\p{Pd}]?\d{3}(?!\d)/u.exec(typed) ?? [];
  return whole.replace(/\D/g, '').slice(0, LENGTH);
}

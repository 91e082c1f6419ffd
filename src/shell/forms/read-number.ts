import { latinDigits } from '../../localization';

/** characters that some keyboards have for a point, a comma and a minus */
const marks: [RegExp, string][] = [
  [/[٫．。｡·]/g, '.'],
  [/[，،]/g, ','],
  [/[−－]/g, '-'],
];

/** Converts a number that was typed in any script to Latin digits and marks: "٣٧٫٥" becomes "37.5". */
export const latinNumber = (text: string): string =>
  marks.reduce((typed, [mark, latin]) => typed.replace(mark, latin), latinDigits(text));

/** Reads a number as people type it, such as "37,5" or "1 500". If `thousands` is ".", "1.500" is 1500. */
export function readNumber(text: string, thousands = ''): number | undefined {
  const typed = latinNumber(text).trim().replace(/[\s٬]/g, ' ');
  const grouped = new RegExp(`^([+-]?[1-9]\\d{0,2}(?:[ ${thousands}]\\d{3})+)([.,]\\d+)?$`).exec(typed);
  const plain = grouped ? grouped[1]!.replace(/[^\d+-]/g, '') + (grouped[2] ?? '') : typed;
  return /^[+-]?(\d+[.,]?|\d*[.,]\d+)$/.test(plain) ? Number(plain.replace(',', '.')) : undefined;
}

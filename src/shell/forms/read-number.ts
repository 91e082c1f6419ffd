import { latinDigits } from '../../localization';

/** Reads a number as people type it: " 007", "37,5", "1 500". Nothing that only programs write, such as "1e5" or "0x10",
 *  is one. `thousands` is what the language puts between them besides a blank: in a German entry "1.500" is 1500. */
export function readNumber(text: string, thousands = ''): number | undefined {
  const typed = latinDigits(text).trim().replace('−', '-').replace(/\s/g, ' ');
  const grouped = new RegExp(`^([+-]?[1-9]\\d{0,2}(?:[ ${thousands}]\\d{3})+)([.,]\\d+)?$`).exec(typed);
  const plain = grouped ? grouped[1]!.replace(/[^\d+-]/g, '') + (grouped[2] ?? '') : typed;
  return /^[+-]?\d+([.,]\d+)?$/.test(plain) ? Number(plain.replace(',', '.')) : undefined;
}

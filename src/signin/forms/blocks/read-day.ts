import { latinDigits, texts } from '../../../localization';
import type { BlockAttributes } from './form-block';

type DayFormat = Pick<BlockAttributes, 'format' | 'separator'>;

const WIDTHS = { D: 2, M: 2, Y: 4 };
type Part = keyof typeof WIDTHS;

/** Returns the order of day, month and year: "DDMMYYYY" puts the day first. */
const orderOf = ({ format = '' }: DayFormat): Part[] =>
  [...new Set(format.toUpperCase().replace(/[^DMY]/g, ''))] as Part[];

/** Splits a typed date into day, month and year. Accepts forms such as "1.5.1984", "1 5 1984" and "01051984". */
function split(typed: string, order: Part[]): string[] {
  if (!/^\d{8}$/.test(typed)) return typed.split(/[^\p{L}\d]+/u);
  let start = 0;
  return order.map((part) => {
    const from = start;
    start += WIDTHS[part];
    return typed.slice(from, start);
  });
}

/** Parses a date in the order that `attributes.format` gives. Returns midnight in the device's time zone. */
export function readDay(text: string, attributes: DayFormat): Date | undefined {
  const order = orderOf(attributes);
  const parts = split(latinDigits(text).trim(), order);
  if (parts.length !== order.length || !parts.every((part) => /^\d+$/.test(part))) return undefined;
  const { Y = 0, M = 0, D = 0 } = Object.fromEntries(order.map((part, index) => [part, Number(parts[index])]));
  const date = new Date(Y, M - 1, D);
  // `Date` changes impossible dates: 31 February becomes a day in March, and the year 84 becomes 1984.
  const isReal = date.getFullYear() === Y && date.getMonth() === M - 1 && date.getDate() === D;
  return isReal ? date : undefined;
}

/** Formats a date in the order and with the separator that `attributes` contains. */
export function writeDay(date: Date, attributes: DayFormat): string {
  const parts = { D: date.getDate(), M: date.getMonth() + 1, Y: date.getFullYear() };
  return orderOf(attributes)
    .map((part) => String(parts[part]).padStart(WIDTHS[part], '0'))
    .join(attributes.separator);
}

/** Returns the pattern that tells people how to write a date: "DD/MM/YYYY", in German "TT.MM.JJJJ". */
export function dayPattern(attributes: DayFormat): string {
  const names = { D: texts.clientDateFormatDay, M: texts.clientDateFormatMonth, Y: texts.clientDateFormatYear };
  return orderOf(attributes)
    .map((part) => names[part].charAt(0).toUpperCase().repeat(WIDTHS[part]))
    .join(attributes.separator);
}

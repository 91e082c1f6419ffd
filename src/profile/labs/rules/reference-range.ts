import { readNumber } from '../../../shell/forms/read-number';

export type Standing = 'low' | 'high';

interface Range {
  from?: number;
  to?: number;
}

const NUMBER = String.raw`\d+(?:[.,]\d+)?`;
const BETWEEN = new RegExp(`(${NUMBER})\\s*[-–—]\\s*(${NUMBER})`);
const LIMIT = new RegExp(`([<≤>≥])\\s*(${NUMBER})`);

/** "1.234" is more than a thousand in one country and little more than one in another: such a number says nothing. */
function clearNumber(text: string): number | undefined {
  return /^[1-9]\d{0,2}[.,]\d{3}$/.test(text.trim()) ? undefined : readNumber(text);
}

/** Only what can be read in one way. A text with several ranges, such as one for women and one for men, has none. */
function rangeOf(curated: string, units: string): Range | undefined {
  // A unit may hold numbers: "10^9/L".
  const text = units ? curated.replaceAll(units, '') : curated;
  const between = BETWEEN.exec(text);
  const limit = between ? null : LIMIT.exec(text);
  const [found] = between ?? limit ?? [];
  if (!found || /\d/.test(text.replace(found, ''))) return undefined;
  if (between) return { from: clearNumber(between[1]!), to: clearNumber(between[2]!) };
  const value = clearNumber(limit![2]!);
  return '<≤'.includes(limit![1]!) ? { to: value } : { from: value };
}

/** Where a value lies that is outside its reference range. Nothing as well when the value or the range can't be read. */
export function standingOf(value: string, curated = '', units = ''): Standing | undefined {
  const number = clearNumber(value);
  const { from, to } = rangeOf(curated, units) ?? {};
  if (number === undefined) return undefined;
  if (from !== undefined && number < from) return 'low';
  return to !== undefined && number > to ? 'high' : undefined;
}

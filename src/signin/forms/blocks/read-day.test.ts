/*
 * Checks typed dates by reading them and writing them back, so a row passes only if day, month and
 * year each landed in the right place.
 */
import { expect, test } from 'vitest';
import { readDay, writeDay } from './read-day';

const european = { format: 'DDMMYYYY', separator: '.' };
const american = { format: 'MMDDYYYY', separator: '/' };
const iso = { format: 'YYYYMMDD', separator: '-' };

test.each([
  ['03.05.1984', european, '03.05.1984'],
  [' 3. 5. 1984 ', european, '03.05.1984'],
  ['3/5/1984', european, '03.05.1984'],
  ['3 5 1984', european, '03.05.1984'],
  ['03051984', european, '03.05.1984'],
  ['5/3/1984', american, '05/03/1984'],
  ['19840503', iso, '1984-05-03'],
  ['29.2.2024', european, '29.02.2024'],
])('"%s" is a day', (text, format, expected) => {
  const day = readDay(text, format)!;
  expect(writeDay(day, format)).toBe(expected);
  expect([day.getHours(), day.getMinutes()]).toEqual([0, 0]);
});

// "13/31/1984" fails because the European order makes 31 the month. In "3.5.1e3", `Number` would
// accept the year as 1000, but each part must consist of digits only.
test.each(['', '31.2.2024', '13/31/1984', '3.5.84', '3.5', '3.5.1984.1', '0x3.5.1984', '3.5.1e3', '-3.5.1984', 'soon'])(
  '"%s" is none',
  (text) => expect(readDay(text, european)).toBeUndefined(),
);

/*
 * Runs standingOf over a table of value, reference range, unit and expected mark, where undefined
 * means no mark.
 */
import { expect, test } from 'vitest';
import { standingOf } from './reference-range';

// A limit belongs to the range, so 5.6 in 3.9 – 5.6 has no mark. The unit is cut out first;
// otherwise the digits in 10^9/L would make the range unreadable.
test.each([
  ['5.7', '3.9 – 5.6 mmol/L', 'mmol/L', 'high'],
  ['5,7', 'Referenzbereich: 3,9-5,6 mmol/L;', 'mmol/L', 'high'],
  ['3.8', '3.9 – 5.6 mmol/L', 'mmol/L', 'low'],
  ['5.6', '3.9 – 5.6 mmol/L', 'mmol/L', undefined],
  ['11.4', '4 – 10 10^9/L', '10^9/L', 'high'],
  ['5.3', '< 5.2 mmol/L', 'mmol/L', 'high'],
  ['1.1', '> 1.2 mmol/L', 'mmol/L', 'low'],
  ['0.123', '0.2 - 1', '', 'low'],
  // What nobody can be sure of has no mark.
  ['1.234', '0.4 - 4', '', undefined],
  ['negative', '0 - 1', '', undefined],
  ['5.7 mmol/L', '3.9 – 5.6 mmol/L', 'mmol/L', undefined],
  ['100', 'Women: 120-155, men: 135-175 g/L', 'g/L', undefined],
  ['100', '', 'g/L', undefined],
])('%s in "%s"', (value, curated, units, standing) => expect(standingOf(value, curated, units)).toBe(standing));

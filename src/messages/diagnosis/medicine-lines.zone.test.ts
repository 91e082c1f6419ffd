/*
 * Checks in the time zone of New York that a bare date and a timestamp in UTC give the same
 * effective date.
 */
import { expect, test } from 'vitest';
import { medicineLines } from './medicine-lines';

process.env.TZ = 'America/New_York';

// 02:00 UTC on 6 March is 21:00 on 5 March in New York, five hours behind, so both inputs must
// show the 5th.
test.each(['2026-03-05', '2026-03-06T02:00:00Z'])('an electronic prescription of %s holds from 5 March on', (date) => {
  const { fields } = medicineLines({ name: 'Metformin', photonTreatmentId: 'x', effectiveDate: date });
  expect(fields).toContainEqual({ label: 'Effective date', text: '5 Mar 2026' });
});

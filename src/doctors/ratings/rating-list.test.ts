/*
 * Checks the percentages of the bar chart, above all how rounding errors are evened out, and the
 * order and texts of the ratings shown.
 */
import { beforeEach, expect, test } from 'vitest';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { type DoctorRating, shownRatings, starSpread } from './rating-list';

// The expected "Anonymous" and "Mar" are English, so these texts must be installed first.
beforeEach(() => installTexts(homeTable('en')));

const of = (rating: number, fields: Partial<DoctorRating> = {}): DoctorRating => ({
  rating,
  date: '2024-03-05T10:00:00.000Z',
  ...fields,
});

// In the fourth case, eight ratings round to 13, 38, 13, 13 and 25, which is 102, so the largest
// drops to 36. In the last case, 3.5 counts towards the total but matches no star, and its 50 goes
// to five stars.
test.each<[string, number[], number[]]>([
  ['an even split leaves the rest to five stars', [1, 2, 3], [1, 0, 33, 33, 33]],
  ['two thirds and one', [5, 5, 4], [67, 33, 0, 0, 0]],
  ['six sevenths and one', [5, 5, 5, 5, 5, 5, 4], [86, 14, 0, 0, 0]],
  ['too much is taken from the largest', [5, 4, 4, 4, 3, 2, 1, 1], [13, 36, 13, 13, 25]],
  ['no whole number of stars', [3, 3.5], [50, 0, 50, 0, 0]],
])('%s: %j', (_case, stars, expected) => {
  expect(starSpread(stars.map((rating) => of(rating)))).toEqual(expected);
});

test('the newest comes first, and nobody is named', () => {
  const shown = shownRatings([
    of(3, { date: '2024-03-01T10:00:00.000Z', patientData: null }),
    of(5, { date: '2024-03-09T10:00:00.000Z', patientData: { age: 34 } }),
    of(4, { patientData: { sex: 'unknown', age: 0 } }),
  ]);
  expect(shown.map(({ reviewer, date, reviewRate }) => [reviewer, date.slice(0, 6), reviewRate.avg])).toEqual([
    ['Anonymous, 34', '09 Mar', 5],
    ['Anonymous', '05 Mar', 4],
    ['Anonymous', '01 Mar', 3],
  ]);
});

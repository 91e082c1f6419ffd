/*
 * Checks the pure functions behind the efficiency report: scores, ranking, shortened lists of
 * names, capital letters and periods. Rows come from the `row` helper, so each test states only
 * the values that matter to it.
 */
import { expect, test } from 'vitest';
import type { TreatmentEfficiencyRow } from '../../model/history';
import { capitalize, conditionPeriod, groupByCondition, rankConditions, scoresOf } from './efficiency-rules';

const row = (conditionId: string, efficiency: number, more: Partial<TreatmentEfficiencyRow> = {}) =>
  ({
    conditionId,
    conditionName: `Condition ${conditionId}`,
    isActive: true,
    dateStarted: new Date(2025, 2, 5).toISOString(),
    treatmentItemName: 'iron',
    efficiency,
    isDirect: true,
    ...more,
  }) as TreatmentEfficiencyRow;

// The score is (efficiency + 22) / 51 * 5. So 0 gives 2.16, and 40 gives 62 / 51 * 5 = 6.08,
// because nothing limits the result to 5.
test.each([
  [29, true, '5.00 / 5.0', 'Not available'],
  [0, false, 'Not available', '2.16'],
  [-22, true, '0.00 / 5.0', 'Not available'],
  [40, true, '6.08 / 5.0', 'Not available'],
  [-30, false, 'Not available', '-0.78'],
])('a figure of %i, direct: %s', (efficiency, isDirect, direct, indirect) => {
  expect(scoresOf(row('a', efficiency, { isDirect }))).toEqual({ direct, indirect });
});

test('the best average comes first, of equal ones the later condition', () => {
  // Condition a averages (4 + 6) / 2 = 5 and ties with c. The groups are reversed before a stable
  // sort, so c stays ahead.
  const groups = groupByCondition([row('a', 4), row('b', 9), row('a', 6), row('c', 5), row('d', 2)]);
  const ranked = rankConditions(groups, 3).map(({ conditionId, efficiency, index }) => [
    index,
    conditionId,
    efficiency,
  ]);
  expect(ranked).toEqual([
    [1, 'b', 9],
    [2, 'c', 5],
    [3, 'a', 5],
    [4, 'd', 2],
  ]);
  // The order of the filter has no effect, and places are counted after filtering, so they start
  // from 1 again.
  expect(rankConditions(groups, 3, ['d', 'a']).map(({ conditionId, index }) => [index, conditionId])).toEqual([
    [1, 'a'],
    [2, 'd'],
  ]);
});

test.each([
  [3, ['Iron', 'Iron', 'Iron']],
  [4, ['Iron', 'Iron', 'Iron', '+ 1 more']],
  [6, ['Iron', 'Iron', 'Iron', '+ 3 more']],
])('of %i treatments three are named', (count, names) => {
  const groups = groupByCondition(Array.from({ length: count }, () => row('a', 1)));
  expect(rankConditions(groups, 3)[0]!.treatments).toEqual(names);
});

// A match starts at an ASCII letter and runs to the next space. That skips the bracket in "(high",
// lowers "BLOCKER" after the hyphen and leaves Cyrillic words alone.
test.each([
  ['VITAMIN d3 (high DOSE)', 'Vitamin D3 (High Dose)'],
  ['beta-BLOCKER', 'Beta-blocker'],
  ['желязо на хапчета', 'желязо на хапчета'],
])('%s is written %s', (name, written) => {
  expect(capitalize(name)).toBe(written);
});

test('a past condition has an end', () => {
  expect(conditionPeriod(row('a', 1))).toBe('Active condition (5 Mar 2025 -  Today)');
  const ended = row('a', 1, { isActive: false, dateCompleted: new Date(2025, 3, 6).toISOString() });
  expect(conditionPeriod(ended)).toBe('Past condition (5 Mar 2025 -  6 Apr 2025)');
});

/*
 * Checks how single events are worded in the history report and how rows are gathered under days.
 * The clock is fixed for each test, because the captions depend on the current day. Expected texts
 * are the English ones, so the word parts of a row are joined to plain strings before they are
 * compared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import type { HistoryAction } from '../../model/history';
import type { Severity } from '../../model/severity';
import { actionRow, type Change, type Words } from './action-rows';
import { historyDays } from './history-days';

/**
 * Months count from 0, so this is 10 March 2026, 9:00 local time.
 */
const NOW = new Date(2026, 2, 10, 9);

// Only Date is replaced. Timers keep running as usual.
beforeEach(() => vi.useFakeTimers({ now: NOW, toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

/**
 * A number among the words is a severity, and is looked up in the texts. Other parts are taken as
 * they are.
 */
const written = (words: Words) =>
  words.map((word) => (typeof word === 'number' ? texts.severities[word] : word)).join('');

const changed = (oldSeverity: Severity, newSeverity: Severity) => ({ oldSeverity, newSeverity });

// Empty names become "Unknown condition", markup in a name stays literal, and an unchanged
// severity (3 to 3) counts as "decreased".
test.each<[number, HistoryAction['details'], Change, string[]]>([
  [
    10,
    { conditionName: '', conditionSeverity: 4 },
    'added',
    ['Condition created', 'Unknown condition', 'severity: High'],
  ],
  [
    20,
    { oldName: '', newName: '<b>Flu' },
    'changed',
    ['Condition name changed', 'from "Unknown condition" to "<b>Flu"'],
  ],
  [30, changed(2, 5), 'increased', ['Severity changed from Low to Very High']],
  [30, changed(3, 3), 'decreased', ['Severity changed from Medium to Medium']],
  [40, { conditionName: 'Flu' }, 'completed', ['Condition completed', '"Flu"']],
  [50, { symptomName: 'Cough' }, 'added', ['Symptom added', 'Cough']],
  [
    70,
    { symptomName: 'Cough', ...changed(5, 1) },
    'decreased',
    ['Severity changed from Very High to Very Low', 'Cough'],
  ],
  [80, { symptomName: 'Cough' }, 'completed', ['Symptom completed', '"Cough"']],
  [120, { treatmentItemName: 'Iron' }, 'accepted', ['Treatment accepted', 'Iron']],
  [130, { treatmentItemName: 'Iron' }, 'skipped', ['Treatment skipped', 'Iron']],
  [220, { labResultName: 'TSH' }, 'added', ['Lab result added', 'TSH']],
])('an event of type %i', (type, details, change, lines) => {
  const row = actionRow({ type, date: NOW.toISOString(), details })!;
  expect([row.change, [row.caption, ...row.lines].map(written)]).toEqual([change, lines]);
});

test('events stand under their days in either order, and those that tell nothing make none', () => {
  const event = (day: number, hour: number, type = 120): HistoryAction => ({
    type,
    date: new Date(2026, 2, day, hour).toISOString(),
    details: { treatmentItemName: 'Iron' },
  });
  // The event of 8 March has type 150, which gives no row, so that day is missing from the
  // expected list.
  const newest = [event(10, 8), event(9, 23), event(9, 0), event(8, 12, 150), event(7, 5), event(7, 4)];
  const shown = (actions: HistoryAction[]) => historyDays(actions).map(({ caption, rows }) => [caption, rows.length]);
  const days = [
    ['Today', 1],
    ['Yesterday', 2],
    ['7 March, 2026', 2],
  ];
  expect(shown(newest)).toEqual(days);
  // Reversing the events reverses the days, but each day keeps its number of rows.
  expect(shown(newest.toReversed())).toEqual(days.toReversed());
});

/*
 * Checks the data behind both insight charts: the points and severities of the symptom chart, the
 * legend, and the buckets of the treatment chart. Symptom tests place changes in minutes after a
 * common start, while treatment tests use whole days. Most expected arrays hold one value per
 * point or bucket, with null where nothing is drawn.
 */
import { expect, test } from 'vitest';
import type { Condition, Symptom } from '../../model/condition';
import type { Severity } from '../../model/severity';
import type { Treatment, TreatmentItem } from '../../model/treatment';
import { legendOf } from './legend';
import { symptomsChart } from './symptoms-chart';
import { buckets, treatmentsChart } from './treatments-chart';

const START = new Date(2026, 2, 10, 12).getTime();
const at = (minutes: number) => new Date(START + minutes * 60_000).toISOString();
/**
 * The day number is an offset from 10 March, so `onDay(5)` is 15 March at 8:00.
 */
const onDay = (day: number) => new Date(2026, 2, 10 + day, 8).toISOString();

type Change = [minutes: number, replaced: Severity];

/**
 * Each change holds the severity that it replaced, and `severity` is the one after the last
 * change. So `symptom(1, [[60, 5]])` is 5 until minute 60 and 1 from then on.
 */
const symptom = (severity: Severity, changes: Change[] = [], more: Partial<Symptom> = {}): Symptom => ({
  _id: '1',
  name: 'Headache',
  isActive: true,
  severity,
  dateCreated: at(0),
  dateUpdated: at(0),
  oldSeverities: changes.map(([minutes, oldValue]) => ({ oldValue, dateChanged: at(minutes) })),
  ...more,
});

/** Condition whose severity changed after one hour and after four hours. */
const illness = (...symptoms: Symptom[]): Condition => ({
  ...symptom(2, [
    [60, 4],
    [240, 3],
  ]),
  name: 'Flu',
  symptoms,
});

/**
 * The first series is the condition itself, so it is dropped here.
 */
const valuesOf = (...symptoms: Symptom[]) =>
  symptomsChart(illness(...symptoms))!
    .series.slice(1)
    .map(({ values }) => values);

// The condition alone gives points at minutes 0, 60 and 240, hence three values in the simplest
// case. A symptom adds a point for each time of its own that isn't close to another one. In the
// case with changes before and after the corrected start, the points are 0, 60, 240 and 300: the
// start at 240 takes 3, which the earlier change had set, and minute 300 brings 5.
test.each<[string, Symptom[], (number | null)[][]]>([
  ['a symptom that stays as it is', [symptom(3)], [[3, 3, 3]]],
  ['changes at the same time as the condition', [symptom(1, [[60, 5]])], [[5, 1, 1]]],
  ['begun later', [symptom(3, [], { dateCreated: at(120) })], [[null, null, 3, 3]]],
  ['over before the condition', [symptom(3, [], { dateCompleted: at(120) })], [[3, 3, 3, null]]],
  [
    'two changes within four minutes are one, which has what the last one set',
    [
      symptom(1, [
        [120, 3],
        [124, 5],
      ]),
    ],
    [[3, 3, 1, 1]],
  ],
  ['corrected right after it was entered', [symptom(4, [[2, 1]])], [[4, 4, 4]]],
  ['changed before its corrected start', [symptom(5, [[60, 3]], { dateCreated: at(240) })], [[null, null, 5]]],
  [
    'changed before and after its corrected start',
    [
      symptom(
        5,
        [
          [60, 2],
          [300, 3],
        ],
        { dateCreated: at(240) },
      ),
    ],
    [[null, null, 3, 5]],
  ],
  [
    'of two symptoms with one name the worse counts',
    [symptom(2, [[60, 4]]), symptom(3, [], { dateCreated: at(60) })],
    [[4, 3, 3]],
  ],
])('%s', (_what, symptoms, values) => {
  expect(valuesOf(...symptoms)).toEqual(values);
});

// Minutes 120 and 128 are eight minutes apart, more than the limit of five, but each change is
// compared with the one just before it. The shared point therefore moves on to 128, and the four
// points are 0, 60, 128 and 240.
test('a chain of close changes is one point, at the last of them', () => {
  const changes: Change[] = [
    [120, 3],
    [124, 4],
    [128, 5],
  ];
  const { labels, series } = symptomsChart(illness(symptom(1, changes)))!;
  expect([labels.length, series.map(({ values }) => values)]).toEqual([
    4,
    [
      [4, 3, 3, 2],
      [3, 3, 1, 1],
    ],
  ]);
});

test('a renamed symptom has both names, and each point the one of its time', () => {
  // The rename at minute 100 adds no point. It falls between the points at 60 and 240, so only the
  // last tip has the new name.
  const renamed = symptom(3, [], { name: 'Migraine', oldNames: [{ oldValue: 'Headache', dateChanged: at(100) }] });
  const [, line] = symptomsChart(illness(renamed))!.series;
  expect([line!.name, line!.tips]).toEqual(['Headache - Migraine', ['Headache', 'Headache', 'Migraine']]);
});

test('the legend leaves out what is in brackets, and long names are cut', () => {
  const names = ['[Pain]', 'Cough', 'x'.repeat(71), 'y'.repeat(70)];
  const chart = symptomsChart(illness(...names.map((name) => symptom(3, [], { name }))))!;
  expect(chart.series.map(({ name }) => name).slice(0, 3)).toEqual(['[Condition]', '[Pain]', 'Cough']);
  // "Cough" has place 1, because "[Pain]" takes place 0 without being listed. The condition has
  // its own colour and isn't counted. A name of exactly 70 characters stays whole.
  expect(legendOf(chart)).toEqual([
    { name: 'Cough', place: 1 },
    { name: `${'x'.repeat(70)}...`, place: 2 },
    { name: 'y'.repeat(70), place: 3 },
  ]);
});

test('without symptoms there is nothing to draw', () => {
  expect(symptomsChart(illness())).toBeUndefined();
});

// In the first case, 10 days in 2 periods give groups of 5 days, plus one extra group for
// leftovers. With fewer days than periods, each day is its own group.
test.each([
  [10, 2, { size: 5, count: 3 }],
  // The last two days don't fit into any bucket.
  [7, 4, { size: 1, count: 5 }],
  [4, 4, { size: 1, count: 5 }],
  [3, 4, { size: 1, count: 3 }],
  [9, 0, { size: 9, count: 1 }],
])('%i days in %i periods', (days, periods, expected) => {
  expect(buckets(days, periods)).toEqual(expected);
});

const item = (name: string, days: number[], isSkipped = false): TreatmentItem => ({
  _id: name,
  name,
  isActive: true,
  type: 1,
  dateCreated: onDay(0),
  dateUpdated: onDay(0),
  pastTimes: days.map((day) => ({ isOnTime: true, isSkipped, assignedDate: onDay(day) })),
});

const treatment = (...items: TreatmentItem[]) => ({ items }) as Treatment;

test('intakes are counted by bucket, as shares of the highest count', () => {
  // Days 0 to 5 give buckets of 3 days. A has three intakes in the first, which is the highest
  // count and so 100, and one in the second, a third of that. C was only skipped, so it has no
  // series. An empty bucket has the value null but the note "0".
  const chart = treatmentsChart(treatment(item('A', [0, 1, 2, 5]), item('B', [3]), item('C', [1], true)), 2)!;
  const { labels, series } = chart;
  expect(labels).toEqual(['10 Mar 2026 - 12 Mar 2026', '13 Mar 2026 - 15 Mar 2026', '16 Mar 2026 - 18 Mar 2026']);
  expect(series.map(({ name, notes, values }) => [name, values, notes])).toEqual([
    ['A', [100, 100 / 3, null], ['3', '1', '0']],
    ['B', [null, 100 / 3, null], ['0', '1', '0']],
  ]);
});

// Missing and empty data lead to the same result, as do items without a single intake that wasn't
// skipped.
test.each<[string, Treatment | undefined]>([
  ['no treatment', undefined],
  ['nothing in it', treatment()],
  ['all intakes skipped', treatment(item('A', [0, 1, 2], true))],
  ['none asked for', treatment({ ...item('A', []), pastTimes: undefined })],
])('there is no chart with %s', (_what, stored) => {
  expect(treatmentsChart(stored, 4)).toBeUndefined();
});

test('one day and ten years both fit', () => {
  const day = treatmentsChart(treatment(item('A', [0])), 4)!;
  // A single intake spans two buckets of one day, the second of them empty.
  expect(day.series[0]!.values).toEqual([100, null]);
  const years = treatmentsChart(treatment(item('A', [...Array(3650).keys()])), 4)!;
  // Four buckets of 912 days cover 3648 of the 3650 intakes, and the extra bucket takes the other
  // two.
  expect(years.series[0]!.notes).toEqual(['912', '912', '912', '912', '2']);
});

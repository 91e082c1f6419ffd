/*
 * Checks the rules for vital signs with a fixed clock. The helpers build a record from its current
 * value and the values replaced earlier, then send it through the same chain each time: cut the
 * history to the period, turn it into changes, and make a chart or figures from them. The expected
 * values depend on the clock, so records and periods have to be built from `NOW`, directly or
 * through `ago`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { formatDate } from '../../../localization';
import type { PatientProfile } from '../../../profile';
import { consts } from '../consts';
import { vitals } from '../model/vitals';
import { heightText } from './height-text';
import { indicatorsOf } from './indicators';
import { latestOf } from './latest';
import { overwriteQuestion } from './overwrite-question';
import { type Period, spanOf } from './period';
import { historyOf, readingsOf, recentOf } from './readings';
import { trendChart } from './trend-chart';
import { trendPoints } from './trend-points';

const { DAY, MONTH, WEEK, YEAR } = consts.TIME_PERIOD;
/**
 * Noon on 15 June in local time, because months count from 0. Noon leaves room for readings some
 * hours earlier that still belong to the same day.
 */
const NOW = new Date(2026, 5, 15, 12);
/**
 * Counts back in units of 24 hours: `ago(0, 3)` is 9:00 on the same day, `ago(0, 25)` is 11:00 on
 * the day before.
 */
const ago = (days: number, hours = 0) => new Date(NOW.getTime() - (days * 24 + hours) * 3_600_000).toISOString();

// Replaces only `Date`. Timers keep running as usual.
beforeEach(() => vi.useFakeTimers({ now: NOW, toFake: ['Date'] }));
afterEach(() => vi.useRealTimers());

/**
 * Each pair has the value that was replaced and the time of the replacement, so a value's own time
 * is in the pair before it. `pulse(80, [null, ago(3)], [72, ago(1)])` means 72 was measured three
 * days ago and 80 yesterday. `null` marks the first reading, which replaced nothing.
 */
const pulse = (current: number, ...replaced: [value: number | null, dateChanged: string][]): PatientProfile => ({
  pulseRate: current,
  oldPulseRates: replaced.map(([oldValue, dateChanged]) => ({ oldValue, dateChanged })),
});
const pressure = (systolic: number, diastolic: number, dateChanged: string) => ({
  oldSystolic: systolic,
  oldDiastolic: diastolic,
  dateChanged,
});

/**
 * `recentOf` has to come first. It keeps one entry from before the period, without which the value
 * valid at the start would be lost.
 */
const readingsIn = (name: keyof typeof vitals, record: PatientProfile, period: Period) =>
  readingsOf(vitals[name], record, recentOf(historyOf(vitals[name], record), spanOf(period).start));
const chartOf = (name: keyof typeof vitals, record: PatientProfile, period: Period) =>
  trendChart(vitals[name], record, readingsIn(name, record, period), spanOf(period));

// In the fourth case, 72 was measured 20 days ago and 80 three days ago. The chart starts with 72
// at the start of the week, has 80 at its own time, and repeats 80 at the end of today. The 66 was
// replaced before the week began, so it does not appear.
test.each<[string, PatientProfile, Period, (number | null)[] | undefined]>([
  ['a value from before runs through the period', pulse(70, [null, ago(20)]), WEEK, [70, 70]],
  ['and is one point on a single day', pulse(70, [null, ago(20)]), DAY, [70]],
  ['each value stands at its own time', pulse(80, [null, ago(3)], [72, ago(1)]), WEEK, [72, 80, 80]],
  ['what held at the beginning is there too', pulse(80, [66, ago(20)], [72, ago(3)]), WEEK, [72, 80, 80]],
  ['two of today', pulse(80, [null, ago(0, 3)], [72, ago(0, 1)]), DAY, [72, 80]],
  ['nothing was ever measured', {}, YEAR, undefined],
])('%s', (_what, record, period, values) => {
  expect(chartOf('pulseRate', record, period)?.series[0]?.values).toEqual(values);
});

test('the table names only days on which something was measured', () => {
  // The table uses the readings themselves, not the chart's points, so the points added at the
  // edges of the period must not show up as days.
  const days = (record: PatientProfile) => chartOf('pulseRate', record, WEEK)!.table!.labels;
  expect(days(pulse(80, [null, ago(20)], [72, ago(3)]))).toEqual([formatDate(new Date(ago(3)), 'd MMM')]);
  // With no reading in the week, the last one before it is named under its own date.
  expect(days(pulse(80, [null, ago(20)]))).toEqual([formatDate(new Date(ago(20)), 'd MMM')]);
});

// Each merge removes one point and moves on by one place, so eight merges turn 20 into 12. They
// join 1 and 2, 3 and 4, up to 15 and 16, while 17 to 20 stay as they are.
test('20 readings are thinned to 12 by merging neighbours from the left', () => {
  const readings = Array.from({ length: 20 }, (_, day) => ({
    time: NOW.getTime() - (19 - day) * 86_400_000,
    values: [day + 1],
  }));
  const points = trendPoints(readings, spanOf(MONTH));
  expect(points.map(({ values }) => values[0])).toEqual([1.5, 3.5, 5.5, 7.5, 9.5, 11.5, 13.5, 15.5, 17, 18, 19, 20]);
  expect(points[0]!.time).toBe((readings[0]!.time + readings[1]!.time) / 2);
});

test('a chart says its days, with the time where two share one, and has room above and below', () => {
  const record: PatientProfile = {
    weight: 160,
    oldWeights: [
      { oldValue: null, dateChanged: ago(2) },
      { oldValue: 150, dateChanged: ago(1) },
    ],
  };
  const chart = chartOf('weight', record, WEEK)!;
  expect([chart.scale, chart.series[0]!.notes![0]]).toEqual([{ min: 140, max: 170, step: 15 }, '150\u00a0lb']);
  const today = chartOf('pulseRate', pulse(80, [null, ago(0, 3)], [72, ago(0, 1)]), DAY)!;
  // Both readings are from the 15th, so each label needs its time. The pattern accepts the hour
  // with or without a leading zero.
  expect(today.labels).toEqual([expect.stringMatching(/15.* 0?9:00/), expect.stringMatching(/15.* 11:00/)]);
});

/**
 * Turns the non-breaking space before the unit into a normal one, so that the expected texts can
 * be typed plainly.
 */
const textsOf = (name: keyof typeof vitals, record: PatientProfile, period: Period) =>
  indicatorsOf(vitals[name], record, readingsIn(name, record, period), period).map(({ text }) =>
    text.replace('\u00a0', ' '),
  );

// The texts are the latest value, the average, the lowest and the highest. Values from before a
// change count too: 140/70, 110/90 and 120/85 average 123/82. The lowest and highest pressure are
// chosen by the systolic value and keep the diastolic value measured with it. For a single day,
// the limit is 24 hours back, not midnight.
test.each<[string, keyof typeof vitals, PatientProfile, Period, string[]]>([
  [
    'two readings',
    'pulseRate',
    pulse(80, [null, ago(9)], [72, ago(5)]),
    YEAR,
    ['80 bpm', '76 bpm', '72 bpm', '80 bpm'],
  ],
  ['23 hours ago is a day', 'pulseRate', pulse(80, [70, ago(0, 23)]), DAY, ['80 bpm', '75 bpm', '70 bpm', '80 bpm']],
  ['25 hours ago is not', 'pulseRate', pulse(80, [70, ago(0, 25)]), DAY, ['80 bpm', '–', '–', '–']],
  ['none', 'pulseRate', {}, YEAR, ['–', '–', '–', '–']],
  [
    'the first blood pressure',
    'bloodPressure',
    { bloodPressure: { systolic: 120, diastolic: 80 }, oldBloodPressures: [{ dateChanged: ago(0, 1) }] },
    DAY,
    ['120/80', '120/80', '–', '–'],
  ],
  [
    'limits with their own diastolic value',
    'bloodPressure',
    {
      bloodPressure: { systolic: 120, diastolic: 85 },
      oldBloodPressures: [pressure(140, 70, ago(3)), pressure(110, 90, ago(2))],
    },
    WEEK,
    ['120/85', '123/82', '110/90', '140/70'],
  ],
  [
    'a body mass index',
    'bodyMassIndex',
    { weight: 160, height: 70, oldWeights: [{ oldValue: null, dateChanged: ago(1) }] },
    WEEK,
    ['22.90', '22.90', '22.90', '22.90'],
  ],
  ['no height', 'bodyMassIndex', { weight: 160 }, WEEK, ['–', '–', '–', '–']],
  [
    'degrees Celsius',
    'bodyTemperature',
    { bodyTemperature: 97.88, temperatureUnit: 1, oldBodyTemperatures: [{ oldValue: 100.4, dateChanged: ago(1) }] },
    WEEK,
    ['36.6 °C', '37.3 °C', '36.6 °C', '38.0 °C'],
  ],
])('the figures of %s', (_what, name, record, period, texts) => {
  expect(textsOf(name, record, period)).toEqual(texts);
});

test('the list has the latest value and the way of the last five, without what was before the first', () => {
  const dateChanged = ago(1);
  // `null` is dropped as the first entry, and 99.5 because only four old values fit beside the
  // current one.
  const oldBodyTemperatures = [null, 99.5, 98.6, 97.7, 98.6, 100.4].map((oldValue) => ({ oldValue, dateChanged }));
  const record: PatientProfile = { bodyTemperature: 97.88, temperatureUnit: 1, oldBodyTemperatures };
  expect(latestOf(vitals.bodyTemperature, record, 5)).toMatchObject({
    value: '36.6',
    date: '14 Jun 2026',
    unit: '°C',
    lines: [[37, 36.5, 37, 38, 36.6]],
    min: 35,
    max: 40,
  });
});

test.each<[PatientProfile, string]>([
  [{ height: 70 }, '5 ft 10 in'],
  [{ height: 72, heightUnit: 0 }, '6 ft'],
  [{ height: 70, heightUnit: 1 }, '178 cm'],
  [{}, ''],
])('the height of %j', (record, text) => expect(heightText(record)).toBe(text));

// 270 seconds are 4.5 minutes, which round down to 4 and leave 1. A change an hour in the future
// counts as 0 minutes ago.
test.each([
  [30, 'less than a minute', '5 minutes'],
  [60, '1 minute', '4 minutes'],
  [270, '4 minutes', '1 minute'],
  [-3600, 'less than a minute', '5 minutes'],
])('%i seconds after a value the question names "%s" and "%s"', (seconds, passed, left) => {
  const question = overwriteQuestion(new Date(NOW.getTime() - seconds * 1000), NOW);
  expect(question).toContain(`a value ${passed} ago`);
  expect(question).toContain(`after ${left}.`);
});

// Exactly 300 seconds is already too late for a correction, because the limit itself is excluded.
test('after five minutes, and at the first value, nothing is asked', () => {
  expect([overwriteQuestion(new Date(NOW.getTime() - 300_000), NOW), overwriteQuestion(null, NOW)]).toEqual([
    undefined,
    undefined,
  ]);
});

/*
 * Checks form conditions against one shared set of answers. Each row of the table gives a
 * condition and the expected result, and `isConditionMet` looks for the question first in
 * `answered`, then in `earlier`. The type of a question decides whether its answer is compared as
 * a single value or as a list.
 */
import { expect, test } from 'vitest';
import { type AnsweredQuestion, type FormCondition, isConditionMet } from './form-condition';

/**
 * Midnight in the local time zone, written in UTC. One hour east of UTC, 1 January 1970 becomes
 * 1969-12-31T23:00:00.000Z, so cutting the day out of the string would give the wrong date.
 */
const midnight = (year: number, month: number, day: number) => new Date(year, month - 1, day).toISOString();

/**
 * Text in `answerData` takes precedence over `a`, so `pain` counts as `much`; the number 0 of
 * `smokes` doesn't, which leaves `Yes`. For `places`, the numbers 0 and 2 are looked up in
 * `choices` and give Head and Knee. The empty list of `none` falls back to the text in `a`.
 */
const answered: AnsweredQuestion[] = [
  { id: 'smokes', type: 'singlechoice', choices: ['Yes', 'No'], a: 'Yes', answerData: 0 },
  { id: 'pain', type: 'singlechoice', a: 'A lot', answerData: 'much' },
  { id: 'age', type: 'freetext', a: ' 042 ' },
  { id: 'code', type: 'freetext', a: '1e5' },
  { id: 'since', type: 'form_select_date', a: '1 Jan 1970', answerData: { date: midnight(1970, 1, 1) } },
  { id: 'ill', type: 'multichoice', a: 'Asthma, Flu', answerData: ['asthma', 'flu'] },
  { id: 'places', type: 'multichoice', choices: ['Head', 'Back', 'Knee'], a: 'Head, Knee', answerData: [0, 2] },
  { id: 'none', type: 'multichoice', choices: ['Head'], a: 'None of these', answerData: [] },
  { id: 'days', type: 'select_value', multiselect: true, a: 'Mo, Tu', answerData: { values: ['Mo', 'Tu'] } },
  { id: 'skipped', type: 'freetext' },
];
/**
 * `smokes` is answered here too, but the current form wins. `drinks` has no type, so its text is
 * compared whole and isn't split at the comma.
 */
const earlier = [{ formAnswers: [{ id: 'smokes', a: 'No' }] }, { formAnswers: [{ id: 'drinks', a: 'Asthma, Flu' }] }];

// `constructor` and `valueOf` are names that every plain object inherits, so a lookup by name
// could find them by accident. As a number, `1e5` would be 100000 and greater than 1, but the
// expected result is false.
test.each<[string, FormCondition, boolean]>([
  ['nothing to hold', { and: [] }, true],
  ['nothing that could hold', { or: [] }, false],
  ['and before or', { and: [{ id: 'smokes', eq: 'No' }], or: [{ id: 'smokes', eq: 'Yes' }] } as FormCondition, false],
  ['a group in a group', { or: [{ id: 'smokes', eq: 'No' }, { and: [{ id: 'pain', eq: 'much' }] }] }, true],
  ['the text of a choice without an id', { id: 'smokes', eq: 'Yes' }, true],
  ['the text of a choice with an id', { id: 'pain', eq: 'A lot' }, false],
  ['a question that nobody asked', { id: 'unknown', ne: 'x' }, false],
  ['a question that was passed over', { id: 'skipped', ne: 'x' }, false],
  ['an earlier form', { id: 'drinks', eq: 'Asthma, Flu' }, true],
  ['several comparisons', { id: 'age', gte: 18, lt: 42 }, false],
  ['a typed number', { id: 'age', eq: 42, gt: '9', convert: 'number' }, true],
  ['what only programs write', { id: 'code', gt: 1, convert: 'number' }, false],
  ['a comparison that is not known', { id: 'age', constructor: 42 } as never, false],
  ['a conversion that is not known', { id: 'age', ne: 1, convert: 'valueOf' as never }, false],
  ['letters of any size', { id: 'pain', eq: 'MUCH', convert: 'lowercase' }, true],
  ['the same day', { id: 'since', eq: '1970-01-01', convert: 'date' }, true],
  ['the day before', { id: 'since', lte: '1969-12-31', convert: 'date' }, false],
  ['all of several', { id: 'ill', all: ['asthma', 'flu'] }, true],
  ['all of them and one more', { id: 'ill', all: ['asthma', 'flu', 'cold'] }, false],
  ['any of several', { id: 'ill', any: ['cold', 'flu'] }, true],
  ['one value of several', { id: 'ill', eq: 'asthma' }, false],
  ['choices by their places', { id: 'places', any: ['Knee'] }, true],
  ['nothing chosen', { id: 'none', any: ['None of these'] }, true],
  ['a list of values', { id: 'days', all: ['Tu'] }, true],
])('%s', (_case, condition, expected) => {
  expect(isConditionMet(condition, answered, earlier)).toBe(expected);
});

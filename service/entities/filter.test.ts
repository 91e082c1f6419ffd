/*
 * Tests `isMatching` with a table of filters and `applyOptions` with a list of two records. Both
 * use the record `flu`, so a change to its values can change the expected result of many rows.
 */
import { expect, test } from 'vitest';
import { isMatching } from './filter';
import { applyOptions } from './list-options';

/**
 * The bracket in `name` and the long `note` serve the patterns below: "flu (" is no valid
 * expression, and "(a+)+$" backtracks over the 50 letters until the time-out. Both count as no
 * match.
 */
const flu = {
  _id: '1',
  name: 'Flu (type A)',
  isActive: false,
  severity: 4,
  note: `${'a'.repeat(50)}!`,
  dateCompleted: '2024-03-01T10:00:00.000Z',
  symptoms: [
    { _id: '2', name: 'Fever', severity: 4 },
    { _id: '3', name: 'Cough', severity: 2 },
  ],
};

// One fitting entry of a list is enough: the severities 4 and 2 pass `$gt: 3`. A missing field
// counts as null.
test.each([
  [{}, true],
  [{ isActive: false, severity: 4 }, true],
  [{ isActive: false, severity: 3 }, false],
  [{ missing: null }, true],
  [{ 'symptoms.name': 'Cough' }, true],
  [{ 'symptoms.name': { $regex: '^fev', $options: 'i' } }, true],
  [{ 'symptoms.name': { $regex: '^fev' } }, false],
  [{ name: { $regex: 'flu (', $options: 'i' } }, false],
  [{ note: { $regex: '(a+)+$' } }, false],
  [{ $or: [{ name: 'Cold' }, { 'symptoms.severity': { $gt: 3 } }] }, true],
  [{ $and: [{ severity: { $gte: 4 } }, { severity: { $lt: 4 } }] }, false],
  [{ _id: { $objectId: '1' } }, true],
  [{ _id: { $in: ['7', { $objectId: '1' }] } }, true],
  [{ isRecording: { $ne: true } }, true],
  [{ isActive: { $ne: false } }, false],
  // `dateCompleted` contains the same time, but written with milliseconds.
  [{ dateCompleted: { $gt: '2024-03-01T10:00:00Z' } }, false],
  [{ dateCompleted: { $gt: '2024-03-01T09:59:59Z', $lte: '2024-03-01T10:00:00Z' } }, true],
  [{ name: { $unknown: 1 } }, false],
])('%j', (filter, fits) => expect(isMatching(flu, filter)).toBe(fits));

test('a page of sorted records with the fields asked for, and always their ids', () => {
  const cold = { _id: '4', name: 'Cold', dateCompleted: '2024-05-01T10:00:00.000Z', symptoms: [] };
  const options = {
    sort: { field: 'dateCompleted', order: -1 as const },
    paging: { skip: 1, limit: 5 },
    select: 'name symptoms.name',
  };
  // In descending order Cold (May) precedes Flu (March), and `skip: 1` drops it.
  expect(applyOptions([flu, cold], options)).toEqual([
    {
      _id: '1',
      name: 'Flu (type A)',
      symptoms: [
        { _id: '2', name: 'Fever' },
        { _id: '3', name: 'Cough' },
      ],
    },
  ]);
});

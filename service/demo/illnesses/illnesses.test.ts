/*
 * Writes each patient's illnesses to a new person and checks the resulting records against each
 * other. Changes must follow one another in time, symptoms and treatments must fit into their
 * condition, and current treatments must have an answer for each dose before today. Because the
 * data counts back from today, the checks run on different dates every day.
 */
import { expect, test } from 'vitest';
import type { Condition, Symptom, Treatment, TreatmentRecurrence } from '../../../src/records';
import { Person } from '../../world';
import { daughter, grandmother } from './family';
import { martha } from './martha';
import { giveIllnesses } from './write';

/**
 * Stands for "not ended". Dates are compared as ISO strings, and this sorts after those of the
 * present.
 */
const END = '9999';

/**
 * Equal times fail too, so two severities can't begin on the same day, nor can a record end on the
 * day of its last change.
 */
const isInOrder = ({ dateCreated, oldSeverities = [], dateCompleted = END }: Condition | Symptom) => {
  const times = [dateCreated, ...oldSeverities.map(({ dateChanged }) => dateChanged), dateCompleted];
  return times.every((time, index) => index === 0 || time > times[index - 1]!);
};

test.each(Object.entries({ martha, daughter, grandmother }))('what is told of %s fits together', (_who, illnesses) => {
  const person = new Person();
  giveIllnesses(person, illnesses, 'en');
  const conditions = person.records('condition') as unknown as Condition[];
  const treatments = person.records('treatment') as unknown as Treatment[];
  const today = new Date().setHours(0, 0, 0, 0);

  for (const [index, condition] of conditions.entries()) {
    const { dateCreated, dateCompleted = END, symptoms } = condition;
    // Conditions and treatments are written in the order of the illnesses, so the same index
    // belongs to the same illness.
    const { items } = treatments[index]!;
    expect([condition, ...symptoms].filter((record) => !isInOrder(record))).toEqual([]);
    const parts = [...symptoms, ...items];
    expect(
      parts.filter((part) => part.dateCreated < dateCreated || (part.dateCompleted ?? dateCompleted) > dateCompleted),
    ).toEqual([]);

    // The patient must have answered the reminders for all doses before today.
    for (const { scheduledTimes = [], recurrence, pastTimes } of items.filter(({ isActive }) => isActive)) {
      const { patternType, weeklyDays } = recurrence as TreatmentRecurrence;
      const answered = new Set(pastTimes!.map(({ assignedDate }) => assignedDate));
      // `setDate` moves by calendar days and keeps the local hour when the clocks change, as
      // `atHour` does. Adding 24 hours would miss the exact strings in `answered`.
      for (const first of scheduledTimes)
        for (const date = new Date(first); date.getTime() < today; date.setDate(date.getDate() + 1))
          if (patternType === 1 || weeklyDays.includes(date.getDay())) expect(answered).toContain(date.toISOString());
    }
  }
});

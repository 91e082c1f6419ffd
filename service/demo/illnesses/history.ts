/*
 * Rebuilds a person's past events from the records as they are now. Each record is taken back to
 * its first state and then led through its changes, and every step is compared with the one before
 * by `eventsOf`. The events of all records are then merged by time. The records must be complete
 * beforehand, since whatever they lack yields no event.
 */
import type { ChangeHistory, TreatmentPastTime } from '../../../src/records';
import { eventsOf } from '../../records/events';
import { type Entity, newId, type Person } from '../../world';

type Changing = Entity & ChangeHistory & { pastTimes?: TreatmentPastTime[]; dateCompleted?: string };

interface Event {
  time: number;
  event: ReturnType<typeof eventsOf>[number];
}

/** Returns the events of a record's history. They are derived from the record's former values. */
function lifeOf(service: string, owner: Entity, record: Changing): Event[] {
  const { oldSeverities = [], oldNames = [], pastTimes = [], dateCompleted } = record;
  const events: Event[] = [];
  let before: Entity | undefined;
  // Each step builds on the one before, so a change shows only the fields given here as different.
  // The first step has no former version to compare with.
  const turn = (date: string, fields: object) => {
    const after: Entity = { ...(before ?? record), ...fields };
    for (const event of eventsOf({ service, owner, record: after, before }))
      events.push({ time: Date.parse(date), event });
    before = after;
  };
  // The record already holds its final state, so the end and the answers have to be undone first.
  const first = { isActive: true, pastTimes: [] };
  const [name] = [...oldNames.map(({ oldValue }) => oldValue), record.name];
  const [severity] = [...oldSeverities.map(({ oldValue }) => oldValue), record.severity];
  turn(record.dateCreated, { ...first, name, severity });
  for (const [index, { dateChanged }] of oldNames.entries())
    turn(dateChanged, { name: oldNames[index + 1]?.oldValue ?? record.name });
  // An entry holds the value that was replaced, so the new value is in the next entry or, for the
  // last one, in the record. With 4 and 3 as former values and 2 at present, the steps lead from 4
  // to 3 to 2.
  for (const [index, { dateChanged }] of oldSeverities.entries())
    turn(dateChanged, { severity: oldSeverities[index + 1]?.oldValue ?? record.severity });
  for (const answer of pastTimes) turn(answer.assignedDate, { pastTimes: [answer] });
  if (dateCompleted) turn(dateCompleted, { isActive: false });
  return events;
}

const within = (owner: Entity, list: string) => (owner[list] ?? []) as Changing[];

/** Returns the events that the service would have recorded if it had been running all the time. */
export function pastEvents(person: Person): Entity[] {
  const parts = [
    ['condition', 'symptom', 'symptoms'],
    ['treatment', 'treatmentItem', 'items'],
    ['profile', 'labResult', 'labResults'],
  ] as const;
  const events = parts.flatMap(([kind, service, list]) =>
    person
      .records(kind)
      .flatMap((owner) => [
        ...lifeOf(kind, owner, owner),
        ...within(owner, list).flatMap((record) => lifeOf(service, owner, record)),
      ]),
  );
  let last = 0;
  return events
    .toSorted((a, b) => a.time - b.time)
    .map(({ time, event }) => {
      // Gives simultaneous events distinct, rising times: three events at 1000 ms get 1000, 1001
      // and 1002.
      last = Math.max(time, last + 1);
      const date = new Date(last).toISOString();
      return { _id: newId(), dateCreated: date, dateUpdated: date, date, ...event };
    });
}

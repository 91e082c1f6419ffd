import { type HistoryField, LONGEST_HISTORY } from '../../src/profile/model/value-history';
import type { VitalArchiveEntry } from '../../src/records';
import { type Entity, newId, type Person } from '../world';

const types: Record<HistoryField, VitalArchiveEntry['type']> = {
  oldWeights: 1,
  oldBodyTemperatures: 2,
  oldBloodGlucoses: 3,
  oldPulseRates: 4,
  oldRespiratoryRates: 5,
  oldBloodPressures: 6,
};

type Change = VitalArchiveEntry['details'] & { dateChanged: string };

/** Turns former readings from a profile into records of the archive. */
export const archived = (list: HistoryField, changes: Change[]): Entity[] =>
  changes.map(({ dateChanged: date, ...details }) => {
    const entry: VitalArchiveEntry = { type: types[list], date, details };
    return { ...entry, _id: newId(), dateCreated: date, dateUpdated: date };
  });

/** Moves the oldest readings from a profile to the archive, if a history in the profile is full. */
export function archiveReadings(person: Person, record: Entity): void {
  for (const list of Object.keys(types) as HistoryField[]) {
    const history = (record[list] ?? []) as Change[];
    if (history.length <= LONGEST_HISTORY) continue;
    person.records('vitalArchive').push(...archived(list, history.slice(0, -LONGEST_HISTORY)));
    record[list] = history.slice(-LONGEST_HISTORY);
  }
}

import type { VitalArchiveEntry } from '../../src/records';
import { type Entity, newId, type Person } from '../world';

/** As many changes as a record holds. */
const LONGEST = 1000;

const types: Record<string, VitalArchiveEntry['type']> = {
  oldWeights: 1,
  oldBodyTemperatures: 2,
  oldBloodGlucoses: 3,
  oldPulseRates: 4,
  oldRespiratoryRates: 5,
  oldBloodPressures: 6,
};

/** Takes the oldest readings out of a record whose histories are full, and keeps them apart. */
export function archiveReadings(person: Person, record: Entity): void {
  for (const [list, type] of Object.entries(types)) {
    const history = (record[list] ?? []) as (VitalArchiveEntry['details'] & { dateChanged: string })[];
    if (history.length <= LONGEST) continue;
    const old = history.slice(0, -LONGEST).map(({ dateChanged: date, ...details }) => {
      const entry: VitalArchiveEntry = { type, date, details };
      return { ...entry, _id: newId(), dateCreated: date, dateUpdated: date };
    });
    person.records('vitalArchive').push(...old);
    record[list] = history.slice(-LONGEST);
  }
}

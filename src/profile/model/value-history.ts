import type { PatientProfile } from './patient-profile';
import type { ReplacedBloodPressure, ReplacedValue, VitalSigns } from './vital-signs';

/** Longest time in milliseconds between a change of a value and its correction. A change after this time counts as a
 *  new value. */
export const CORRECTION_TIME = 300_000;
/** Maximum number of previous values that a record contains for each field. The service stores older values
 *  elsewhere. */
export const LONGEST_HISTORY = 1000;

type ListOf<Field extends string> = `old${Capitalize<Field>}s`;
/** Fields for which the record also contains the previous values. */
export type Reading = {
  [Field in keyof VitalSigns]-?: ListOf<Field> extends keyof VitalSigns ? Field : never;
}[keyof VitalSigns];

const lists: { [Field in Reading]: ListOf<Field> } = {
  weight: 'oldWeights',
  bodyTemperature: 'oldBodyTemperatures',
  pulseRate: 'oldPulseRates',
  respiratoryRate: 'oldRespiratoryRates',
  bloodGlucose: 'oldBloodGlucoses',
  bloodPressure: 'oldBloodPressures',
};

export type HistoryField = (typeof lists)[Reading];
type Entry = ReplacedValue | ReplacedBloodPressure;

export interface HistoryChange {
  key: HistoryField;
  entries: Entry[];
}

/** Returns when a field last got a new value. A correction within a few minutes doesn't count as a new value. */
export const lastChange = (record: PatientProfile, field: string): number | undefined => {
  const last = record[lists[field as Reading]]?.at(-1);
  return last && Date.parse(last.dateChanged);
};

/** Returns the field's history with `previous` at its end, or undefined if the history doesn't change. */
export function historyAfter(
  record: PatientProfile,
  field: string,
  previous: unknown,
  time: Date,
  longest = LONGEST_HISTORY,
): HistoryChange | undefined {
  if (!(field in lists)) return undefined;
  const key = lists[field as Reading];
  const entries: Entry[] = record[key] ?? [];
  const last = entries.at(-1);
  if (last && time.getTime() - new Date(last.dateChanged).getTime() <= CORRECTION_TIME) return undefined;
  const { systolic, diastolic } = (previous ?? {}) as { systolic?: number; diastolic?: number };
  const replaced =
    field === 'bloodPressure'
      ? { oldSystolic: systolic, oldDiastolic: diastolic }
      : { oldValue: (previous as number | undefined) ?? null };
  return { key, entries: [...entries, { ...replaced, dateChanged: time.toISOString() }].slice(-longest) };
}

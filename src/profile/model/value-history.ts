import type { PatientProfile } from './patient-profile';
import type { ReplacedBloodPressure, ReplacedValue, VitalSigns } from './vital-signs';

/** Two changes within this time count as one: people correct themselves. */
export const CORRECTION_TIME = 300_000;
/** What is older the service keeps apart. */
export const LONGEST_HISTORY = 1000;

type ListOf<Field extends string> = `old${Capitalize<Field>}s`;
/** the readings whose former values the record keeps */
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

/** When the present value of a field came, as far as a history tells. */
export const lastChange = (record: PatientProfile, field: string): number | undefined => {
  const last = record[lists[field as Reading]]?.at(-1);
  return last && Date.parse(last.dateChanged);
};

/** The history of a field after its value `previous` was replaced at `time`, also by an equal one: it was measured again.
 *  Nothing for fields without a history, and for corrections. */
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

import type { PatientProfile } from '../model/patient-profile';
import type { ReplacedBloodPressure, ReplacedValue } from '../model/vital-signs';

/** Two changes within this time count as one: people correct themselves. */
const CORRECTION_TIME = 300_000;
export const LONGEST_HISTORY = 1000;

const lists = {
  weight: 'oldWeights',
  bodyTemperature: 'oldBodyTemperatures',
  pulseRate: 'oldPulseRates',
  respiratoryRate: 'oldRespiratoryRates',
  bloodGlucose: 'oldBloodGlucoses',
  bloodPressure: 'oldBloodPressures',
} as const;

type Entry = ReplacedValue | ReplacedBloodPressure;

export interface HistoryChange {
  key: (typeof lists)[keyof typeof lists];
  entries: Entry[];
}

/** The history of a field after its value `previous` was replaced at `time`. Nothing for fields without a history, and
 *  for corrections. */
export function historyAfter(
  record: PatientProfile,
  field: string,
  previous: unknown,
  time: Date,
): HistoryChange | undefined {
  if (!(field in lists)) return undefined;
  const key = lists[field as keyof typeof lists];
  const entries: Entry[] = record[key] ?? [];
  const last = entries.at(-1);
  if (last && time.getTime() - new Date(last.dateChanged).getTime() <= CORRECTION_TIME) return undefined;
  const { systolic, diastolic } = (previous ?? {}) as { systolic?: number; diastolic?: number };
  const replaced =
    field === 'bloodPressure'
      ? { oldSystolic: systolic, oldDiastolic: diastolic }
      : { oldValue: (previous as number | undefined) ?? null };
  return { key, entries: [...entries, { ...replaced, dateChanged: time.toISOString() }].slice(-LONGEST_HISTORY) };
}

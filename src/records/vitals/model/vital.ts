import type { HistoryField, PatientProfile } from '../../../profile';
import type { VitalArchiveEntry } from '../../model/history';

export type VitalName =
  'bodyTemperature' | 'pulseRate' | 'bloodPressure' | 'bloodGlucose' | 'respiratoryRate' | 'weight' | 'bodyMassIndex';

/** The numbers of one reading: one, or the systolic and the diastolic. null: not measured. */
export type Values = (number | null)[];

/** A value that a change replaced, as histories and the archive have it. */
export type Replaced = VitalArchiveEntry['details'];

export type UnitField = 'temperatureUnit' | 'bloodGlucoseUnit' | 'weightUnit';

/** One kind of vital sign: where its readings stand and how people see them. */
export interface Vital {
  readonly name: VitalName;
  readonly title: string;
  /** of the record, with the latest value */
  readonly field: Exclude<VitalName, 'bodyMassIndex'>;
  readonly history: HistoryField;
  readonly archiveType: VitalArchiveEntry['type'];
  /** says which of two units the person sees */
  readonly unitField?: UnitField;
  /** US, metric */
  readonly units: readonly [string, string];
  /** what each of its numbers is called */
  readonly parts: readonly string[];
  /** Scales of its charts end at a multiple of this. */
  readonly chartStep: number;
  /** room above and below the small line of the list: US, metric */
  readonly margins: readonly [number, number];
  /** of an average */
  readonly decimals: number;
  current(record: PatientProfile): Values;
  replaced(entry: Replaced): Values;
  /** A stored number as the person sees it. */
  shown(value: number, record: PatientProfile): number;
  /** A number in one unit as it is in the other: to US, to metric. */
  readonly convert?: readonly [(value: number) => number, (value: number) => number];
}

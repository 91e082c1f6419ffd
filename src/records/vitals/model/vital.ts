import type { HistoryField, PatientProfile } from '../../../profile';
import type { VitalArchiveEntry } from '../../model/history';

export type VitalName =
  'bodyTemperature' | 'pulseRate' | 'bloodPressure' | 'bloodGlucose' | 'respiratoryRate' | 'weight' | 'bodyMassIndex';

/** Numbers of one reading: one, or two for systolic and diastolic blood pressure. A number is null if it wasn't
 *  measured. */
export type Values = (number | null)[];

/** Value that was replaced by a newer one, as the history and the archive contain it. */
export type Replaced = VitalArchiveEntry['details'];

export type UnitField = 'temperatureUnit' | 'bloodGlucoseUnit' | 'weightUnit';

/** Describes a vital sign: where its readings are stored, and how they are shown. */
export interface Vital {
  readonly name: VitalName;
  readonly title: string;
  /** name of the field in `PatientProfile` that contains the latest value */
  readonly field: Exclude<VitalName, 'bodyMassIndex'>;
  readonly history: HistoryField;
  readonly archiveType: VitalArchiveEntry['type'];
  /** name of the field in `PatientProfile` that says which of two units is shown */
  readonly unitField?: UnitField;
  /** names of the units: US, metric */
  readonly units: readonly [string, string];
  /** name of each number, such as "Systolic" and "Diastolic" */
  readonly parts: readonly string[];
  /** step of the chart's scale, which begins and ends at a multiple of this number */
  readonly chartStep: number;
  /** space that the small chart leaves both above and below its line, in each of the two `units` */
  readonly margins: readonly [number, number];
  /** number of decimals in the figures beside the chart; 0 if this vital sign has only whole numbers */
  readonly decimals: number;
  current(record: PatientProfile): Values;
  replaced(entry: Replaced): Values;
  /** Converts a stored number to the unit that is shown. */
  shown(value: number, record: PatientProfile): number;
  /** functions that convert a number: the first from metric to US, the second from US to metric */
  readonly convert?: readonly [(value: number) => number, (value: number) => number];
}

import type { PatientProfile } from '../../../profile';
import { vitals } from '../model/vitals';
import { type Latest, latestOf } from './latest';

const ON_PROFILE = ['bloodPressure', 'pulseRate', 'weight', 'bloodGlucose', 'bodyTemperature'] as const;

/** Maximum number of points in a small chart. More would be unreadable. */
const LONGEST_LINE = 14;

/** Returns the vital signs that the profile shows. Those that were never measured are left out. */
export const latestVitals = (record: PatientProfile): Latest[] =>
  ON_PROFILE.map((name) => latestOf(vitals[name], record, LONGEST_LINE)).filter(({ value }) => value);

import type { PatientProfile } from '../../../profile';
import { vitals } from '../model/vitals';
import { type Latest, latestOf } from './latest';

const ON_PROFILE = ['bloodPressure', 'pulseRate', 'weight', 'bloodGlucose', 'bodyTemperature'] as const;

/** A line of more points than that says nothing on a small tile. */
const LONGEST_LINE = 14;

/** What the profile shows at a glance: only what was ever measured. */
export const latestVitals = (record: PatientProfile): Latest[] =>
  ON_PROFILE.map((name) => latestOf(vitals[name], record, LONGEST_LINE)).filter(({ value }) => value);

import { scheduledDatesHelper } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import { enteredAt } from '../rules/value-history';

/** The day of the latest reading, so that nobody takes an old one for how they are now. Empty when nobody knows it. */
export const readingDate = (record: PatientProfile | null, field: string): string =>
  scheduledDatesHelper.formatLongDate((record && enteredAt(record, field)) ?? '');

/*
 * Turns a doctor's away mode into the texts shown to patients. `awayStateOf` lets
 * `getAvailableDate` decide whether the doctor is away, then has `awayTimeText` word the remaining
 * time for the message.
 */
import type { AwayMode } from '../../doctors';
import { format, formatDate, getLanguageText, scheduledDatesHelper, texts } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import { getAvailableDate } from './away-date';

const HOUR = 3_600_000;

export interface AwayState {
  isDoctorAway: boolean;
  /** Text that the doctor has written for patients. */
  awayCustomText: string;
  doctorAwayMessage: string;
}

/** Returns when the doctor will be back, for example "in about 5 hours". */
export function awayTimeText(date: Date): string {
  // Rounds up, so 61 minutes count as 2 hours. At 23 hours and 10 minutes the result is 24, which
  // already shows the date instead of hours.
  const hours = Math.ceil((date.getTime() - serviceNow()) / HOUR);
  const { moreHours, oneHour, specificDate } = texts.doctorAvailabilityModes;
  if (hours <= 1) return oneHour;
  return hours < 24 ? format(moreHours, hours) : format(specificDate, formatDate(date, scheduledDatesHelper.FORMAT11));
}

export function awayStateOf(awayMode: AwayMode | null | undefined, doctorName: string): AwayState {
  const date = getAvailableDate(awayMode);
  // A return date that has passed counts like a missing away mode: the doctor's own text is
  // dropped too.
  if (!date) return { isDoctorAway: false, awayCustomText: '', doctorAwayMessage: '' };
  return {
    isDoctorAway: true,
    awayCustomText: getLanguageText(awayMode?.awayCustomText) ?? '',
    doctorAwayMessage: format(texts.doctorAwayMessage, doctorName, awayTimeText(date)),
  };
}

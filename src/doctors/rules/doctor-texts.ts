import {
  fill,
  formatDate,
  getLanguageText,
  initialOf,
  nomenclature,
  scheduledDatesHelper,
  texts,
} from '../../localization';
import type { AssociatedDoctor } from '../model/associated-doctor';
import { DoctorStatus } from '../model/doctor-status';

/** Returns the initials of the first and the last word, and ignores everything after a comma: "Anna Maria Lind, MD"
 *  becomes "AL". */
export function initialsOf(name: string): string {
  const words = name.trim().split(',', 1)[0]!.split(/\s+/);
  const last = words.length > 1 ? words.at(-1)! : '';
  return words[0] ? initialOf(words[0]) + initialOf(last) : '';
}

export function displayName(title: AssociatedDoctor['doctorTitle'], fullName: string): string {
  const name = fullName.trim();
  if (!name) return texts.unnamedDoctor;
  return `${nomenclature.getText('doctorTitle', title)} ${name}`.trim();
}

export const locationText = ({ doctorLocation, doctorCityName }: AssociatedDoctor): string =>
  [nomenclature.getText('locationCountry', doctorLocation), getLanguageText(doctorCityName)].filter(Boolean).join(', ');

const STATUS_KEYS: Partial<Record<number, keyof typeof texts.doctorStatus>> = {
  [DoctorStatus.Waiting]: 'waiting',
  [DoctorStatus.Accepted]: 'accepted',
  [DoctorStatus.Rejected]: 'rejected',
  [DoctorStatus.Canceled]: 'canceled',
  [DoctorStatus.Completed]: 'completed',
  [DoctorStatus.RequestSent]: 'requestSent',
  [DoctorStatus.RequestTaken]: 'requestTaken',
};

export function statusText(status?: DoctorStatus): string {
  const key = STATUS_KEYS[status ?? 0];
  return key ? texts.doctorStatus[key] : '';
}

const REPLY_KEYS = { 1: 'oneHour', 2: 'oneTwoHours', 3: 'fewHours', 4: 'oneDay', 5: 'oneTwoDays' } as const;

/** Returns how soon a doctor usually answers. Empty for doctors who are busy or take no questions. */
export function repliesWithinText({ doctorResponseType, doctorPatientSetting }: AssociatedDoctor): string {
  if (!doctorResponseType || doctorPatientSetting?.isBusyDoctor || doctorPatientSetting?.denyAsk) return '';
  return texts.typicallyRepliesOptions[REPLY_KEYS[doctorResponseType] ?? 'fewHours'];
}

export const awayUntilText = (date: Date): string =>
  fill(texts.doctorAwayUntil, {
    date: formatDate(date, `${scheduledDatesHelper.FORMAT2} ${texts._defaultTimeFormat}`),
  });

/** Returns the period in which follow-up questions are included in the price of a consultation, such as "3 days". */
export const followupDaysText = (days: number): string => `${days} ${days === 1 ? texts.oneDay : texts.manyDays}`;

import { formatDate, getLanguageText, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { DoctorRecord } from '../../model/doctor-record';

/** The city, and where in it. Everybody in the list is in the same country. */
export function placeText({ institutionText, locationText, originalShare }: DoctorRecord): string {
  const city = getLanguageText(originalShare.associatedDoctor?.doctorCityName) || locationText;
  // Many names of clinics tell the city already.
  return institutionText.includes(city) ? institutionText : [city, institutionText].filter(Boolean).join(' · ');
}

/** When the patient could see the doctor by video: "Tomorrow, 10:30". */
export function nextFreeTimeText({ doctorPatientSetting }: Pick<DoctorRecord, 'doctorPatientSetting'>): string {
  const { hasVideoCalendar, nextFreeTime } = doctorPatientSetting;
  const date = hasVideoCalendar ? parseDate(nextFreeTime) : null;
  if (!date || date.getTime() < Date.now()) return '';
  return `${dayText(date)}, ${formatDate(date, texts._defaultTimeFormat)}`;
}

function dayText(date: Date): string {
  const { areDatesInSameDay, getTomorrow, isToday } = scheduledDatesHelper;
  if (isToday(date)) return texts.today;
  if (areDatesInSameDay(date, getTomorrow())) return texts.tomorrow;
  return formatDate(date, `ddd, ${scheduledDatesHelper.FORMAT2}`);
}

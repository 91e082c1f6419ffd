import { config } from '../../config';
import type { Share } from '../../doctors';
import { parseDate, texts } from '../../localization';
import type { Appointment } from '../model/appointment';

const QUARTER = 900_000;

/** An appointment with its times as the patient lives them. */
export interface TimedAppointment extends Appointment {
  originalDateTime: Date;
  /** names the time zone, where that matters */
  timezoneText: string;
  isPastApt: boolean;
  paymentDateExpired: boolean;
}

export const durationOf = ({ aptVideoDuration }: Pick<Appointment, 'aptVideoDuration'>): number =>
  aptVideoDuration || QUARTER;

/** `profileTimezone` is the patient's own, if they have chosen one. */
export function timeAppointment(appointment: Appointment, profileTimezone?: string): TimedAppointment {
  const { extendedAppointmentPaymentTime, timezoneSupport } = config.featuresConfig;
  const hasZone = timezoneSupport && !appointment.aptInPerson;
  const originalDateTime = hasZone ? inZone(appointment.aptDate, profileTimezone) : inCalendar(appointment);
  const end = originalDateTime.getTime() + durationOf(appointment);
  return {
    ...appointment,
    originalDateTime,
    timezoneText: hasZone ? zoneText(profileTimezone) : '',
    isPastApt: end < Date.now(),
    paymentDateExpired: end + extendedAppointmentPaymentTime < Date.now(),
  };
}

/** The next one that isn't over; one that runs counts. */
export function currentAppointment(
  { ordavioAppointments = [] }: Share,
  profileTimezone?: string,
): TimedAppointment | undefined {
  return ordavioAppointments
    .filter(({ aptCanceled }) => !aptCanceled)
    .map((appointment) => timeAppointment(appointment, profileTimezone))
    .filter(({ isPastApt }) => !isPastApt)
    .sort((a, b) => a.originalDateTime.getTime() - b.originalDateTime.getTime())[0];
}

/** The doctor's calendar names no zone: its time is read as that of the device. */
function inCalendar({ aptDate, od_appointment }: Appointment): Date {
  const { date, time } = od_appointment ?? {};
  return (date && time && parseDate(`${date}T${time}`, true)) || parseDate(aptDate)!;
}

/** The wall clock of the zone, as a date of the device: that is how it is written. */
function inZone(date: string, timeZone?: string): Date {
  const instant = parseDate(date)!;
  if (!timeZone) return instant;
  const parts = new Intl.DateTimeFormat('en', {
    timeZone,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    hourCycle: 'h23',
  }).formatToParts(instant);
  const value = (type: string) => Number(parts.find((part) => part.type === type)!.value);
  return new Date(value('year'), value('month') - 1, value('day'), value('hour'), value('minute'));
}

const zoneText = (timeZone?: string): string =>
  timeZone ? (texts.timezones?.find(({ tz }) => tz === timeZone)?.text ?? timeZone) : texts.localTimeLabel;

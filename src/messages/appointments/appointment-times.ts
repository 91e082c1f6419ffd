import { config } from '../../config';
import type { Share } from '../../doctors';
import { parseDate, texts } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Appointment } from '../model/appointment';

const MINUTE = 60_000;
const QUARTER = 15 * MINUTE;

/** Date and time as a clock in the displayed time zone shows them. These `Date` objects are only for display, not for
 *  calculations. */
interface WallClock {
  originalDateTime: Date;
  /** Use only the time of day, because the date may be wrong. */
  timeOfDay: Date;
}

/** Appointment with its date and time as the patient sees them. */
export interface TimedAppointment extends Appointment, WallClock {
  /** Exact start, independent of time zones. Use it for calculations and comparisons. */
  startsAt: Date;
  /** Time zone that the patient has chosen. Undefined if the device's time zone is used. Also undefined for an
   *  appointment at the doctor's practice, because its time is always the local time there. */
  zone?: string;
  /** Name of the time zone, or an empty string if it doesn't need to be shown. */
  timezoneText: string;
  isPastApt: boolean;
  paymentDateExpired: boolean;
}

export const durationOf = ({ aptVideoDuration }: Pick<Appointment, 'aptVideoDuration'>): number =>
  aptVideoDuration || QUARTER;

export function timeAppointment(appointment: Appointment, profileTimezone?: string): TimedAppointment {
  const { extendedAppointmentPaymentTime, timezoneSupport } = config.featuresConfig;
  const hasZone = timezoneSupport && !appointment.aptInPerson;
  const zone = hasZone && profileTimezone && isKnown(profileTimezone) ? profileTimezone : undefined;
  const startsAt = parseDate(appointment.aptDate)!;
  const inClinic = inCalendar(appointment) ?? startsAt;
  const isElsewhere = Math.abs(inClinic.getTime() - startsAt.getTime()) >= QUARTER;
  const end = startsAt.getTime() + durationOf(appointment);
  return {
    ...appointment,
    startsAt,
    zone,
    // Shows the clinic's local time for an appointment in person, because the patient will be there.
    ...wallClock(appointment.aptInPerson ? inClinic : startsAt, zone),
    timezoneText: hasZone
      ? zoneText(zone)
      : isElsewhere
        ? offsetText(appointment.aptInPerson ? inClinic : startsAt, startsAt)
        : '',
    isPastApt: end <= serviceNow(),
    paymentDateExpired: end + extendedAppointmentPaymentTime < serviceNow(),
  };
}

/** Returns whether a newer record of the appointment exists. Each time an appointment is moved, it gets a new
 *  record. */
const isSuperseded = (appointment: Appointment, all: Appointment[]): boolean =>
  latestRecord(appointment, all)?.aptId !== appointment.aptId;

export const latestRecord = ({ od_id }: Pick<Appointment, 'od_id'>, all: Appointment[]): Appointment | undefined =>
  all.findLast((other) => String(other.od_id) === String(od_id));

/** Returns the appointment that is running now, or the next one. Cancelled appointments don't count. */
export function currentAppointment(
  { ordavioAppointments: all = [] }: Share,
  profileTimezone?: string,
): TimedAppointment | undefined {
  return all
    .filter((appointment) => !appointment.aptCanceled && !isSuperseded(appointment, all))
    .map((appointment) => timeAppointment(appointment, profileTimezone))
    .filter(({ isPastApt }) => !isPastApt)
    .sort((a, b) => a.startsAt.getTime() - b.startsAt.getTime())[0];
}

/** Returns the appointment's date and time from the clinic's calendar. The calendar has no time zone, so both are read
 *  as local time of the device. */
function inCalendar({ od_appointment }: Appointment): Date | null {
  const { date, time } = od_appointment ?? {};
  return date && time ? parseDate(`${date}T${time}`, true) : null;
}

/** Returns how far a time zone is from Greenwich time, for example "GMT+5:30". `moment` is the real time. `shown` is a
 *  date that displays the other zone's time on this device: if it is 17:30 there at `moment`, `shown.getHours()` is 17
 *  and `shown.getMinutes()` is 30. */
function offsetText(shown: Date, moment: Date): string {
  const offset = Math.round((shown.getTime() - moment.getTime()) / MINUTE) - shown.getTimezoneOffset();
  const [hours, minutes] = [Math.floor(Math.abs(offset) / 60), Math.abs(offset) % 60];
  return `GMT${offset < 0 ? '-' : '+'}${hours}${minutes ? `:${minutes}` : ''}`;
}

export function wallClock(moment: Date, timeZone?: string): WallClock {
  if (!timeZone) return { originalDateTime: moment, timeOfDay: moment };
  const parts = new Intl.DateTimeFormat('en', {
    timeZone,
    year: 'numeric',
    month: 'numeric',
    day: 'numeric',
    hour: 'numeric',
    minute: 'numeric',
    hourCycle: 'h23',
  }).formatToParts(moment);
  const value = (type: string) => Number(parts.find((part) => part.type === type)!.value);
  const time = [value('hour'), value('minute')] as const;
  return {
    originalDateTime: new Date(value('year'), value('month') - 1, value('day'), ...time),
    // A fixed date, because one hour doesn't exist on the day when summer time begins.
    timeOfDay: new Date(2023, 0, 1, ...time),
  };
}

/** Returns whether the browser knows the time zone. If it doesn't, the device's time zone is used. */
function isKnown(timeZone: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone }));
  } catch {
    return false;
  }
}

const zoneText = (timeZone?: string): string =>
  timeZone ? (texts.timezones?.find(({ tz }) => tz === timeZone)?.text ?? timeZone) : texts.localTimeLabel;

import { config } from '../../config';
import type { Share } from '../../doctors';
import { parseDate, texts } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Appointment } from '../model/appointment';

const MINUTE = 60_000;
const QUARTER = 15 * MINUTE;

/** What calendar and clock show in the patient's own zone, as dates of the device: only to be read. */
interface WallClock {
  originalDateTime: Date;
  /** The same time on a day that has all its hours: the device's clocks may skip one that the patient's zone has. */
  timeOfDay: Date;
}

/** An appointment with its times as the patient lives them. */
export interface TimedAppointment extends Appointment, WallClock {
  /** the moment, wherever the device is: what is next, over or about to begin goes by it */
  startsAt: Date;
  /** in which it is read; missing: the device's */
  zone?: string;
  /** names the time zone, where that matters */
  timezoneText: string;
  isPastApt: boolean;
  paymentDateExpired: boolean;
}

export const durationOf = ({ aptVideoDuration }: Pick<Appointment, 'aptVideoDuration'>): number =>
  aptVideoDuration || QUARTER;

/** `profileTimezone` is the patient's own, if they have chosen one. A consultation by video is at the patient's time, a visit
 *  at that of the clinic. */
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

/** One that was moved has several records, and only the last one holds. */
const isSuperseded = (appointment: Appointment, all: Appointment[]): boolean =>
  latestRecord(appointment, all)?.aptId !== appointment.aptId;

export const latestRecord = ({ od_id }: Pick<Appointment, 'od_id'>, all: Appointment[]): Appointment | undefined =>
  all.findLast((other) => String(other.od_id) === String(od_id));

/** The next one that isn't over; one that runs counts. */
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

/** What the clinic's clock shows then, as a date of the device: its calendar names no zone. */
function inCalendar({ od_appointment }: Appointment): Date | null {
  const { date, time } = od_appointment ?? {};
  return date && time ? parseDate(`${date}T${time}`, true) : null;
}

/** The zone of a clock that shows `shown` at a moment, such as "GMT+5:30". */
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
    timeOfDay: new Date(2023, 0, 1, ...time),
  };
}

/** Old browsers lack the newest names. The device's own time is right as well. */
function isKnown(timeZone: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en', { timeZone }));
  } catch {
    return false;
  }
}

const zoneText = (timeZone?: string): string =>
  timeZone ? (texts.timezones?.find(({ tz }) => tz === timeZone)?.text ?? timeZone) : texts.localTimeLabel;

import type { DirectoryDoctor } from '../../src/doctors';
import { isAway } from '../doctors/away';
import type { Patient } from '../world';
import { bookedBy, isOver } from './appointments';

const DAYS = 10;
/** Times at which appointments start, in minutes since midnight. */
const TIMES = [8 * 60 + 20, 9 * 60, 9 * 60 + 40, 11 * 60, 13 * 60 + 20, 14 * 60, 15 * 60 + 20, 16 * 60 + 40];

/** Month and day of each holiday. */
const HOLIDAYS = ['1-1', '12-25', '12-26'];

/** Simulates the bookings of other patients. They depend only on the doctor and the day, so a restart doesn't change
 *  them. */
const isTaken = ({ doctorId }: Calendar, day: number, index: number): boolean =>
  (Number.parseInt(doctorId!.slice(-3), 16) + day * 5 + index * 3) % 4 === 0;

type Calendar = Pick<DirectoryDoctor, 'awayMode' | 'doctorId'>;

/** Converts a local time of this machine to the same local time in `timeZone`: 9:00 here becomes 9:00 there. */
const there = (date: Date, timeZone?: string): Date =>
  new Date(2 * date.getTime() - Date.parse(date.toLocaleString('en-US', { timeZone })));

/** Returns the free times of a doctor, `ahead` days from today. There are none on weekends, on holidays and while the
 *  doctor is away. */
function timesOf(doctor: Calendar, ahead: number, timeZone?: string): string[] {
  const date = new Date(new Date().toLocaleString('en-US', { timeZone }));
  date.setDate(date.getDate() + ahead);
  date.setHours(0, 0, 0, 0);
  const isHoliday = HOLIDAYS.includes(`${date.getMonth() + 1}-${date.getDate()}`);
  if (date.getDay() % 6 === 0 || isHoliday || isAway(doctor.awayMode, date.getTime())) return [];
  return TIMES.filter((_time, index) => !isTaken(doctor, date.getDate(), index)).map((minutes) =>
    there(new Date(new Date(date).setMinutes(minutes)), timeZone).toISOString(),
  );
}

/** Simulated doctors work in the time zone of the patient, so that nobody is offered an appointment at night. */
export function freeTimes(doctor: Calendar, patient?: Patient, timeZone = patient?.timeZone): string[] {
  const own = new Set(
    (patient ? bookedBy(patient) : [])
      .filter(({ appointment }) => !appointment.aptCanceled && !isOver(appointment))
      .map(({ appointment }) => appointment.aptDate),
  );
  const days: string[][] = [];
  for (let ahead = 1; days.length < DAYS; ahead++) {
    const times = timesOf(doctor, ahead, timeZone);
    if (times.length) days.push(times);
  }
  return days.flat().filter((start) => !own.has(start));
}

export const isFree = (doctor: Calendar, start: unknown, timeZone?: string): boolean =>
  // `freeTimes` only has times from tomorrow on. Today's times are added, because a patient may choose a time for
  // tomorrow shortly before midnight and book it after midnight, when that day has become today.
  [...timesOf(doctor, 0, timeZone), ...freeTimes(doctor, undefined, timeZone)].includes(String(start)) &&
  Date.parse(String(start)) > Date.now();

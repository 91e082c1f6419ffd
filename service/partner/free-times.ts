import type { DirectoryDoctor } from '../../src/doctors';
import { isAway } from '../doctors/away';
import type { Patient } from '../world';
import { bookedBy, isOver } from './appointments';

const DAYS = 10;
/** minutes since midnight */
const TIMES = [8 * 60 + 20, 9 * 60, 9 * 60 + 40, 11 * 60, 13 * 60 + 20, 14 * 60, 15 * 60 + 20, 16 * 60 + 40];

export interface FreeDay {
  date: Date;
  /** starts, as times of the record */
  times: string[];
}

/** Each doctor has other patients at other times; the same after each start of the service. */
const isTaken = ({ doctorId }: Calendar, day: number, index: number): boolean =>
  (Number.parseInt(doctorId!.slice(-3), 16) + day * 5 + index * 3) % 4 === 0;

type Calendar = Pick<DirectoryDoctor, 'awayMode' | 'doctorId'>;

/** The day so many days from today; nothing when the doctor isn't there. */
function dayOf(doctor: Calendar, ahead: number): FreeDay[] {
  const date = new Date();
  date.setDate(date.getDate() + ahead);
  date.setHours(0, 0, 0, 0);
  if (date.getDay() % 6 === 0 || isAway(doctor.awayMode, date.getTime())) return [];
  const times = TIMES.filter((_time, index) => !isTaken(doctor, date.getDate(), index));
  return [{ date, times: times.map((minutes) => new Date(new Date(date).setMinutes(minutes)).toISOString()) }];
}

/** When a doctor can be seen: on ten workdays, from tomorrow or from their return on. */
export function freeDays(doctor: Calendar, patient?: Patient): FreeDay[] {
  const own = new Set(
    (patient ? bookedBy(patient) : [])
      .filter(({ appointment }) => !appointment.aptCanceled && !isOver(appointment))
      .map(({ appointment }) => appointment.aptDate),
  );
  const days: FreeDay[] = [];
  for (let ahead = 1; days.length < DAYS; ahead++) days.push(...dayOf(doctor, ahead));
  return days.map(({ date, times }) => ({ date, times: times.filter((start) => !own.has(start)) }));
}

/** Another browser may have been quicker, or the address is made up. What was chosen before midnight may be today's. */
export const isFree = (doctor: Calendar, start: unknown): boolean =>
  [...dayOf(doctor, 0), ...freeDays(doctor)].some(({ times }) => times.includes(String(start))) &&
  Date.parse(String(start)) > Date.now();

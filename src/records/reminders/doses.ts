import { calendar, scheduledDatesHelper } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Treatment, TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { findOpen } from '../treatments/open-doses';
import { dueTimes } from '../treatments/recurrence';

/** One time at which something is to be taken. */
export interface Dose {
  treatmentId: string;
  /** As it was when the dose was first seen: a row isn't drawn anew because another dose was answered. */
  item: TreatmentItem;
  /** exact to the millisecond: an answer names this instant */
  date: Date;
  /** Two tablets at one minute are two doses: this is the first, or the second. */
  number: number;
}

type Instant = Pick<Dose, 'date' | 'number'> & { item: Pick<TreatmentItem, '_id'> };
export const keyOf = ({ date, item, number }: Instant): string => `${item._id} ${date.getTime()} ${number}`;

export const hasSchedule = ({ scheduledTimes }: TreatmentItem): boolean => Boolean(scheduledTimes?.length);

const HOUR = 3_600_000;
/** Within an hour, and in one zone, nothing new becomes due. */
const hourOf = (now: Date): string => `${Math.floor(now.getTime() / HOUR)} ${calendar.zone}`;

interface Schedule {
  hour: string;
  recurrence: unknown;
  name: string;
  /** answered or not */
  times: number[];
  /** by their place among these */
  doses: Map<number, Dose>;
}

/** The walk through a long schedule takes its time, and an answer doesn't change the schedule. */
const schedules = new WeakMap<readonly IsoDate[], Schedule>();
/** An item that changes is a new record. */
const known = new WeakMap<TreatmentItem, { hour: string; doses: Dose[] }>();

function scheduleOf(item: TreatmentItem, now: Date): Schedule {
  const { name, recurrence, scheduledTimes = [] } = item;
  const hour = hourOf(now);
  const before = schedules.get(scheduledTimes);
  if (before?.hour === hour && before.recurrence === recurrence && before.name === name) return before;
  const schedule = { hour, recurrence, name, times: dueTimes(item, now), doses: new Map() };
  schedules.set(scheduledTimes, schedule);
  return schedule;
}

function openDosesOf(treatmentId: string, item: TreatmentItem, now: Date): Dose[] {
  const hour = hourOf(now);
  const before = known.get(item);
  if (before?.hour === hour) return before.doses;
  const { doses, times } = scheduleOf(item, now);
  const open: Dose[] = [];
  findOpen(times, item).forEach((isOpen, index) => {
    if (!isOpen) return;
    const time = times[index]!;
    const dose = doses.get(index) ?? {
      treatmentId,
      item,
      date: new Date(time),
      number: index - times.indexOf(time) + 1,
    };
    doses.set(index, dose);
    open.push(dose);
  });
  known.set(item, { hour, doses: open });
  return open;
}

/** What nobody has answered yet, until a week from now: of each item the earliest first. */
export const openDoses = (treatments: readonly Treatment[], now: Date): Dose[] =>
  treatments.flatMap(({ _id, items }) =>
    items.filter((item) => item.isActive && hasSchedule(item)).flatMap((item) => openDosesOf(_id, item, now)),
  );

/** Today's and all that were missed. */
export const dueDoses = (doses: readonly Dose[]): Dose[] => {
  const tomorrow = scheduledDatesHelper.getTomorrow();
  return doses.filter(({ date }) => date < tomorrow);
};

/** An answer, and how many of that instant there are with it. */
export interface Answer {
  time: TreatmentPastTime;
  count: number;
}

export const answerTo = ({ date, number }: Dose, isSkipped: boolean): Answer => ({
  time: { isOnTime: true, isSkipped, assignedDate: date.toISOString() },
  count: number,
});

/** Adds what is not there yet: the same answers can be added to any list, and again. Where another device has given another
 *  answer, the later one counts. Without anything new it is the same list. */
export function withAnswers(
  pastTimes: TreatmentPastTime[],
  answers: readonly Answer[],
  isLater = true,
): TreatmentPastTime[] {
  let list = pastTimes;
  for (const { count, time } of answers) {
    const known = list.filter(({ assignedDate }) => assignedDate === time.assignedDate)[count - 1];
    if (!known) list = [...list, time];
    else if (isLater && known.isSkipped !== time.isSkipped)
      list = list.map((other) => (other === known ? time : other));
  }
  return list;
}

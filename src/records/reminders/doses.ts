import { parseDate, scheduledDatesHelper } from '../../localization';
import type { Treatment, TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { calculate } from '../treatments/recurrence';

/** One time at which something is to be taken. */
export interface Dose {
  treatmentId: string;
  item: TreatmentItem;
  /** exact to the millisecond: an answer names this instant */
  date: Date;
}

export const hasSchedule = ({ scheduledTimes }: TreatmentItem): boolean => Boolean(scheduledTimes?.length);

/** The walk through a long schedule takes its time, and an item that changes is a new record. */
const known = new WeakMap<TreatmentItem, { hour: number; dates: Date[] }>();
const HOUR = 3_600_000;

function openDates(item: TreatmentItem, now: Date): Date[] {
  const hour = Math.floor(now.getTime() / HOUR);
  let entry = known.get(item);
  if (entry?.hour !== hour) {
    const todos = calculate(item.scheduledTimes ?? [], item.recurrence, item.pastTimes, now);
    entry = { hour, dates: todos.map(({ date }) => date) };
    known.set(item, entry);
  }
  return entry.dates;
}

/** What nobody has answered yet, until a week from now, the earliest first. */
export function openDoses(treatments: readonly Treatment[], now: Date): Dose[] {
  const doses = treatments.flatMap(({ _id: treatmentId, items }) =>
    items
      .filter((item) => item.isActive && hasSchedule(item))
      .flatMap((item) => openDates(item, now).map((date) => ({ treatmentId, item, date }))),
  );
  return doses.sort((one, other) => one.date.getTime() - other.date.getTime());
}

/** Today's and all that were missed. */
export const dueDoses = (doses: readonly Dose[]): Dose[] => {
  const tomorrow = scheduledDatesHelper.getTomorrow();
  return doses.filter(({ date }) => date < tomorrow);
};

/** An answer, and how many of that instant there are with it: two doses at one minute have one each. */
export interface Answer {
  time: TreatmentPastTime;
  count: number;
}

const answersAt = (pastTimes: readonly TreatmentPastTime[], instant: number): number =>
  pastTimes.filter(({ assignedDate }) => parseDate(assignedDate)?.getTime() === instant).length;

export function answerTo({ date, item }: Dose, isSkipped: boolean): Answer {
  return {
    time: { isOnTime: true, isSkipped, assignedDate: date.toISOString() },
    count: answersAt(item.pastTimes ?? [], date.getTime()) + 1,
  };
}

/** Adds what is not there yet: the same answers can be added to any list, and again. */
export function withAnswers(pastTimes: readonly TreatmentPastTime[], answers: Answer[]): TreatmentPastTime[] {
  const times = [...pastTimes];
  for (const { time, count } of answers)
    if (answersAt(times, parseDate(time.assignedDate)!.getTime()) < count) times.push(time);
  return times;
}

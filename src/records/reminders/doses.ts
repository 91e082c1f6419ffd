import { scheduledDatesHelper } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Treatment, TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { dueDates, instantOf, withoutAnswer } from '../treatments/recurrence';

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

export const hasSchedule = ({ scheduledTimes }: TreatmentItem): boolean => Boolean(scheduledTimes?.length);

const HOUR = 3_600_000;
const hourOf = (now: Date): number => Math.floor(now.getTime() / HOUR);

interface Schedule {
  hour: number;
  recurrence: unknown;
  name: string;
  dates: Date[];
  /** by instant and number */
  doses: Map<string, Dose>;
}

/** The walk through a long schedule takes its time, and an answer doesn't change the schedule. */
const schedules = new WeakMap<readonly IsoDate[], Schedule>();
/** An item that changes is a new record. */
const known = new WeakMap<TreatmentItem, { hour: number; doses: Dose[] }>();

function scheduleOf({ name, recurrence, scheduledTimes = [] }: TreatmentItem, now: Date): Schedule {
  const hour = hourOf(now);
  const before = schedules.get(scheduledTimes);
  if (before?.hour === hour && before.recurrence === recurrence && before.name === name) return before;
  const schedule = { hour, recurrence, name, dates: dueDates(scheduledTimes, recurrence, now), doses: new Map() };
  schedules.set(scheduledTimes, schedule);
  return schedule;
}

function openDosesOf(treatmentId: string, item: TreatmentItem, now: Date): Dose[] {
  const hour = hourOf(now);
  const before = known.get(item);
  if (before?.hour === hour) return before.doses;
  const { pastTimes = [], recurrence } = item;
  const numbers = countInstants(pastTimes);
  const schedule = scheduleOf(item, now);
  const doses = withoutAnswer(schedule.dates, recurrence, pastTimes).map((date) => {
    const instant = date.getTime();
    const number = (numbers.get(instant) ?? 0) + 1;
    numbers.set(instant, number);
    const key = `${instant} ${number}`;
    const dose = schedule.doses.get(key) ?? { treatmentId, item, date, number };
    schedule.doses.set(key, dose);
    return dose;
  });
  known.set(item, { hour, doses });
  return doses;
}

/** What nobody has answered yet, until a week from now, the earliest first. */
export function openDoses(treatments: readonly Treatment[], now: Date): Dose[] {
  const doses = treatments.flatMap(({ _id, items }) =>
    items.filter((item) => item.isActive && hasSchedule(item)).flatMap((item) => openDosesOf(_id, item, now)),
  );
  return doses.sort((one, other) => one.date.getTime() - other.date.getTime());
}

/** Today's and all that were missed. */
export const dueDoses = (doses: readonly Dose[]): Dose[] => {
  const tomorrow = scheduledDatesHelper.getTomorrow();
  return doses.filter(({ date }) => date < tomorrow);
};

function countInstants(pastTimes: readonly TreatmentPastTime[]): Map<number, number> {
  const counts = new Map<number, number>();
  for (const instant of pastTimes.map(instantOf)) counts.set(instant, (counts.get(instant) ?? 0) + 1);
  return counts;
}

/** An answer, and how many of that instant there are with it. */
export interface Answer {
  time: TreatmentPastTime;
  count: number;
}

export const answerTo = ({ date, number }: Dose, isSkipped: boolean): Answer => ({
  time: { isOnTime: true, isSkipped, assignedDate: date.toISOString() },
  count: number,
});

/** Adds what is not there yet: the same answers can be added to any list, and again. */
export function withAnswers(pastTimes: readonly TreatmentPastTime[], answers: Answer[]): TreatmentPastTime[] {
  const countOf = (instant: number) => pastTimes.filter((time) => instantOf(time) === instant).length;
  const added = answers.filter(({ count, time }) => countOf(instantOf(time)) < count);
  return [...pastTimes, ...added.map(({ time }) => time)];
}

import { calendar, scheduledDatesHelper } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Treatment, TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { findMoved } from '../treatments/changed-hours';
import { type DoseAnswers, findAnswers } from '../treatments/open-doses';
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

export const keyOf = ({ date, item, number }: Dose): string => `${item._id} ${date.getTime()} ${number}`;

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

const answered = new WeakMap<TreatmentItem, { hour: string; found: DoseAnswers }>();

/** Years of answers are gone through once: a press looks for its dose among them, too. */
function answersOf(item: TreatmentItem, now: Date): DoseAnswers {
  const hour = hourOf(now);
  const before = answered.get(item);
  if (before?.hour === hour) return before.found;
  const found = findAnswers(scheduleOf(item, now).times, item);
  answered.set(item, { hour, found });
  return found;
}

function openDosesOf(treatmentId: string, item: TreatmentItem, now: Date): Dose[] {
  const hour = hourOf(now);
  const before = known.get(item);
  if (before?.hour === hour) return before.doses;
  const { doses, times } = scheduleOf(item, now);
  const open: Dose[] = [];
  answersOf(item, now).forEach((answer, index) => {
    if (answer) return;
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

/** Answers that were given on a list which may be old by now. */
export interface GivenAnswers {
  answers: Answer[];
  /** the hours and days as they were shown there; older versions of the application kept none */
  shown?: Pick<TreatmentItem, 'recurrence' | 'scheduledTimes'>;
}

/** The item with these answers, each to its dose of the schedule as it is by now: the same ones can be added to any list, and
 *  again. What was taken stays taken, whoever skips it later on a list that doesn't show it. */
export function withAnswers(item: TreatmentItem, { answers, shown }: GivenAnswers): TreatmentItem {
  const now = calendar.now();
  const { times } = scheduleOf(item, now);
  let moved: Map<number, number> | undefined;
  let changed = item;
  for (const { count, time } of answers) {
    const { pastTimes = [] } = changed;
    let at = Date.parse(time.assignedDate);
    if (shown && !times.includes(at)) {
      moved ??= findMoved(shown, item);
      at = moved.get(at) ?? at;
    }
    const assignedDate = new Date(at).toISOString();
    const place = times.indexOf(at);
    const known =
      place < 0
        ? pastTimes.find((other) => other.assignedDate === assignedDate)
        : answersOf(changed, now)[place + count - 1];
    if (known && (time.isSkipped || !known.isSkipped)) continue;
    const list = known
      ? pastTimes.map((other) => (other === known ? { ...known, isSkipped: false } : other))
      : [...pastTimes, { ...time, assignedDate }];
    changed = { ...changed, pastTimes: list };
  }
  return changed;
}

/** Whether all of these were taken, as far as the item tells. */
export function isTaken(item: TreatmentItem, { answers, shown }: GivenAnswers): boolean {
  const taken = answers.map(({ count, time }) => ({ count, time: { ...time, isSkipped: false } }));
  return withAnswers(item, { answers: taken, shown }) === item;
}

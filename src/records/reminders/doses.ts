import { calendar, scheduledDatesHelper } from '../../localization';
import type { IsoDate } from '../../shell/requests/wire-types';
import type { Treatment, TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { findMoved } from '../treatments/changed-hours';
import { type DoseAnswers, findAnswers } from '../treatments/open-doses';
import { dueTimes } from '../treatments/recurrence';

/** One planned dose of an item, such as a tablet at 8:00 today. */
export interface Dose {
  treatmentId: string;
  /** The item as it was when the dose was first listed. When the patient marks a dose as taken or skipped, the item's
   *  record changes, but this copy isn't replaced. Otherwise the rows of all other doses of the item would be rendered
   *  again. */
  item: TreatmentItem;
  /** planned time, exact to the millisecond, because the answer about the dose is stored with this instant */
  date: Date;
  /** distinguishes doses of the item at the same time: 1 for the first one, 2 for the second one */
  number: number;
}

export const keyOf = ({ date, item, number }: Dose): string => `${item._id} ${date.getTime()} ${number}`;

export const hasSchedule = ({ scheduledTimes }: TreatmentItem): boolean => Boolean(scheduledTimes?.length);

const HOUR = 3_600_000;
/** Returns a key for the hour of `now` and the time zone. When this key changes, the caches below are no longer valid,
 *  and the doses are calculated again. */
const hourOf = (now: Date): string => `${Math.floor(now.getTime() / HOUR)} ${calendar.zone}`;

interface Schedule {
  hour: string;
  recurrence: unknown;
  name: string;
  /** planned times of all doses until a week from now, answered or not, in milliseconds */
  times: number[];
  /** doses by their index in `times` */
  doses: Map<number, Dose>;
}

/** Cache of planned doses. The key is `scheduledTimes`, because this array isn't replaced when a dose is answered. */
const schedules = new WeakMap<readonly IsoDate[], Schedule>();
/** Cache of open doses. A changed item is a new object, so its doses are calculated again. */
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

/** Returns the patient's answer about each dose. Cached, because there may be years of answers. */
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

/** Returns all open doses until a week from now: item by item, and for each item the earliest first. */
export const openDoses = (treatments: readonly Treatment[], now: Date): Dose[] =>
  treatments.flatMap(({ _id, items }) =>
    items.filter((item) => item.isActive && hasSchedule(item)).flatMap((item) => openDosesOf(_id, item, now)),
  );

/** Returns the open doses of today, and those that were missed on earlier days. */
export const dueDoses = (doses: readonly Dose[]): Dose[] => {
  const tomorrow = scheduledDatesHelper.getTomorrow();
  return doses.filter(({ date }) => date < tomorrow);
};

/** The patient's answer about a dose: taken or skipped. */
export interface Answer {
  time: TreatmentPastTime;
  /** usually 1; 2 for the second of two doses that are planned for the same time */
  count: number;
}

export const answerTo = ({ date, number }: Dose, isSkipped: boolean): Answer => ({
  time: { isOnTime: true, isSkipped, assignedDate: date.toISOString() },
  count: number,
});

/** Answers that the patient gave in a list of doses. The list may have been out of date, because the schedule was
 *  changed on another device. */
export interface GivenAnswers {
  answers: Answer[];
  /** schedule that the patient saw when answering; missing in answers from older versions of the application */
  shown?: Pick<TreatmentItem, 'recurrence' | 'scheduledTimes'>;
}

/** Returns the item with `answers` added. Idempotent: returns `item` itself if it has them already. */
export function withAnswers(item: TreatmentItem, { answers, shown }: GivenAnswers): TreatmentItem {
  const now = calendar.now();
  const { times } = scheduleOf(item, now);
  let moved: Map<number, number> | undefined;
  let changed = item;
  for (const { count, time } of answers) {
    const { pastTimes = [] } = changed;
    let at = Date.parse(time.assignedDate);
    if (shown && !times.includes(at)) {
      // `shown` is the schedule that the patient saw when answering. It has been changed since then, so the dose may
      // have a new time. The answer is stored for that new time.
      moved ??= findMoved(shown, item);
      at = moved.get(at) ?? at;
    }
    const assignedDate = new Date(at).toISOString();
    const place = times.indexOf(at);
    const known =
      place < 0
        ? pastTimes.find((other) => other.assignedDate === assignedDate)
        : answersOf(changed, now)[place + count - 1];
    // If the dose already has an answer, only a change from "skipped" to "taken" is accepted. The patient may press
    // "skip" on a device whose list doesn't show yet that the dose was taken, and that must not undo the answer
    // "taken".
    if (known && (time.isSkipped || !known.isSkipped)) continue;
    const list = known
      ? pastTimes.map((other) => (other === known ? { ...known, isSkipped: false } : other))
      : [...pastTimes, { ...time, assignedDate }];
    changed = { ...changed, pastTimes: list };
  }
  return changed;
}

/** Returns whether the item already has the answer "taken" for all these doses. */
export function isTaken(item: TreatmentItem, { answers, shown }: GivenAnswers): boolean {
  const taken = answers.map(({ count, time }) => ({ count, time: { ...time, isSkipped: false } }));
  return withAnswers(item, { answers: taken, shown }) === item;
}

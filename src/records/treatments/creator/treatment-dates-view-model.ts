import { toRaw } from 'vue';
import { calendar, format, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import { ownChanges } from '../../../shell/forms/own-changes';
import { readNumber } from '../../../shell/forms/read-number';
import { chosen, hasOwnChanges, type RecordForm, saveAndLeave } from '../../../shell/forms/record-form';
import { type FormServices, ScreenForm } from '../../../shell/forms/screen-form';
import { conflictError } from '../../../shell/requests/request-error';
import type { IsoDate } from '../../../shell/requests/wire-types';
import { plainCopy } from '../../../toolkit';
import type { NoRecurrence, TreatmentItem, TreatmentRecurrence } from '../../model/treatment';
import { asEntered, onDay } from '../as-entered';
import { goOn } from '../changed-hours';
import { countDays } from '../recurrence';
import { isRecurring } from '../schedule';
import { endOfDay } from '../schedule-place';
import { byHour, describeDates, formatRecurrence } from '../schedule-text';
import type { TreatmentChanges } from '../treatment-module';

/** Row in the form's list of dates or hours. */
export interface DateEntry {
  date: Date;
  canDelete?: boolean;
}

const MOST_TIMES = 999;

type Dates = Pick<TreatmentItem, 'recurrence' | 'scheduledTimes'>;
type Entries = Omit<TreatmentChanges, keyof Dates> & { start?: string; dates: string };

/** Returns texts that the form compares to find changes of a schedule. */
const datesOf = ({ recurrence, scheduledTimes = [] }: Dates): Pick<Entries, 'dates' | 'start'> => ({
  start: isRecurring(recurrence) ? new Date(scheduledTimes[0]!).toDateString() : undefined,
  dates: describeDates({ recurrence, scheduledTimes }),
});

/** Actions that the form calls. `create` is set only for a new item. `read`, `readTakenLate` and `change` are set only
 *  for a stored item. */
export interface DateSteps {
  /** Opens the view in which days and hours are changed. */
  setRepeat(form: TreatmentDatesViewModel): void;
  /** Stores a new item. Resolves with a function that closes the form, or with undefined if the item couldn't be
   *  stored. */
  create?(form: TreatmentDatesViewModel): unknown;
  /** Reads a stored item again from the service. */
  read?(): Promise<TreatmentItem>;
  /** Resolves with the time at which the last dose was taken, if that was after its planned day. */
  readTakenLate?(stored: TreatmentItem): Promise<IsoDate | undefined>;
  /** Saves changes of a stored item. `stored`: the item as `read` has returned it. */
  change?(changes: TreatmentChanges, stored: TreatmentItem): Promise<unknown>;
}

/** Base class of the forms in which the patient enters when an item is taken: on single dates, or repeatedly at the
 *  same hours. */
export abstract class TreatmentDatesViewModel extends ScreenForm implements RecordForm<Entries, TreatmentItem> {
  name: string;
  /** 1: on single dates, 2: repeatedly */
  treatmentDateType: 1 | 2;
  scheduledTimes: DateEntry[];
  recurrenceTimes: DateEntry[];
  startDate: Date;
  recurrence: TreatmentRecurrence;
  opened: Entries = { dates: '' };
  readonly words = { dateCreated: chosen, start: chosen } as const;

  constructor(
    services: FormServices,
    private readonly item: Partial<TreatmentItem>,
    protected readonly steps: DateSteps,
  ) {
    super(services);
    const { name = '' } = item;
    const { recurrence, scheduledTimes = [] } = asEntered(item);
    const times = scheduledTimes.map((time) => parseDate(time)!);
    const repeats = isRecurring(recurrence);
    this.name = name;
    this.treatmentDateType = repeats ? 2 : 1;
    this.scheduledTimes = repeats ? [] : times.map((date) => ({ date }));
    const hours = repeats && times.length ? [...times].sort(byHour) : [noon()];
    this.recurrenceTimes = hours.map((date, index) => ({ date, canDelete: index > 0 }));
    this.startDate = (repeats && times[0]) || calendar.now();
    this.recurrence = { ...newRecurrence(), ...(repeats && recurrence) };
  }

  /** Returns the item's fields as entered in the form. */
  get values(): TreatmentChanges {
    return { scheduledTimes: this.getScheduledTimes(), recurrence: this.getRecurrence() };
  }

  get entered(): Entries {
    const { recurrence, scheduledTimes, ...others } = this.values;
    return { ...others, ...datesOf({ recurrence, scheduledTimes }) };
  }

  entriesOf(item: TreatmentItem): Entries {
    const { recurrence: _, scheduledTimes: __, ...others } = ownChanges(this.item, item).changes;
    return { ...this.opened, ...others, ...datesOf(asEntered(item)) };
  }

  /** Tells the form which fields it must save although the user hasn't changed them. If the user has changed the start
   *  date, these are the hours and days (`dates`), because the start date is always saved together with them. If
   *  another device has changed the hours or days meanwhile, the form asks the user before it replaces them. */
  isMissing(name: keyof Entries): boolean {
    return name === 'dates' && this.entered.start !== this.opened.start;
  }

  readStored(): Promise<TreatmentItem> {
    return this.steps.read!();
  }

  async saveChanges({ dates, start, ...others }: Partial<Entries>, stored: TreatmentItem): Promise<void> {
    // Another device may have ended the item since the form was opened. The changes are then refused, because an ended
    // item is a record of what the patient has taken.
    if (this.item.isActive && !stored.isActive) throw conflictError(texts.goneElsewhere);
    const schedule = plainCopy({ recurrence: this.getRecurrence(), scheduledTimes: this.getScheduledTimes() });
    const isChanged = dates !== undefined || start !== undefined;
    const takenLate = isChanged ? await this.steps.readTakenLate?.(stored) : undefined;
    const changed = isChanged && goOn(schedule, { ...stored, takenLate }, start !== undefined);
    await this.steps.change!(plainCopy({ ...others, ...changed }), stored);
  }

  hasUnsavedChanges(): boolean {
    return hasOwnChanges(this);
  }

  async onDone(): Promise<void> {
    const { create } = this.steps;
    // Refuses a course of 0 doses, because the patient would never be reminded of it.
    if (this.isRecurring && this.isEndAfter && !this.recurrence.endAfter) {
      // The message suggests that the user chooses an end date instead, and says that the reminders then go on for a
      // year. So the end date is already set to a year from now, in case the user follows the suggestion.
      this.recurrence.endBy = inAYear().toISOString();
      this.refuse('recurrence.endAfter', format(texts.endAfterNothing, texts.onDate));
    } else await this.submit(() => (create ? create(this) : saveAndLeave(this, this.services)));
  }

  setRepeat(): void {
    this.steps.setRepeat(this);
  }

  onCancel(): void {
    this.cancel();
  }

  addScheduledDate(): void {
    this.scheduledTimes.push({ date: new Date(this.scheduledTimes.at(-1)?.date ?? calendar.now()) });
  }

  deleteScheduledDate(index: number): void {
    this.scheduledTimes.splice(index, 1);
  }

  get isRecurring(): boolean {
    return this.treatmentDateType === 2;
  }

  get isEndAfter(): boolean {
    return this.recurrence.rangeType === 1;
  }

  private get hasNewStart(): boolean {
    return this.startDate.toDateString() !== datesOf(asEntered(toRaw(this.item))).start;
  }

  /** Returns the end date that will be stored. It can be later than the entered date (`recurrence.endBy`). */
  get endBy(): IsoDate {
    const { recurrence, startDate } = this;
    const item = toRaw(this.item);
    const scheduledTimes = this.getScheduledTimes();
    // If the new start date is after the entered end, the treatment ends a week after its start.
    const isBefore = this.hasNewStart && parseDate(recurrence.endBy)! < startDate;
    const endBy = isBefore ? aWeekAfter(startDate) : recurrence.endBy;
    // `goOn` returns the schedule that will be stored. If this schedule would have no dose, `goOn` usually moves its
    // end to a later day. So the end date is read from the result.
    const schedule = goOn({ recurrence: { ...recurrence, endBy }, scheduledTimes }, item, this.hasNewStart);
    return (schedule.recurrence as TreatmentRecurrence).endBy;
  }

  /** Sets the start date. An earlier date than today becomes today, because no dose can be due in the past. */
  setStartDate(date: Date | null): void {
    if (date && scheduledDatesHelper.areDatesInSameDay(date, this.startDate)) return;
    const today = scheduledDatesHelper.getToday();
    this.startDate = date && date > today ? date : today;
  }

  /** Switches between an end date and a fixed number of days. */
  setRangeType(type: TreatmentRecurrence['rangeType']): void {
    if (type === this.recurrence.rangeType) return;
    const schedule = { recurrence: this.recurrence, scheduledTimes: this.getScheduledTimes() };
    const past = countDays(schedule, scheduledDatesHelper.getToday().getTime());
    this.recurrence.rangeType = type;
    // `endAfter` counts from the start of the course, so it is raised if the course would be over already.
    if (this.recurrence.endAfter <= past)
      this.recurrence.endAfter = Math.min(past + newRecurrence().endAfter, MOST_TIMES);
  }

  /** Sets the last day of the course, at most a year from now. */
  setEndBy(date: Date): void {
    const end = Math.min(endOfDay(date).getTime(), inAYear().getTime());
    // If the patient has chosen a new start date, the course can't end before it. An unchanged start date doesn't limit
    // the end, because it may be later than the patient expects: when the hours were changed earlier, the application
    // may have moved the start date to the day of the next dose. The patient may want to stop before that day.
    const first = this.hasNewStart ? endOfDay(this.startDate).getTime() : 0;
    this.recurrence.endBy = new Date(Math.max(end, first)).toISOString();
  }

  /** Sets the number of days with doses after which the course ends. */
  setEndAfter(text: string): void {
    const times = readNumber(text.replace(/\p{L}/gu, '')) ?? newRecurrence().endAfter;
    this.recurrence.endAfter = Math.min(Math.max(0, Math.floor(times)), MOST_TIMES);
  }

  getRecurrenceText(): string {
    return formatRecurrence(this.recurrence, this.getScheduledTimes(), texts.repeat);
  }

  getRepeatName(): string {
    return this.recurrence.patternType === 1 ? texts.daily : texts.weekly;
  }

  /** Returns the times in order and without duplicates. For a duplicate, the patient would be reminded of a second
   *  dose. */
  getScheduledTimes(): IsoDate[] {
    const dates = this.isRecurring
      ? this.recurrenceTimes.map(({ date }) => onDay(this.startDate, date))
      : this.scheduledTimes.map(({ date }) => date);
    return [...new Set(dates.map((date) => date.toISOString()))].sort();
  }

  getRecurrence(): TreatmentRecurrence | NoRecurrence {
    if (!this.isRecurring) return { weeklyDays: [] };
    return this.isEndAfter ? this.recurrence : { ...this.recurrence, endBy: this.endBy };
  }

  /** Remembers the entries as they were when the form opened, to find changes later. Each subclass calls this at the
   *  end of its constructor. */
  protected remember(): void {
    this.opened = plainCopy(this.entered);
  }
}

function inAYear(): Date {
  const date = calendar.now();
  date.setFullYear(date.getFullYear() + 1);
  return date;
}

function noon(): Date {
  const date = scheduledDatesHelper.getToday();
  date.setHours(12);
  return date;
}

function aWeekAfter(day: Date): IsoDate {
  const end = endOfDay(day);
  end.setDate(end.getDate() + 7);
  return end.toISOString();
}

function newRecurrence(): TreatmentRecurrence {
  return {
    patternType: 1,
    dailyType: 1,
    days: 1,
    weeks: 1,
    rangeType: 1,
    endAfter: 10,
    endBy: aWeekAfter(calendar.now()),
    weeklyDays: [],
  };
}

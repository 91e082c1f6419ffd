import { calendar, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { IsoDate } from '../../../shell/requests/wire-types';
import type { Services } from '../../../shell/services';
import { BACK, FormViewModel } from '../../../toolkit';
import type { NoRecurrence, TreatmentItem, TreatmentRecurrence } from '../../model/treatment';
import { beginLater, type DosesSoFar, dosesSoFar } from '../answered-hours';
import { continueFrom } from '../recurrence';
import { isRecurring } from '../schedule';
import { endOfDay, readHere } from '../schedule-place';
import { byHour, formatRecurrence } from '../schedule-text';
import type { TreatmentChanges } from '../treatment-module';

/** A date or an hour in a list of them. */
export interface DateEntry {
  date: Date;
  canDelete?: boolean;
}

const MOST_TIMES = 999;

/** What the form leads to. */
export interface DateSteps {
  /** Answers what follows, if anything does. */
  done(form: TreatmentDatesViewModel): unknown;
  /** Shows on which days and at which hours, to change it. */
  setRepeat(form: TreatmentDatesViewModel): void;
}

/** When something is taken: on single dates, or again and again at the same hours. */
export abstract class TreatmentDatesViewModel extends FormViewModel {
  name: string;
  /** 1 on specific dates, 2 recurring */
  treatmentDateType: 1 | 2;
  scheduledTimes: DateEntry[];
  recurrenceTimes: DateEntry[];
  startDate: Date;
  recurrence: TreatmentRecurrence;
  /** what the form said when it opened */
  #opened: TreatmentChanges = {};
  readonly #soFar: DosesSoFar;

  constructor(
    protected readonly services: Pick<Services, 'dialogs' | 'navigation'>,
    item: Partial<TreatmentItem>,
    protected readonly steps: DateSteps,
  ) {
    super();
    const { name = '' } = item;
    this.#soFar = dosesSoFar(item);
    const recurrence = readHere(item);
    const times = (item.scheduledTimes ?? []).map((time) => parseDate(time)!);
    const repeats = isRecurring(recurrence);
    this.name = name;
    this.treatmentDateType = repeats ? 2 : 1;
    this.scheduledTimes = repeats ? [] : times.map((date) => ({ date }));
    const hours = repeats && times.length ? [...times].sort(byHour) : [noon()];
    this.recurrenceTimes = hours.map((date, index) => ({ date, canDelete: index > 0 }));
    this.startDate = (repeats && times[0]) || calendar.now();
    this.recurrence = { ...newRecurrence(), ...(repeats && recurrence) };
  }

  /** What the form says of the item. */
  get values(): TreatmentChanges {
    return { scheduledTimes: this.getScheduledTimes(), recurrence: this.getRecurrence() };
  }

  /** Only what the patient has changed goes to the service: the rest may be newer there. */
  get changes(): TreatmentChanges {
    const opened: Record<string, unknown> = this.#opened;
    const isChanged = ([name, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(opened[name]);
    const { values } = this;
    const changes: TreatmentChanges = Object.fromEntries(Object.entries(values).filter(isChanged));
    // Hours and days are read together: another device may have others.
    return changes.scheduledTimes && this.isRecurring ? { ...changes, recurrence: values.recurrence } : changes;
  }

  hasUnsavedChanges(): boolean {
    return Object.keys(this.changes).length > 0;
  }

  onDone(): void {
    void this.submit(() => this.steps.done(this));
  }

  setRepeat(): void {
    this.steps.setRepeat(this);
  }

  onCancel(): void {
    this.services.navigation.navigate(BACK);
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

  /** Nothing can be due before today. */
  setStartDate(date: Date | null): void {
    if (date && scheduledDatesHelper.areDatesInSameDay(date, this.startDate)) return;
    const today = scheduledDatesHelper.getToday();
    this.startDate = date && date > today ? date : today;
    for (const entry of this.recurrenceTimes) entry.date = onDay(this.startDate, entry.date);
  }

  /** A number of times counts from today on, whatever was taken before. */
  setRangeType(type: TreatmentRecurrence['rangeType']): void {
    if (type === this.recurrence.rangeType) return;
    if (type === 1 || this.#hasEnded) this.#goOnFromToday();
    this.recurrence.rangeType = type;
  }

  /** The last day counts whole. A year ahead is the most. */
  setEndBy(date: Date): void {
    const latest = calendar.now();
    latest.setFullYear(latest.getFullYear() + 1);
    const end = Math.min(endOfDay(date).getTime(), latest.getTime());
    if (this.#hasEnded) this.#goOnFromToday();
    this.recurrence.endBy = new Date(end).toISOString();
  }

  /** Takes the digits of what was typed. */
  setEndAfter(text: string): void {
    const digits = text.replace(/\D/g, '');
    if (this.#hasEnded) this.#goOnFromToday();
    this.recurrence.endAfter = digits ? Math.min(Number(digits), MOST_TIMES) : newRecurrence().endAfter;
  }

  changeHoursOrDays(change: () => void): void {
    this.#goOnFromToday();
    change();
  }

  /** Nobody was reminded since then. */
  get #hasEnded(): boolean {
    const today = scheduledDatesHelper.getToday();
    if (this.startDate >= today) return false;
    const { endAfter, endBy } = this.recurrence;
    return this.isEndAfter
      ? continueFrom(today, this.startDate, this.recurrence).past >= endAfter
      : parseDate(endBy)! < today;
  }

  /** A schedule that has begun takes a change from today on: otherwise each day before would have a dose that was missed.
   *  How often is left stays. */
  #goOnFromToday(): void {
    const today = scheduledDatesHelper.getToday();
    if (this.startDate >= today) return;
    const { past, startDate } = continueFrom(today, this.startDate, this.recurrence);
    this.startDate = startDate;
    if (this.isEndAfter && past < this.recurrence.endAfter) this.recurrence.endAfter -= past;
  }

  getRecurrenceText(): string {
    return formatRecurrence(this.recurrence, this.getScheduledTimes(), texts.repeat);
  }

  getRepeatName(): string {
    return this.recurrence.patternType === 1 ? texts.daily : texts.weekly;
  }

  /** In their order. The same time twice would ask for two doses. */
  getScheduledTimes(): IsoDate[] {
    const dates = this.isRecurring ? this.#schedule.times : this.scheduledTimes.map(({ date }) => date);
    return [...new Set(dates.map((date) => date.toISOString()))].sort();
  }

  getRecurrence(): TreatmentRecurrence | NoRecurrence {
    return this.isRecurring ? this.#schedule.recurrence : { weeklyDays: [] };
  }

  get #schedule(): { times: Date[]; recurrence: TreatmentRecurrence } {
    const times = this.recurrenceTimes.map(({ date }) => this.#fromStart(date));
    return beginLater(this.#soFar, times, this.recurrence);
  }

  /** To be called last when a form is made. */
  protected remember(): void {
    this.#opened = JSON.parse(JSON.stringify(this.values));
  }

  protected override fail(error: unknown): void {
    void this.services.dialogs.showMessage(error);
  }

  /** An hour may begin later than the others. */
  #fromStart(time: Date): Date {
    return time < this.startDate ? onDay(this.startDate, time) : time;
  }
}

/** Answers are found by the exact instant of a dose, so a time that stays on its day is never built anew. */
function onDay(day: Date, time: Date): Date {
  if (scheduledDatesHelper.areDatesInSameDay(time, day)) return time;
  const date = new Date(day);
  // In Chromium a date that was read before a flight may keep its old hour.
  const here = new Date(time);
  date.setHours(here.getHours(), here.getMinutes(), here.getSeconds(), here.getMilliseconds());
  return date;
}

function noon(): Date {
  const date = scheduledDatesHelper.getToday();
  date.setHours(12);
  return date;
}

function newRecurrence(): TreatmentRecurrence {
  return {
    patternType: 1,
    dailyType: 1,
    days: 1,
    weeks: 1,
    rangeType: 1,
    endAfter: 10,
    endBy: endOfDay(scheduledDatesHelper.getDateWithOffset(7)).toISOString(),
    weeklyDays: [],
  };
}

import { calendar, format, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import { ownChanges } from '../../../shell/forms/own-changes';
import { readNumber } from '../../../shell/forms/read-number';
import { hasOwnChanges, type RecordForm, saveOwnChanges } from '../../../shell/forms/record-form';
import { conflictError } from '../../../shell/requests/request-error';
import type { IsoDate } from '../../../shell/requests/wire-types';
import type { Services } from '../../../shell/services';
import { BACK, FormViewModel, plainCopy } from '../../../toolkit';
import type { NoRecurrence, TreatmentItem, TreatmentRecurrence } from '../../model/treatment';
import { daysSoFar, goOn } from '../changed-hours';
import { isRecurring } from '../schedule';
import { endOfDay, readHere } from '../schedule-place';
import { byHour, formatRecurrence, getEndText, getScheduledDatesText } from '../schedule-text';
import type { TreatmentChanges } from '../treatment-module';

/** A date or an hour in a list of them. */
export interface DateEntry {
  date: Date;
  canDelete?: boolean;
}

const MOST_TIMES = 999;

type Dates = Pick<TreatmentItem, 'recurrence' | 'scheduledTimes'>;
type Entries = Omit<TreatmentChanges, keyof Dates> & { dates: Dates };

/** Hours, days and end are one entry: a number of times counts from the first day. */
const byEntry = ({ recurrence, scheduledTimes, ...others }: TreatmentChanges): Entries => ({
  ...others,
  dates: { recurrence, scheduledTimes },
});

/** What the form leads to. */
export interface DateSteps {
  /** Shows on which days and at which hours, to change it. */
  setRepeat(form: TreatmentDatesViewModel): void;
  /** Stores a new item, and answers what follows. */
  create?(form: TreatmentDatesViewModel): unknown;
  /** One that is stored, as the service has it now. */
  read?(): Promise<TreatmentItem>;
  /** `stored`: what the changes are made onto */
  change?(changes: TreatmentChanges, stored: TreatmentItem): Promise<unknown>;
}

/** When something is taken: on single dates, or again and again at the same hours. */
export abstract class TreatmentDatesViewModel extends FormViewModel implements RecordForm<Entries, TreatmentItem> {
  name: string;
  /** 1 on specific dates, 2 recurring */
  treatmentDateType: 1 | 2;
  scheduledTimes: DateEntry[];
  recurrenceTimes: DateEntry[];
  startDate: Date;
  recurrence: TreatmentRecurrence;
  opened: Entries = byEntry({});
  readonly words = {
    dateCreated: 'chosen',
    dates: (dates: Dates) => [getScheduledDatesText(dates), getEndText(dates)].join('\n').trim(),
  } as const;

  constructor(
    protected readonly services: Pick<Services, 'dialogs' | 'loadingTool' | 'navigation' | 'viewService'>,
    private readonly item: Partial<TreatmentItem>,
    protected readonly steps: DateSteps,
  ) {
    super();
    const { name = '' } = item;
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

  get entered(): Entries {
    return byEntry(this.values);
  }

  /** In the words of the form: what is stored reads otherwise where the patient is by now. */
  entriesOf(item: TreatmentItem): Entries {
    return { ...this.opened, ...ownChanges(byEntry(this.item), byEntry(item)).changes };
  }

  readStored(): Promise<TreatmentItem> {
    return this.steps.read!();
  }

  async saveChanges({ dates, ...others }: Partial<Entries>, stored: TreatmentItem): Promise<void> {
    // It would say that something else was taken than was.
    if (this.item.isActive && !stored.isActive) throw conflictError(texts.goneElsewhere);
    await this.steps.change!(plainCopy({ ...others, ...(dates && goOn(dates, stored)) }), stored);
  }

  hasUnsavedChanges(): boolean {
    return hasOwnChanges(this);
  }

  async onDone(): Promise<void> {
    const { create } = this.steps;
    // It would look planned, and nobody would ever be reminded.
    if (this.isRecurring && this.isEndAfter && !this.recurrence.endAfter)
      this.refuse('recurrence.endAfter', format(texts.endAfterNothing, texts.onDate));
    else await this.submit(() => (create ? create(this) : this.#save()));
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

  /** A number counts from the start, and one that is over by now would end it. */
  setRangeType(type: TreatmentRecurrence['rangeType']): void {
    if (type === this.recurrence.rangeType) return;
    const past = this.startDate < scheduledDatesHelper.getToday() ? daysSoFar(this.item) : 0;
    this.recurrence.rangeType = type;
    if (this.recurrence.endAfter <= past)
      this.recurrence.endAfter = Math.min(past + newRecurrence().endAfter, MOST_TIMES);
  }

  /** The last day counts whole. A year ahead is the most. */
  setEndBy(date: Date): void {
    const latest = calendar.now();
    latest.setFullYear(latest.getFullYear() + 1);
    const end = Math.min(endOfDay(date).getTime(), latest.getTime());
    this.recurrence.endBy = new Date(end).toISOString();
  }

  /** Letters beside the digits don't count. */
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

  /** In their order. The same time twice would ask for two doses. */
  getScheduledTimes(): IsoDate[] {
    const dates = this.isRecurring
      ? this.recurrenceTimes.map(({ date }) => this.#fromStart(date))
      : this.scheduledTimes.map(({ date }) => date);
    return [...new Set(dates.map((date) => date.toISOString()))].sort();
  }

  getRecurrence(): TreatmentRecurrence | NoRecurrence {
    return this.isRecurring ? this.recurrence : { weeklyDays: [] };
  }

  /** To be called last when a form is made. */
  protected remember(): void {
    this.opened = plainCopy(this.entered);
  }

  protected override fail(error: unknown): void {
    void this.services.dialogs.showMessage(error);
  }

  async #save(): Promise<unknown> {
    return (await saveOwnChanges(this, this.services)) && (() => this.services.viewService.leave(this));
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

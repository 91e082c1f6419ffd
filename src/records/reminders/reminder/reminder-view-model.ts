import { format, formatDate, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { BackReplacement } from '../../../shell/navigation/section-history';
import type { Services } from '../../../shell/services';
import type { SheetAction } from '../../../toolkit';
import type { TreatmentItem } from '../../model/treatment';
import { isRecurring } from '../../treatments/recurrence';
import { getScheduledDatesText } from '../../treatments/schedule-text';
import { DoseList } from '../dose-list';
import { type Dose, hasSchedule } from '../doses';
import type { Reminder } from '../main/reminders-main-view-model';
import { ReminderViews } from '../views';

type Needs = Pick<Services, 'dialogs' | 'moduleService' | 'reminderService' | 'treatmentRecords' | 'user'>;

const PAGE = 5;

export type HistoryName = 'upcoming' | 'skipped' | 'completed';

/** One schedule: what is due today, what comes, and what was done so far. */
export class ReminderViewModel extends DoseList {
  /** how much of each list shows */
  readonly shown: Record<HistoryName, number> = { upcoming: PAGE, skipped: PAGE, completed: PAGE };
  // What was last known of it: it can be deleted meanwhile.
  #item: TreatmentItem;
  readonly #treatmentId: string;

  constructor(
    protected override readonly services: Needs,
    { item, treatmentId }: Reminder,
  ) {
    super(services);
    this.#item = item;
    this.#treatmentId = treatmentId;
  }

  get item(): TreatmentItem {
    this.#item = this.#known ?? this.#item;
    return this.#item;
  }

  get isDeleted(): boolean {
    return !this.#known;
  }

  get menu(): SheetAction[] {
    const { item } = this;
    const module = this.services.moduleService.getModuleByName('treatment');
    if (this.isDeleted || !item.isActive || !this.canWrite || !module) return [];
    const found = { ...item, treatmentId: this.#treatmentId };
    const open = this.todosToday.filter((dose) => this.canTake(dose));
    const remove = () => void module.updateTreatment({ recurrence: { weeklyDays: [] }, scheduledTimes: [] }, found);
    return [
      ...(open.length
        ? [{ text: texts.completeAllDates, id: 'completeAll', callback: () => void this.take(...open) }]
        : []),
      { text: texts.changeDates, id: 'changeDates', callback: () => module.creatorService.setDates(found) },
      { text: texts.delete, id: 'deleteReminder', cssClass: 'alert-text', callback: remove },
    ];
  }

  get reminderText(): string {
    const { item } = this;
    if (!hasSchedule(item)) return texts.datesNotSet;
    return isRecurring(item.recurrence) ? getScheduledDatesText(item, texts.repeat) : texts.remindOnSpecificDates;
  }

  get todosToday(): Dose[] {
    const [start, end] = [scheduledDatesHelper.getToday(), scheduledDatesHelper.getTomorrow()];
    return this.#own.filter(({ date }) => date >= start && date < end);
  }

  /** What was missed can still be answered here. */
  get todosMissed(): Dose[] {
    return this.#own.filter(({ date }) => date < scheduledDatesHelper.getToday());
  }

  /** The dates of a list, those that are nearest first. */
  history(name: HistoryName): string[] {
    return this.#dates(name).slice(0, this.shown[name]).map(written);
  }

  hasMore(name: HistoryName): boolean {
    return this.#dates(name).length > this.shown[name];
  }

  showMore(name: HistoryName): void {
    this.shown[name] += PAGE;
  }

  labelOf(name: HistoryName): string {
    const count = this.#dates(name).length;
    const label = { upcoming: texts.upcomingCounter, skipped: texts.skippedCounter, completed: texts.completedCounter };
    return format(label[name], count > PAGE ? `${PAGE}+` : count);
  }

  /** Without any schedule there is no list to go back to. */
  replaceBackView(): BackReplacement {
    return this.services.reminderService.hasTreatmentWithSchedules() ? undefined : ReminderViews.empty.elementId;
  }

  get #known(): TreatmentItem | undefined {
    return this.services.treatmentRecords.active
      .find(this.#treatmentId)
      ?.items.find(({ _id }) => _id === this.#item._id);
  }

  get #own(): Dose[] {
    return this.isDeleted ? [] : this.doses.filter(({ item }) => item._id === this.#item._id);
  }

  #dates(name: HistoryName): Date[] {
    if (name === 'upcoming')
      return this.#own.flatMap(({ date }) => (date >= scheduledDatesHelper.getTomorrow() ? date : []));
    const times = (this.item.pastTimes ?? []).filter(({ isSkipped }) => isSkipped === (name === 'skipped'));
    const dates = times.flatMap(({ assignedDate }) => parseDate(assignedDate) ?? []);
    return dates.sort((one, other) => other.getTime() - one.getTime());
  }
}

const written = (date: Date): string => formatDate(date, scheduledDatesHelper.FORMAT10);

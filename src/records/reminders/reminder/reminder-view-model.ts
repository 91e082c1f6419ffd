import { reactive } from 'vue';
import { format, formatDate, scheduledDatesHelper, texts } from '../../../localization';
import type { BackReplacement } from '../../../shell/navigation/section-history';
import type { Services } from '../../../shell/services';
import type { SheetAction } from '../../../toolkit';
import type { TreatmentItem } from '../../model/treatment';
import { instantOf, isRecurring } from '../../treatments/recurrence';
import { getScheduledDatesText } from '../../treatments/schedule-text';
import { DoseList } from '../dose-list';
import { type Dose, hasSchedule } from '../doses';
import type { Reminder } from '../main/reminders-main-view-model';
import { ReminderViews } from '../views';

type Needs = Pick<Services, 'dialogs' | 'moduleService' | 'reminderService' | 'treatmentRecords' | 'user'>;

const PAGE = 5;

type PastName = 'skipped' | 'completed';
export type PartName = 'upcoming' | PastName;

/** One schedule: what is due today, what comes, and what was done so far. */
export class ReminderViewModel extends DoseList {
  /** how much of each list shows, while it isn't hidden */
  readonly #shown: Record<PartName, number> = reactive({ upcoming: PAGE, skipped: PAGE, completed: PAGE });
  readonly #hidden = reactive(new Set<PartName>());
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

  /** Those that are nearest first. They can be skipped. */
  get todosUpcoming(): Dose[] {
    return this.#part('upcoming', this.#upcoming);
  }

  /** The latest dates first. */
  datesOf(name: PastName): string[] {
    return this.#part(name, this.#past(name)).map((date) => formatDate(date, scheduledDatesHelper.FORMAT10));
  }

  countOf(name: PartName): number {
    return name === 'upcoming' ? this.#upcoming.length : this.#past(name).length;
  }

  hasMore(name: PartName): boolean {
    return !this.isHidden(name) && this.countOf(name) > this.#shown[name];
  }

  showMore(name: PartName): void {
    this.#shown[name] += PAGE;
  }

  isHidden(name: PartName): boolean {
    return this.#hidden.has(name);
  }

  toggle(name: PartName): void {
    if (!this.#hidden.delete(name)) this.#hidden.add(name);
  }

  labelOf(name: PartName): string {
    const count = this.countOf(name);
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

  get #upcoming(): Dose[] {
    return this.#own.filter(({ date }) => date >= scheduledDatesHelper.getTomorrow());
  }

  /** What stands among today's doses isn't told twice. */
  #past(name: PastName): Date[] {
    const isSkipped = name === 'skipped';
    const today = new Set(isSkipped ? [] : this.todosToday.map(({ date }) => date.getTime()));
    const instants = (this.item.pastTimes ?? []).filter((time) => time.isSkipped === isSkipped).map(instantOf);
    return instants
      .filter((instant) => !today.has(instant))
      .sort((one, other) => other - one)
      .map((instant) => new Date(instant));
  }

  #part<Entry>(name: PartName, entries: Entry[]): Entry[] {
    return this.isHidden(name) ? [] : entries.slice(0, this.#shown[name]);
  }
}

import { computed, reactive } from 'vue';
import { format, parseDate, scheduledDatesHelper, texts } from '../../../localization';
import type { IsoDate } from '../../../shell/requests/wire-types';
import type { Services } from '../../../shell/services';
import type { SheetAction } from '../../../toolkit';
import type { TreatmentItem, TreatmentPastTime } from '../../model/treatment';
import { isRecurring } from '../../treatments/schedule';
import { getScheduledDatesText } from '../../treatments/schedule-text';
import { DoseList, type DoseListServices, dayAndTime } from '../dose-list';
import { type Dose, hasSchedule } from '../doses';
import type { Reminder } from '../main/reminders-main-view-model';

type Needs = DoseListServices & Pick<Services, 'moduleService'>;

const PAGE = 5;

type PastName = 'skipped' | 'completed';
export type PartName = 'upcoming' | PastName;

/** View of one item's doses: those of today, those of the next days, and those that were taken or skipped. */
export class ReminderViewModel extends DoseList {
  /** number of doses that each list shows at most */
  readonly #shown: Record<PartName, number> = reactive({ upcoming: PAGE, skipped: PAGE, completed: PAGE });
  readonly #hidden = reactive(new Set<PartName>());
  readonly #past = computed(() => this.#answers());
  // last known version of the item, because the item can be deleted while the view is open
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

  /** Returns the doses of the next days, the nearest first. The patient can already skip them, but can't mark them as
   *  taken yet. */
  get todosUpcoming(): Dose[] {
    return this.#part('upcoming', this.#upcoming);
  }

  /** Returns the dates of skipped or taken doses as texts, the latest first. */
  datesOf(name: PastName): string[] {
    return this.#part(name, this.#past.value[name]).map((date) => dayAndTime(parseDate(date)!));
  }

  countOf(name: PartName): number {
    return name === 'upcoming' ? this.#upcoming.length : this.#past.value[name].length;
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

  #answers(): Record<PastName, IsoDate[]> {
    // Doses that were just taken are still listed under "Today", so they are left out of `completed`.
    const today = new Set(this.todosToday.map(({ date }) => date.toISOString()));
    // Sorted as texts, because parsing years of dates takes long.
    const times = [...(this.item.pastTimes ?? [])].sort((one, other) =>
      one.assignedDate < other.assignedDate ? 1 : -1,
    );
    const datesOf = (list: TreatmentPastTime[]) => list.map(({ assignedDate }) => assignedDate);
    return {
      skipped: datesOf(times.filter(({ isSkipped }) => isSkipped)),
      completed: datesOf(times.filter(({ assignedDate, isSkipped }) => !isSkipped && !today.has(assignedDate))),
    };
  }

  #part<Entry>(name: PartName, entries: Entry[]): Entry[] {
    return this.isHidden(name) ? [] : entries.slice(0, this.#shown[name]);
  }
}

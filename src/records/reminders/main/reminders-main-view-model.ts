import { computed, markRaw } from 'vue';
import { formatDate, scheduledDatesHelper, texts } from '../../../localization';
import type { TreatmentItem } from '../../model/treatment';
import { getScheduledDatesText } from '../../treatments/schedule-text';
import { DoseList, type DoseListServices } from '../dose-list';
import { type Dose, hasSchedule } from '../doses';

export interface Reminder {
  treatmentId: string;
  item: TreatmentItem;
}

/** View of the reminders: the open doses of the person shown, and the schedules of all items. */
export class RemindersMainViewModel extends DoseList {
  /** true: the tab "To do" with the doses is shown; false: the tab with the schedules */
  showTodo = true;
  readonly #days = computed(() => this.#byDay());
  readonly #hasSchedules = computed(() => this.services.reminderService.hasTreatmentWithSchedules());

  constructor(
    services: DoseListServices,
    private readonly open: (reminder: Reminder) => void,
  ) {
    super(services);
  }

  /** Forgets which doses the patient has marked as taken since the screen was last opened. Only these taken doses are
   *  still shown in the list, so after this the list contains only open doses. */
  begin(): void {
    this.services.reminderService.taken.clear();
  }

  /** Returns today's doses, or tomorrow's if today has none. */
  get todosRecent(): Dose[] {
    const { today, tomorrow } = this.#days.value;
    return today.length ? today : tomorrow;
  }

  get todosSkipped(): Dose[] {
    return this.#days.value.missed;
  }

  get hasTodos(): boolean {
    return this.todosRecent.length + this.todosSkipped.length > 0;
  }

  /** Returns an error text if medicines may be missing in the list, because they couldn't be read. Otherwise returns an
   *  empty string. */
  get problem(): string {
    const { isIncomplete, problem } = this.services.treatmentRecords.active;
    return isIncomplete ? problem : '';
  }

  retry(): void {
    void this.services.treatmentRecords.active.refresh();
  }

  /** Returns whether any item has a schedule, even if all its doses are over. This can change while the list is open,
   *  because the last such item may be deleted. */
  get hasSchedules(): boolean {
    return this.#hasSchedules.value;
  }

  get todosRecentLabel(): string {
    return this.#isForToday ? texts.today : texts.tomorrow;
  }

  get todosRecentDescription(): string {
    const day = this.#isForToday ? scheduledDatesHelper.getToday() : scheduledDatesHelper.getTomorrow();
    return formatDate(day, scheduledDatesHelper.FORMAT9);
  }

  get remindersActive(): Reminder[] {
    return this.#reminders.filter(({ item }) => item.isActive);
  }

  get remindersOld(): Reminder[] {
    return this.#reminders.filter(({ item }) => !item.isActive);
  }

  scheduleOf({ item }: Reminder): string {
    return item.isActive ? getScheduledDatesText(item) : texts.completedForTreatment;
  }

  showReminder(reminder: Reminder): void {
    this.open(reminder);
  }

  get #isForToday(): boolean {
    return this.#days.value.today.length > 0;
  }

  get #reminders(): Reminder[] {
    return this.services.treatmentRecords.active.items.flatMap(({ _id: treatmentId, items }) =>
      items.filter(hasSchedule).map((item) => ({ treatmentId, item })),
    );
  }

  #byDay(): Record<'missed' | 'today' | 'tomorrow', Dose[]> {
    const { getDateWithOffset, getToday, getTomorrow } = scheduledDatesHelper;
    const [today, tomorrow, end] = [getToday(), getTomorrow(), getDateWithOffset(2)];
    const between = (start: Date, end: Date) => markRaw(this.doses.filter(({ date }) => date >= start && date < end));
    return { missed: between(new Date(0), today), today: between(today, tomorrow), tomorrow: between(tomorrow, end) };
  }
}

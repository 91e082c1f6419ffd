import { calendar, formatDate, scheduledDatesHelper, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ObservableObject } from '../../toolkit';

/** day that the patient has chosen in the window: 1 today, 2 yesterday, 3 another day */
export type DateType = 1 | 2 | 3;

/** Window that asks on which day a record ended, or began again. */
export class EntityDateManager extends ObservableObject {
  isOpen = false;
  title = '';
  /** name of the record, shown so that the patient notices if they have pressed the wrong row */
  name = '';
  /** true: the window asks when the record ended, and shows a smiling face; false: it asks when the record began again,
   *  and shows a sad face */
  isEnd = true;
  selectedType: DateType = 1;
  customDate: Date | null = null;
  /** start of the record, before which it can't end */
  #start: Date | null = null;
  #answer?: (date?: Date) => void;
  #window?: Promise<void>;

  constructor(private readonly services: Pick<Services, 'windowService'>) {
    super();
  }

  completeEntity(title: string, start: Date | null = null, name = ''): Promise<Date | undefined> {
    return this.#ask(title, name, true, start);
  }

  recreateEntity(title: string, name = ''): Promise<Date | undefined> {
    return this.#ask(title, name, false);
  }

  /** Returns the label of the choice "another day". If the patient has chosen a day, the label is that day. */
  get customDateText(): string {
    const { customDate } = this;
    if (!customDate) return texts.onSpecificDate;
    return `${texts._weekDays[customDate.getDay()]}, ${formatDate(customDate, scheduledDatesHelper.FORMAT3)}`;
  }

  /** Returns whether "yesterday" is offered. A record that began today can't have ended yesterday. */
  get couldBeYesterday(): boolean {
    return !this.#start || this.#start < scheduledDatesHelper.getToday();
  }

  select(type: DateType): void {
    this.selectedType = type;
    if (type === 3) this.customDate ??= calendar.now();
  }

  /** Sets the chosen day. A day in the future or before the start of the record is replaced by the nearest possible
   *  one. */
  chooseDate(date: Date | null): void {
    const now = calendar.now();
    const latest = date && date < now ? date : now;
    this.customDate = this.#start && latest < this.#start ? this.#start : latest;
  }

  onDone(): void {
    this.#close(this.#date);
  }

  onCancel(): void {
    this.#close();
  }

  get #date(): Date {
    if (this.selectedType === 2) return scheduledDatesHelper.getDayInAllZones(scheduledDatesHelper.getYesterday());
    return (this.selectedType === 3 && this.customDate) || calendar.now();
  }

  async #ask(title: string, name: string, isEnd: boolean, start: Date | null = null): Promise<Date | undefined> {
    this.onCancel();
    this.#window ??= this.#draw();
    try {
      await this.#window;
    } catch (error) {
      // Forgets the failed attempt, so that the next press loads the window again.
      this.#window = undefined;
      throw error;
    }
    this.#start = start;
    Object.assign(this, { title, name, isEnd, isOpen: true, selectedType: 1, customDate: null });
    return new Promise((resolve) => {
      this.#answer = resolve;
    });
  }

  #close(date?: Date): void {
    this.isOpen = false;
    this.#answer?.(date);
    this.#answer = undefined;
  }

  async #draw(): Promise<void> {
    const { default: EntityDateWindow } = await import('./EntityDateWindow.vue');
    this.services.windowService.addOwn(EntityDateWindow, this);
  }
}

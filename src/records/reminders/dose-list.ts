import { type ComputedRef, computed, markRaw } from 'vue';
import { formatDate, scheduledDatesHelper, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { Dose } from './doses';

const MINUTE = 60_000;

export const keyOf = ({ date, item }: Dose): string => `${item._id} ${date.getTime()}`;

/** Doses that can be answered. What was just taken stays in its place, so that one sees what one did. */
export abstract class DoseList extends ViewModel {
  protected now = new Date();
  /** by their keys; replaced, never changed */
  protected taken: ReadonlyMap<string, Dose> = markRaw(new Map());
  /** Every row and heading asks for them. */
  #doses!: ComputedRef<Dose[]>;

  constructor(protected readonly services: Pick<Services, 'dialogs' | 'reminderService' | 'user'>) {
    super();
    this.track(() => {
      this.#doses = computed(() => this.#withTaken());
      const timer = setInterval(() => this.onViewShown(), MINUTE);
      return () => clearInterval(timer);
    });
  }

  onViewShown(): void {
    this.now = new Date();
  }

  get canWrite(): boolean {
    return this.services.user.canWrite;
  }

  isCompleted(dose: Dose): boolean {
    return this.taken.has(keyOf(dose));
  }

  /** Nobody takes tomorrow's dose today. */
  canTake(dose: Dose): boolean {
    return this.canWrite && !this.isCompleted(dose) && dose.date < scheduledDatesHelper.getTomorrow();
  }

  isLate(dose: Dose): boolean {
    return dose.date < this.now && !this.isCompleted(dose);
  }

  timeOf({ date }: Dose): string {
    const isToday = scheduledDatesHelper.isToday(date);
    return formatDate(date, isToday ? texts._defaultTimeFormat : scheduledDatesHelper.FORMAT10);
  }

  async take(...doses: Dose[]): Promise<void> {
    if (this.services.dialogs.checkForOffline()) return;
    const entries = doses.map((dose) => [keyOf(dose), dose] as const);
    this.taken = markRaw(new Map([...this.taken, ...entries]));
    if (await this.#answer(doses, false)) return;
    const refused = new Set(doses.map(keyOf));
    this.taken = markRaw(new Map([...this.taken].filter(([key]) => !refused.has(key))));
  }

  async skip(dose: Dose): Promise<void> {
    if (!this.services.dialogs.checkForOffline()) await this.#answer([dose], true);
  }

  /** The open ones and those just taken, the earliest first. */
  protected get doses(): Dose[] {
    return this.#doses.value;
  }

  #withTaken(): Dose[] {
    const open = this.services.reminderService.doses.filter((dose) => !this.isCompleted(dose));
    return [...open, ...this.taken.values()].sort((one, other) => one.date.getTime() - other.date.getTime());
  }

  async #answer(doses: Dose[], isSkipped: boolean): Promise<boolean> {
    try {
      await this.services.reminderService.answer(doses, isSkipped);
      return true;
    } catch (error) {
      void this.services.dialogs.showMessage(error);
      return false;
    }
  }
}

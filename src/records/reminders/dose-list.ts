import { formatDate, scheduledDatesHelper, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import type { Dose } from './doses';

const MINUTE = 60_000;

export const isSameDose = (one: Dose, other: Dose): boolean =>
  one.item._id === other.item._id && one.date.getTime() === other.date.getTime();

/** Doses that can be answered. What was just taken stays in its place, so that one sees what one did. */
export abstract class DoseList extends ViewModel {
  protected now = new Date();
  protected taken: Dose[] = [];

  constructor(protected readonly services: Pick<Services, 'dialogs' | 'reminderService' | 'user'>) {
    super();
    this.track(() => {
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
    return this.taken.some((other) => isSameDose(other, dose));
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
    const before = this.taken;
    this.taken = [...before, ...doses];
    const isTaken = await this.#answer(doses, false);
    if (!isTaken) this.taken = this.taken.filter((other) => !doses.some((dose) => isSameDose(other, dose)));
  }

  async skip(dose: Dose): Promise<void> {
    if (!this.services.dialogs.checkForOffline()) await this.#answer([dose], true);
  }

  /** The open ones and those just taken, the earliest first. */
  protected get doses(): Dose[] {
    const open = this.services.reminderService.doses.filter((dose) => !this.isCompleted(dose));
    return [...open, ...this.taken].sort((one, other) => one.date.getTime() - other.date.getTime());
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

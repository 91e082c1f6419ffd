import { computed, markRaw, toRaw } from 'vue';
import { calendar, formatDate, scheduledDatesHelper, texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { type Dose, keyOf } from './doses';

const MINUTE = 60_000;

/** Returns day and time as text, such as "Tue, 5 Mar 2024 at 09:00". */
export const dayAndTime = (date: Date): string =>
  `${formatDate(date, scheduledDatesHelper.FORMAT9)} ${texts.atForHours} ${scheduledDatesHelper.formatTime(date)}`;

export type DoseListServices = Pick<
  Services,
  'appState' | 'dialogs' | 'loadingTool' | 'reminderService' | 'treatmentRecords' | 'user' | 'viewService'
>;

const isSameTime = (one: Dose, other: Dose): boolean =>
  one.item._id === other.item._id && one.date.getTime() === other.date.getTime();

/** List of open doses. A dose that was just taken stays visible in its place. */
export abstract class DoseList extends ViewModel {
  /** open doses and doses just taken; this list is cached, because all rows and headings need it */
  readonly #doses = computed((before?: Dose[]) => this.#withTaken(before));

  constructor(protected readonly services: DoseListServices) {
    super();
    this.track(() => {
      const timer = setInterval(() => this.#follow(), MINUTE);
      return () => clearInterval(timer);
    });
  }

  get canWrite(): boolean {
    return this.services.user.canWrite;
  }

  isCompleted(dose: Dose): boolean {
    return this.#taken.has(keyOf(dose));
  }

  /** Returns whether a dose can be marked as taken. Doses of later days can't be taken yet. */
  canTake(dose: Dose): boolean {
    return this.canWrite && !this.isCompleted(dose) && dose.date < scheduledDatesHelper.getTomorrow();
  }

  isLate(dose: Dose): boolean {
    return dose.date < calendar.minute && !this.isCompleted(dose);
  }

  timeOf({ date }: Dose): string {
    return scheduledDatesHelper.isToday(date) ? scheduledDatesHelper.formatTime(date) : dayAndTime(date);
  }

  async take(...doses: Dose[]): Promise<void> {
    if (this.services.dialogs.checkForOffline()) return;
    // Marks the first open dose of this time, because the server stores only the time, not which dose was pressed.
    const first = (dose: Dose) => this.doses.find((one) => isSameTime(one, dose) && !this.isCompleted(one)) ?? dose;
    const wanted = doses.length > 1 ? doses : doses.map(first);
    for (const dose of wanted) this.#taken.set(keyOf(dose), markRaw(dose));
    if (await this.#answer(wanted, false)) return;
    for (const dose of wanted) this.#taken.delete(keyOf(dose));
  }

  async skip(dose: Dose): Promise<void> {
    if (this.services.dialogs.checkForOffline()) return;
    this.services.loadingTool.tell(texts.doseSkipped);
    await this.#answer([dose], true);
  }

  /** Returns the open doses and those just taken, the earliest first. */
  protected get doses(): Dose[] {
    return this.#doses.value;
  }

  /** Reads the reminders again if a dose is overdue: the patient may have marked it as taken on another device. */
  #follow(): void {
    const { appState, reminderService, viewService } = this.services;
    const isSeen = appState.isRunning && toRaw(viewService.getCurrentViewModel()) === toRaw(this);
    if (isSeen && this.doses.some((dose) => this.isLate(dose))) void reminderService.readAgain();
  }

  get #taken(): Map<string, Dose> {
    return this.services.reminderService.taken;
  }

  get #open(): Dose[] {
    const doses = this.services.reminderService.dosesAt(calendar.minute);
    // Copies the keys to a plain set. With the reactive map, Vue would track the key of every dose, which takes an old
    // phone longer than rendering the first rows.
    const taken = new Set(this.#taken.keys());
    return taken.size ? doses.filter((dose) => !taken.has(keyOf(dose))) : doses;
  }

  #withTaken(before?: Dose[]): Dose[] {
    const items = this.services.treatmentRecords.active.items.flatMap((treatment) => treatment.items);
    const places = new Map(items.map(({ _id }, place) => [_id, place]));
    const placeOf = ({ item }: Dose) => places.get(item._id) ?? -1;
    const doses = [...this.#taken.values(), ...this.#open].sort(
      (one, other) => one.date.getTime() - other.date.getTime() || placeOf(one) - placeOf(other),
    );
    // If no dose has changed, returns the same array, so that the rows aren't rendered again.
    const isSame = before?.length === doses.length && doses.every((dose, index) => dose === before[index]);
    return isSame ? before : markRaw(doses);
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

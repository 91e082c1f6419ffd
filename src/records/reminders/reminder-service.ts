import { OneByOne } from '../../shell/helpers/one-by-one';
import { isRefused } from '../../shell/requests/request-error';
import { serverOf } from '../../shell/requests/server-of';
import type { Services } from '../../shell/services';
import { ObservableObject } from '../../toolkit';
import type { Treatment, TreatmentItem } from '../model/treatment';
import { type Answer, answerTo, type Dose, dueDoses, openDoses, withAnswers } from './doses';

declare module '../../shell/services' {
  interface Services {
    reminderService: ReminderService;
  }
}

type Needs = Pick<Services, 'activeProfileService' | 'requests' | 'serviceClock' | 'treatmentRecords' | 'user'>;

/** What the person shown has to take, and what they did about it. */
export class ReminderService extends ObservableObject<{ counted: { count: number } }> {
  /** due today or missed before, and without an answer */
  count = 0;
  /** What was taken since the reminders were opened, by its key: a row is drawn anew only when its own key comes or goes. */
  readonly taken = new Map<string, Dose>();
  readonly #saving = new OneByOne('treatment-answers');

  constructor(private readonly services: Needs) {
    super();
    services.treatmentRecords.active.bind('changed', () => this.updateRemindersCount());
  }

  get doses(): Dose[] {
    return this.dosesAt(new Date());
  }

  dosesAt(now: Date): Dose[] {
    return openDoses(this.services.treatmentRecords.active.items, now);
  }

  updateRemindersCount(): void {
    this.count = dueDoses(this.doses).length;
    this.trigger('counted', { count: this.count });
  }

  hasTreatmentWithSchedules(treatments: readonly Treatment[] = this.services.treatmentRecords.active.items): boolean {
    return treatments.some(({ items }) => items.some(({ scheduledTimes }) => scheduledTimes?.length));
  }

  /** Shows the answers at once. Rejects with what the user may read when they couldn't be stored: the doses are open again
   *  then. All are of one item. */
  async answer(doses: Dose[], isSkipped: boolean): Promise<void> {
    const [first] = doses;
    if (!first) return;
    const { activeProfileService, serviceClock, treatmentRecords, user } = this.services;
    const { item, treatmentId } = first;
    const answers = doses.map((dose) => answerTo(dose, isSkipped));
    const dateUpdated = serviceClock.now().toISOString();
    const person = String(activeProfileService.getId() ?? user.id);
    const add = (known: TreatmentItem): TreatmentItem =>
      known._id === item._id
        ? { ...known, dateUpdated, pastTimes: withAnswers(known.pastTimes ?? [], answers) }
        : known;
    await treatmentRecords.active.changeOne(
      treatmentId,
      () => this.#saving.do(() => this.#save(person, treatmentId, item._id, answers)),
      (treatment) => ({ ...treatment, dateUpdated, items: treatment.items.map(add) }),
    );
  }

  /** The service takes only the whole list. Another window or device may have added to it, so each answer joins the list as
   *  it is now. */
  async #save(person: string, treatmentId: string, itemId: string, answers: Answer[]): Promise<void> {
    const { treatmentItem } = serverOf(person, this.services);
    const isStored = async () => {
      const { pastTimes = [] } = await treatmentItem.getOne(treatmentId, itemId);
      const wanted = withAnswers(pastTimes, answers);
      return wanted.length === pastTimes.length || wanted;
    };
    const pastTimes = await isStored();
    if (pastTimes === true) return;
    const change = { pastTimes, dateUpdated: this.services.serviceClock.now().toISOString() };
    try {
      await treatmentItem.updateOne(treatmentId, itemId, change);
    } catch (error) {
      // Only the answer may have got lost.
      if (isRefused(error) || (await isStored().catch(() => false)) !== true) throw error;
    }
  }
}

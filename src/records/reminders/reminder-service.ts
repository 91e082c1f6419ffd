import { calendar } from '../../localization';
import { untilIdle } from '../../shell/helpers/later';
import { OneByOne } from '../../shell/helpers/one-by-one';
import { wait } from '../../shell/helpers/wait';
import { isRefused, isSignedOut } from '../../shell/requests/request-error';
import { serverOf } from '../../shell/requests/server-of';
import type { Services } from '../../shell/services';
import { personShown } from '../../shell/storage/person-shown';
import { ObservableObject } from '../../toolkit';
import type { Treatment, TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { readItem } from '../treatments/read-item';
import { answerTo, type Dose, dueDoses, openDoses, withAnswers } from './doses';
import { type UnsentAnswer, UnsentAnswers } from './unsent-answers';

declare module '../../shell/services' {
  interface Services {
    reminderService: ReminderService;
  }
}

type Needs = Pick<
  Services,
  'activeProfileService' | 'reports' | 'requests' | 'serviceClock' | 'storageService' | 'treatmentRecords' | 'user'
>;

const MINUTE = 60_000;
/** milliseconds that nobody notices */
const PIECE = 30;

/** What the person shown has to take, and what they did about it. */
export class ReminderService extends ObservableObject<{ counted: { count: number } }> {
  /** due today or missed before, and without an answer */
  count = 0;
  /** What was taken since the reminders were opened, by its key: a row is drawn anew only when its own key comes or goes. */
  readonly taken = new Map<string, Dose>();
  readonly #saving = new OneByOne('treatment-answers');
  readonly #unsent: UnsentAnswers;
  /** ids of answers */
  readonly #onTheirWay = new Set<string>();

  constructor(private readonly services: Needs) {
    super();
    this.#unsent = new UnsentAnswers(services);
    // An answer is seen in its row before it is counted.
    services.treatmentRecords.active.bind('changed', () => void untilIdle().then(() => this.updateRemindersCount()));
    calendar.onChange(() => {
      // What was taken yesterday is done with.
      this.taken.clear();
      void this.updateRemindersCount();
    });
  }

  get doses(): Dose[] {
    return this.dosesAt(calendar.now());
  }

  dosesAt(now: Date): Dose[] {
    return this.#unsent.without(openDoses(this.services.treatmentRecords.active.items, now));
  }

  /** In pieces, so that no press waits until years of answers are gone through. */
  async updateRemindersCount(): Promise<void> {
    const { active } = this.services.treatmentRecords;
    const { items } = active;
    let start = performance.now();
    for (const treatment of items) {
      if (performance.now() - start > PIECE) {
        await wait(0);
        // They are being counted anew.
        if (items !== active.items) return;
        start = performance.now();
      }
      openDoses([treatment], calendar.now());
    }
    this.count = dueDoses(this.dosesAt(calendar.now())).length;
    this.trigger('counted', { count: this.count });
  }

  hasTreatmentWithSchedules(treatments: readonly Treatment[] = this.services.treatmentRecords.active.items): boolean {
    return treatments.some(({ items }) => items.some(({ scheduledTimes }) => scheduledTimes?.length));
  }

  /** Shows the answers at once. They go out again until the service has them; when it refuses them, this rejects with what
   *  the user may read, and the doses are open again. All are of one item. */
  async answer(doses: Dose[], isSkipped: boolean): Promise<void> {
    const [first] = doses;
    const { serviceClock, treatmentRecords } = this.services;
    const treatment = first && treatmentRecords.active.find(first.treatmentId);
    if (!treatment) return;
    const answer: UnsentAnswer = {
      id: String(Math.random()),
      person: personShown(this.services),
      conditionId: treatment.conditionId,
      treatmentId: treatment._id,
      itemId: first.item._id,
      answers: doses.map((dose) => answerTo(dose, isSkipped)),
      date: serviceClock.now().toISOString(),
    };
    this.#unsent.add(answer);
    await this.#send(answer);
  }

  /** What an earlier page couldn't send any more. */
  async sendUnsent(): Promise<void> {
    for (const answer of this.#unsent.all.filter(({ id }) => !this.#onTheirWay.has(id)))
      await this.#send(answer, true).catch((error) => this.services.reports.trackError(error));
  }

  async #send(answer: UnsentAnswer, isRepeated = false): Promise<void> {
    const { treatmentRecords } = this.services;
    const { answers, date: dateUpdated, itemId, person, treatmentId } = answer;
    // The same record each time, or years of answers would be gone through again with each later one.
    const added = new WeakMap<TreatmentItem, TreatmentItem>();
    const add = (item: TreatmentItem): TreatmentItem => {
      if (item._id !== itemId) return item;
      const next = added.get(item) ?? { ...item, dateUpdated, pastTimes: withAnswers(item.pastTimes ?? [], answers) };
      added.set(item, next);
      return next;
    };
    const isShown = person === personShown(this.services);
    const known = isShown
      ? treatmentRecords.active.find(treatmentId)?.items.find(({ _id }) => _id === itemId)
      : undefined;
    const save = async () => {
      // The row comes first.
      await untilIdle();
      return this.#saving.do(async () => {
        // Another window may have sent it meanwhile.
        if (!isRepeated || this.#unsent.has(answer)) await this.#save(answer, known?.pastTimes);
      });
    };
    this.#onTheirWay.add(answer.id);
    try {
      if (!isShown) await save();
      else
        await treatmentRecords.active.changeOne(
          treatmentId,
          save,
          (treatment) => ({ ...treatment, dateUpdated, items: treatment.items.map(add) }),
          undefined,
          ({ items }) => items.some(({ _id }) => _id === itemId),
        );
    } catch (error) {
      // Refused, or the device had no room for it.
      if (!this.#unsent.has(answer) || isSignedOut(error)) throw error;
      setTimeout(() => void this.sendUnsent(), MINUTE);
    } finally {
      this.#onTheirWay.delete(answer.id);
    }
  }

  /** The service takes only the whole list. Another window or device may have added to it, so each answer joins the list as
   *  it is now; `known` stands in where the service doesn't tell it. */
  async #save(answer: UnsentAnswer, known?: TreatmentPastTime[]): Promise<void> {
    const { answers, date, itemId, treatmentId } = answer;
    const server = serverOf(answer.person, this.services);
    try {
      const stored = await readItem(server, answer).catch((error) => {
        if (!isRefused(error) || !known) throw error;
        return { dateUpdated: date, pastTimes: known };
      });
      const { pastTimes = [] } = stored;
      const wanted = withAnswers(pastTimes, answers, stored.dateUpdated <= date);
      if (wanted !== pastTimes)
        await server.treatmentItem.updateOne(treatmentId, itemId, {
          pastTimes: wanted,
          dateUpdated: this.services.serviceClock.now().toISOString(),
        });
      this.#unsent.remove(answer);
    } catch (error) {
      if (isRefused(error) && !isSignedOut(error)) this.#unsent.remove(answer);
      throw error;
    }
  }
}

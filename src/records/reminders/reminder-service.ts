import { calendar, texts } from '../../localization';
import { untilIdle } from '../../shell/helpers/later';
import { wait } from '../../shell/helpers/wait';
import { KeyedQueue } from '../../shell/requests/keyed-queue';
import { isDenied, isSignedOut, LATEST_ARRIVAL, RequestError } from '../../shell/requests/request-error';
import { serverOf } from '../../shell/requests/server-of';
import { REQUEST_TIMEOUT } from '../../shell/requests/time-limit';
import type { Services } from '../../shell/services';
import { isSameRecord } from '../../shell/storage/is-same-record';
import { personShown } from '../../shell/storage/person-shown';
import { ObservableObject } from '../../toolkit';
import type { Treatment, TreatmentItem } from '../model/treatment';
import { readItem } from '../treatments/read-item';
import { answerTo, type Dose, dueDoses, isTaken, openDoses, withAnswers } from './doses';
import { type UnsentAnswer, UnsentAnswers } from './unsent-answers';

declare module '../../shell/services' {
  interface Services {
    reminderService: ReminderService;
  }
}

type Needs = Pick<
  Services,
  | 'activeProfileService'
  | 'pageLife'
  | 'reports'
  | 'requests'
  | 'serviceClock'
  | 'storageService'
  | 'treatmentRecords'
  | 'user'
>;

const MINUTE = 60_000;
/** from the moment a change leaves the device */
const LONGEST_WORK = REQUEST_TIMEOUT + LATEST_ARRIVAL;
/** milliseconds that nobody notices */
const PIECE = 30;

/** What the person shown has to take, and what they did about it. */
export class ReminderService extends ObservableObject<{ counted: { count: number } }> {
  /** due today or missed before, and without an answer */
  count = 0;
  /** What was taken since the reminders were opened, by its key: a row is drawn anew only when its own key comes or goes. */
  readonly taken = new Map<string, Dose>();
  readonly #saving = new KeyedQueue();
  readonly #unsent: UnsentAnswers;
  /** ids of answers */
  readonly #onTheirWay = new Set<string>();
  #nextTry?: ReturnType<typeof setTimeout>;
  /** items with an answer that isn't stored yet, by its id */
  readonly #added = new WeakMap<TreatmentItem, Map<string, TreatmentItem>>();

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
    const { items } = this.services.treatmentRecords.active;
    const unsent = this.#unsent.all;
    const add = (item: TreatmentItem) => unsent.reduce((next, answer) => this.#add(next, answer), item);
    return openDoses(unsent.length ? items.map((treatment) => withItems(treatment, add)) : items, now);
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
      // What is found stays known of each item: the count below is quick then.
      openDoses([treatment], calendar.now());
    }
    this.count = dueDoses(this.dosesAt(calendar.now())).length;
    this.trigger('counted', { count: this.count });
  }

  hasTreatmentWithSchedules(treatments: readonly Treatment[] = this.services.treatmentRecords.active.items): boolean {
    return treatments.some(({ items }) => items.some(({ scheduledTimes }) => scheduledTimes?.length));
  }

  /** What other devices have answered or changed meanwhile. */
  async readAgain(): Promise<void> {
    await this.services.pageLife.takeNews();
    await this.services.treatmentRecords.active.refresh();
  }

  /** Shows the answers at once. They go out again until the service has them; when it refuses them, this rejects with what
   *  the user may read, and the doses are open again. So it does when what is skipped was taken. All are of one item. */
  async answer(doses: Dose[], isSkipped: boolean): Promise<void> {
    const [first] = doses;
    const { treatmentRecords } = this.services;
    const treatment = first && treatmentRecords.active.find(first.treatmentId);
    if (!treatment) return;
    const { _id: itemId, recurrence, scheduledTimes } = first.item;
    const answer: UnsentAnswer = {
      id: String(Math.random()),
      person: personShown(this.services),
      conditionId: treatment.conditionId,
      treatmentId: treatment._id,
      itemId,
      answers: doses.map((dose) => answerTo(dose, isSkipped)),
      shown: { recurrence, scheduledTimes },
    };
    this.#unsent.add(answer);
    const stored = await this.#send(answer);
    if (isSkipped && stored && isTaken(stored, answer)) throw new RequestError(texts.doseTakenBefore, 409);
  }

  /** What an earlier page couldn't send any more. Of one item, this also waits for what is on its way. */
  async sendUnsent(ofItem?: string): Promise<void> {
    const isMeant = ({ id, itemId }: UnsentAnswer) => (ofItem ? itemId === ofItem : !this.#onTheirWay.has(id));
    for (const answer of this.#unsent.all.filter(isMeant)) {
      const sending = this.#send(answer, true).catch((error) => this.services.reports.trackError(error));
      // Years of answers get through a slow line only one after the other. What has to wait first holds up nobody.
      if (ofItem || !this.#timeToSettle(answer.itemId)) await sending;
    }
  }

  /** The same record each time, or years of answers would be gone through again with each later one. */
  #add(item: TreatmentItem, answer: UnsentAnswer): TreatmentItem {
    if (item._id !== answer.itemId) return item;
    const added = this.#added.get(item) ?? new Map<string, TreatmentItem>();
    const next = added.get(answer.id) ?? withAnswers(item, answer);
    this.#added.set(item, added.set(answer.id, next));
    return next;
  }

  /** Answers the item as the service has it then, if it tells. */
  async #send(answer: UnsentAnswer, isRepeated = false): Promise<TreatmentItem | undefined> {
    const { active } = this.services.treatmentRecords;
    const { itemId, person, treatmentId } = answer;
    const isShown = person === personShown(this.services);
    const known = isShown ? active.find(treatmentId)?.items.find(({ _id }) => _id === itemId) : undefined;
    const save = async () => {
      // The row comes first.
      await untilIdle();
      return inTurn(`treatment-answers/${itemId}`, () =>
        this.#saving.do([itemId], async () =>
          // Another window may have sent it meanwhile.
          !isRepeated || this.#unsent.has(answer) ? this.#save(answer, known) : undefined,
        ),
      );
    };
    this.#onTheirWay.add(answer.id);
    try {
      if (!isShown) return await save();
      return await active.changeOne(
        treatmentId,
        save,
        (treatment) => withItems(treatment, (item) => this.#add(item, answer)),
        (treatment, stored) =>
          stored
            ? withItems(treatment, (item) => (item._id === itemId ? withSchedule(item, stored) : item))
            : treatment,
        ({ items }) => items.some(({ _id }) => _id === itemId),
      );
    } catch (error) {
      // Refused, or the device had no room for it.
      if (!this.#unsent.has(answer) || isSignedOut(error)) throw error;
      // One for all of them: each that fails would otherwise ask for another try of all.
      clearTimeout(this.#nextTry);
      this.#nextTry = setTimeout(() => void this.sendUnsent(), MINUTE);
      return undefined;
    } finally {
      this.#onTheirWay.delete(answer.id);
    }
  }

  /** The service takes only the whole list. Another window or device may have added to it or changed the hours, so each answer
   *  joins the item as it is now; `known` stands in where the service doesn't tell it. */
  async #save(answer: UnsentAnswer, known?: TreatmentItem): Promise<TreatmentItem | undefined> {
    const { itemId, treatmentId } = answer;
    const isKept = this.#unsent.has(answer);
    const server = serverOf(answer.person, this.services);
    try {
      const rest = this.#timeToSettle(itemId);
      if (rest) await wait(rest);
      const stored = await readItem(server, answer).catch((error) => {
        if (!isDenied(error) || !known) throw error;
        return known;
      });
      const wanted = withAnswers(stored, answer);
      const dateUpdated = this.services.serviceClock.now().toISOString();
      if (isKept) this.#unsent.add({ ...answer, sent: Date.now() });
      if (wanted !== stored)
        await server.treatmentItem.updateOne(treatmentId, itemId, { pastTimes: wanted.pastTimes, dateUpdated });
      this.#unsent.remove(answer);
      return wanted;
    } catch (error) {
      if (isDenied(error)) this.#unsent.remove(answer);
      // Another window has sent it meanwhile.
      else if (isKept && !this.#unsent.has(answer)) return known && withAnswers(known, answer);
      throw error;
    }
  }

  /** A slow service may still be at what this page or another one has sent, and its list lacks what comes next. */
  #timeToSettle(itemId: string): number {
    const sent = this.#unsent.all.filter((answer) => answer.itemId === itemId).map((answer) => answer.sent ?? 0);
    const passed = Date.now() - Math.max(...sent, 0);
    // The device's clock may have been put back.
    return passed >= 0 && passed < LONGEST_WORK ? LONGEST_WORK - passed : 0;
  }
}

/** Windows of one browser take turns, unless it is too old for that; without https there are no locks either. */
async function inTurn<Result>(thing: string, work: () => Promise<Result>): Promise<Result> {
  const { locks } = navigator as { locks?: LockManager };
  return locks ? locks.request(thing, work) : work();
}

const withItems = (treatment: Treatment, change: (item: TreatmentItem) => TreatmentItem): Treatment => ({
  ...treatment,
  items: treatment.items.map(change),
});

/** The list of answers only grows, so the longer one is newer. Hours that are the same stay the same record, with all that was
 *  drawn and counted of them. */
function withSchedule(
  item: TreatmentItem,
  { pastTimes = [], recurrence, scheduledTimes }: TreatmentItem,
): TreatmentItem {
  if (item.pastTimes && item.pastTimes.length > pastTimes.length) return item;
  const isSame = isSameRecord([item.recurrence, item.scheduledTimes], [recurrence, scheduledTimes]);
  return { ...item, pastTimes, ...(!isSame && { recurrence, scheduledTimes }) };
}

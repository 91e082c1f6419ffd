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
/** milliseconds after which a request that was sent can't change anything on the service any more */
const LONGEST_WORK = REQUEST_TIMEOUT + LATEST_ARRIVAL;
/** milliseconds for which a calculation may block the page without a noticeable delay */
const PIECE = 30;

/** Open doses of the person shown, and the patient's answers about them. */
export class ReminderService extends ObservableObject<{ counted: { count: number } }> {
  /** number of open doses that are due today or were missed */
  count = 0;
  /** Doses that were taken since the reminders were opened. The list still shows them, with a check mark. */
  readonly taken = new Map<string, Dose>();
  readonly #saving = new KeyedQueue();
  readonly #unsent: UnsentAnswers;
  /** ids of answers about doses that are being sent */
  readonly #onTheirWay = new Set<string>();
  #nextTry?: ReturnType<typeof setTimeout>;
  /** Cache of `#add`: items to which an unsent answer was added. The outer key is the item without this answer. The
   *  inner key is the id of the answer. */
  readonly #added = new WeakMap<TreatmentItem, Map<string, TreatmentItem>>();

  constructor(private readonly services: Needs) {
    super();
    this.#unsent = new UnsentAnswers(services);
    // Counts the doses only when the browser is idle. When the patient marks a dose as taken, counting immediately
    // would delay the check mark that appears beside the dose.
    services.treatmentRecords.active.bind('changed', () => void untilIdle().then(() => this.updateRemindersCount()));
    calendar.onChange(() => {
      // On a new day or in another time zone, the list no longer shows the doses that were taken before the change.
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

  /** Counts the doses that are due. There may be years of answers, so the calculation is split into short pieces.
   *  Between them, the page can react to a press. */
  async updateRemindersCount(): Promise<void> {
    const { active } = this.services.treatmentRecords;
    const { items } = active;
    let start = performance.now();
    for (const treatment of items) {
      if (performance.now() - start > PIECE) {
        await wait(0);
        // If the records have changed meanwhile, another count follows, so this one stops.
        if (items !== active.items) return;
        start = performance.now();
      }
      // Fills the caches of `openDoses`, so that the count below is quick.
      openDoses([treatment], calendar.now());
    }
    this.count = dueDoses(this.dosesAt(calendar.now())).length;
    this.trigger('counted', { count: this.count });
  }

  hasTreatmentWithSchedules(treatments: readonly Treatment[] = this.services.treatmentRecords.active.items): boolean {
    return treatments.some(({ items }) => items.some(({ scheduledTimes }) => scheduledTimes?.length));
  }

  /** Reads the treatments again, because another device may have answered doses or changed a schedule. */
  async readAgain(): Promise<void> {
    await this.services.pageLife.takeNews();
    await this.services.treatmentRecords.active.refresh();
  }

  /** Marks doses of one item as taken or skipped. If the connection fails, the answer is sent again later. */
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

  /** Sends the unsent answers about doses. `ofItem`: sends only those about the item with this id. */
  async sendUnsent(ofItem?: string): Promise<void> {
    // With `ofItem`, answers that are already being sent are included, so that the caller waits for them.
    const isMeant = ({ id, itemId }: UnsentAnswer) => (ofItem ? itemId === ofItem : !this.#onTheirWay.has(id));
    for (const answer of this.#unsent.all.filter(isMeant)) {
      const sending = this.#send(answer, true).catch((error) => this.services.reports.trackError(error));
      // Normally waits until this answer is sent before it sends the next one. The exception is an answer that is held
      // back because an earlier request about the same medicine may still be on its way: the loop then goes on with the
      // answers about other medicines. With `ofItem`, the loop waits in any case, because the caller needs these
      // answers to be sent.
      if (ofItem || !this.#timeToSettle(answer.itemId)) await sending;
    }
  }

  /** Returns `item` with `answer` added. The same call always returns the same object, because the calculated doses are
   *  cached for each object. For a new object, they would be calculated again. */
  #add(item: TreatmentItem, answer: UnsentAnswer): TreatmentItem {
    if (item._id !== answer.itemId) return item;
    const added = this.#added.get(item) ?? new Map<string, TreatmentItem>();
    const next = added.get(answer.id) ?? withAnswers(item, answer);
    this.#added.set(item, added.set(answer.id, next));
    return next;
  }

  /** Sends an answer about doses. Resolves with the item as the service has stored it, or with undefined if that is
   *  unknown. */
  async #send(answer: UnsentAnswer, isRepeated = false): Promise<TreatmentItem | undefined> {
    const { active } = this.services.treatmentRecords;
    const { itemId, person, treatmentId } = answer;
    const isShown = person === personShown(this.services);
    const known = isShown ? active.find(treatmentId)?.items.find(({ _id }) => _id === itemId) : undefined;
    const save = async () => {
      // Lets the browser render the answered row first.
      await untilIdle();
      return inTurn(`treatment-answers/${itemId}`, () =>
        this.#saving.do([itemId], async () =>
          // A repeated attempt first checks that the answer is still unsent, because another window may have sent it.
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
      // The caller gets the error if a new attempt in a minute can't help. That is so if the patient is signed out, or
      // if the answer isn't in `#unsent`: the service has refused it for good, or it couldn't be stored on this device.
      if (!this.#unsent.has(answer) || isSignedOut(error)) throw error;
      // Otherwise, a new attempt starts after a minute. One timer is enough, because the attempt sends all unsent
      // answers.
      clearTimeout(this.#nextTry);
      this.#nextTry = setTimeout(() => void this.sendUnsent(), MINUTE);
      return undefined;
    } finally {
      this.#onTheirWay.delete(answer.id);
    }
  }

  /** `known`: the item as this page shows it, used if the service refuses to return the stored one. */
  async #save(answer: UnsentAnswer, known?: TreatmentItem): Promise<TreatmentItem | undefined> {
    const { itemId, treatmentId } = answer;
    const isKept = this.#unsent.has(answer);
    const server = serverOf(answer.person, this.services);
    try {
      const rest = this.#timeToSettle(itemId);
      if (rest) await wait(rest);
      // The service accepts only a whole list of answers. An outdated list would delete answers from other devices.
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
      // An answer stays in the browser's storage until the service has it, and all windows share this storage. If the
      // answer is no longer there, another window has sent it. So this error doesn't matter.
      else if (isKept && !this.#unsent.has(answer)) return known && withAnswers(known, answer);
      throw error;
    }
  }

  /** An earlier answer for the same medicine may still be on its way to the service. If it arrived after a new answer,
   *  it would overwrite the new one. Returns how many milliseconds the caller has to wait before it sends the new
   *  answer, so that this can't happen. */
  #timeToSettle(itemId: string): number {
    const sent = this.#unsent.all.filter((answer) => answer.itemId === itemId).map((answer) => answer.sent ?? 0);
    const passed = Date.now() - Math.max(...sent, 0);
    // If the device's clock was put back, `passed` is negative. Then there is no wait, because it could last for days.
    return passed >= 0 && passed < LONGEST_WORK ? LONGEST_WORK - passed : 0;
  }
}

/** Runs `work` as soon as no other window of this browser runs work for the same `thing`, and resolves with its
 *  result. */
async function inTurn<Result>(thing: string, work: () => Promise<Result>): Promise<Result> {
  const { locks } = navigator as { locks?: LockManager };
  // Old browsers and pages without https have no Web Locks.
  return locks ? locks.request(thing, work) : work();
}

const withItems = (treatment: Treatment, change: (item: TreatmentItem) => TreatmentItem): Treatment => ({
  ...treatment,
  items: treatment.items.map(change),
});

/** Returns the item with the answers and the schedule that the service has stored. */
function withSchedule(
  item: TreatmentItem,
  { pastTimes = [], recurrence, scheduledTimes }: TreatmentItem,
): TreatmentItem {
  // `pastTimes` has an entry for each dose that the patient has taken or skipped. If the service's list is shorter than
  // ours, it is outdated, and with it, doses that were already taken would be shown as open. So the service's reply is
  // ignored.
  if (item.pastTimes && item.pastTimes.length > pastTimes.length) return item;
  // Keeps the objects of an unchanged schedule, because with new ones, all doses would be calculated again.
  const isSame = isSameRecord([item.recurrence, item.scheduledTimes], [recurrence, scheduledTimes]);
  return { ...item, pastTimes, ...(!isSame && { recurrence, scheduledTimes }) };
}

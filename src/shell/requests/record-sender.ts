import { wait } from '../helpers/wait';
import type { ShellServices } from '../services';
import { isRefused, RequestError } from './request-error';

interface NewRecord<Before, Result> {
  /** What is made, as plain data. The same again is another try and not another record, so no time of the press belongs
   *  in it. */
  what: unknown;
  /** For how many milliseconds that holds, else an hour: whoever measures or says the same later means it as something new. A
   *  photo stays the same. */
  lasts?: number;
  /** A page that is gone may have sent it. */
  isRepeated?: boolean;
  /** What was there before the first try, such as the ids of the list: none of that can be the new record. After a try whose
   *  end nobody knows it isn't asked again. */
  before: () => Before | Promise<Before>;
  send: (before: Before) => Promise<Result>;
  /** The record, if the service has it by now. */
  find: (before: Before) => Promise<Result | undefined>;
}

interface NewItem<Item> extends Pick<NewRecord<never, Item>, 'what'> {
  /** The list before it. Rejects when the record doesn't go with what is there. */
  known: () => readonly Item[] | Promise<readonly Item[]>;
  send: () => Promise<Item>;
  /** the list as the service has it */
  read: () => Promise<readonly Item[]>;
  /** Whether a record that is new in it says what was sent. */
  isWanted: (item: Item) => boolean;
}

/** A record that may have arrived. */
interface OpenTry {
  before: unknown;
  time: number;
  lasts: number;
  /** Rejects when nobody may know. */
  hasArrived: () => Promise<boolean>;
}

const HOUR = 60 * 60_000;
/** A service that was too slow for an answer still does its work. */
const LATEST_ARRIVAL = 30_000;
/** Whoever has waited for an answer in vain waits so long for another one. */
const LONGEST_LOOK = 5000;
/** After a sleep the line takes a moment to come back. */
const [LOOKS, PAUSE] = [3, 1000];

/** Who may not look would never send it again. */
function unlessRefused(error: unknown): undefined {
  if (!isRefused(error)) throw error;
}

/** Nothing when the service doesn't say so soon. */
async function findSoon<Result>(find: () => Promise<Result | undefined>): Promise<Result | undefined> {
  const look = async (left: number): Promise<Result | undefined> => {
    try {
      return await find();
    } catch (error) {
      if (isRefused(error) || !left) return;
      await wait(PAUSE);
      return look(left - 1);
    }
  };
  return (await Promise.race([look(LOOKS - 1), wait(LONGEST_LOOK)])) ?? undefined;
}

/** Sends what makes a record, and makes it once. The service knows no second try: when its answer gets lost, comes from a
 *  gateway or can't be read, it may have the record all the same. So the maker looks before it sends again. */
export class RecordSender {
  readonly #running = new Map<string, Promise<unknown>>();
  readonly #open = new Map<string, OpenTry>();

  constructor(
    private readonly services: { activeProfileService: Pick<ShellServices['activeProfileService'], 'getId'> },
  ) {}

  /** For a record that joins a list, which is the usual case. */
  addToList<Item extends { _id?: string }>({ isWanted, known, read, ...record }: NewItem<Item>): Promise<Item> {
    return this.send({
      ...record,
      before: async () => new Set((await known()).map(({ _id }) => _id)),
      find: async (ids) => (await read()).find((item) => !ids.has(item._id) && isWanted(item)),
    });
  }

  /** Rejects when the record isn't there, or when nobody knows. */
  send<Before, Result>(record: NewRecord<Before, Result>): Promise<Result> {
    const person = this.services.activeProfileService.getId();
    const key = JSON.stringify([person, record.what]);
    // Who has left a slow screen and comes back to it may press again.
    const running = this.#running.get(key) as Promise<Result> | undefined;
    if (running) return running;
    const isSamePerson = () => this.services.activeProfileService.getId() === person;
    const work = this.#make(key, record, isSamePerson).finally(() => this.#running.delete(key));
    this.#running.set(key, work);
    return work;
  }

  /** Whether the service may have a record that names this one, such as the photo of a message: it must stay then. After a
   *  try whose end nobody knows the answer takes its time. */
  async mayHold(id: string): Promise<boolean> {
    for (const [key, { hasArrived, time }] of this.#open) {
      if (!key.includes(JSON.stringify(id))) continue;
      await wait(time + LATEST_ARRIVAL - Date.now());
      if (await hasArrived().catch(() => true)) return true;
    }
    return false;
  }

  async #make<Before, Result>(
    key: string,
    { find, lasts = HOUR, send, ...record }: NewRecord<Before, Result>,
    isSamePerson: () => boolean,
  ): Promise<Result> {
    const earlier = this.#earlierTry(key);
    const before = earlier ? (earlier.before as Before) : await record.before();
    const arrived = earlier || record.isRepeated ? await find(before).catch(unlessRefused) : undefined;
    // It would be made among the records of whoever is shown now.
    if (!arrived && !isSamePerson()) throw RequestError.of({ status: 0, isTimeout: true });
    try {
      const result = arrived ?? (await send(before));
      this.#open.delete(key);
      return result;
    } catch (error) {
      if (isRefused(error)) throw error;
      const hasArrived = async () => !isSamePerson() || (await find(before)) !== undefined;
      this.#open.set(key, { before, time: Date.now(), lasts, hasArrived });
      // Another person's records say nothing.
      const late = isSamePerson() ? await findSoon(() => find(before)) : undefined;
      if (late === undefined) throw error;
      this.#open.delete(key);
      return late;
    }
  }

  #earlierTry(key: string): OpenTry | undefined {
    const known = this.#open.get(key);
    return known && Date.now() - known.time < known.lasts ? known : undefined;
  }
}

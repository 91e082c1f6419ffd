import { wait } from '../helpers/wait';
import { isSameRecord } from '../storage/is-same-record';
import { EarlierTry } from './earlier-try';
import { KeyedQueue } from './keyed-queue';
import { isDenied, isRefused, LATEST_ARRIVAL } from './request-error';

interface NewRecord<Before, Result> {
  /** Content of the new record, and the person to whom it belongs. If a second attempt has the same `what`, it counts
   *  as a retry for the same record. So leave out the present time, which would be different at each attempt. */
  what: unknown;
  /** Id of what the record belongs to, such as the condition of a note. Two records with the same `about` are sent one
   *  after the other. */
  about?: string;
  /** The form that creates the record. If an attempt fails and the user then corrects the entries in this form, the
   *  next attempt is still about the same record. */
  form?: object;
  /** Milliseconds for which a failed attempt is remembered, to recognise a retry. Default: an hour. */
  lasts?: number;
  /** true if the record may already have been sent by a page that was closed since */
  isRepeated?: boolean;
  /** Returns what exists before the first attempt, such as the ids in a list, so that `find` can ignore it. */
  before: () => Before | Promise<Before>;
  send: (before: Before) => Promise<Result>;
  /** Looks for the record on the service, in case an earlier attempt has stored it. Ignores the ids in `given`, because
   *  they belong to other requests. Resolves with undefined if it isn't certain that a record is the right one. */
  find: (before: Before, given: ReadonlySet<string>) => Promise<Result | undefined>;
  /** Those values of the record that `correct` can't change. The service may already have the record from an earlier
   *  attempt. If these values were different in that attempt, `RecordSender.send` rejects with an `EarlierTry`. */
  fixed?: unknown;
  /** Updates `arrived`, the record of an earlier attempt. Resolves with undefined if it can't be changed any more. */
  correct?: (arrived: Result) => Promise<Result | undefined>;
}

/** Change of something that exists already, such as the user's language. */
interface Change<Result> extends Pick<NewRecord<void, Result>, 'send'> {
  about: string;
  /** the changed fields with their new values, such as `{ language: 'de' }` */
  what: object;
  /** Resolves with the result if the service has the new value already, otherwise with undefined. */
  find: () => Promise<Result | undefined>;
}

export interface NewItem<Item> extends Pick<NewRecord<never, Item>, 'about' | 'correct' | 'fixed' | 'form' | 'what'> {
  /** Returns the list as it is before the new record is sent. If `known` rejects, the record isn't sent. */
  known: () => readonly Item[] | Promise<readonly Item[]>;
  send: () => Promise<Item>;
  /** reads the list from the service */
  read: () => Promise<readonly Item[]>;
  /** Used after a failed request, to find out whether the service has stored the record nevertheless. The list is read
   *  again, and this function is called for the items that weren't in it before. Returns whether the item has the
   *  values that were sent. */
  isWanted: (item: Item) => boolean | Promise<boolean>;
}

/** Used to find out whether an earlier attempt to send a new record has stored it, although the request failed. `find`
 *  rejects if the service doesn't allow the search or can't be reached. */
interface Look {
  key: string;
  /** `NewRecord.fixed` in the earlier attempt */
  fixed: unknown;
  find: () => Promise<unknown>;
}

interface Arrival<Result> {
  fixed: unknown;
  record: Result;
}

/** Attempt with an unknown result: its record may have arrived. */
interface OpenTry {
  key: string;
  form?: object;
  before: unknown;
  time: number;
  lasts: number;
  looks: Look[];
}

const HOUR = 60 * 60_000;
/** If sending a record fails, the service may have stored it nevertheless, so the record is searched for before the
 *  user sees an error. This is the longest time for that search, in milliseconds. It is short, because the user has
 *  already waited for the failed request. */
const LONGEST_LOOK = 5000;
/** Number of attempts to search, and milliseconds between them. One attempt isn't enough, because a device that wakes
 *  up needs a moment to connect. */
const [LOOKS, PAUSE] = [3, 1000];

/** Handles the error of a search for a record. Throws the error, unless the service has denied the search. In that
 *  case, returns undefined, as if the record hadn't been found, and the record is sent again. */
function unlessDenied(error: unknown): undefined {
  if (!isDenied(error)) throw error;
}

async function findAny<Result>(looks: Look[]): Promise<Arrival<Result> | undefined> {
  for (const { find, fixed } of looks) {
    const record = (await find()) as Result | undefined;
    if (record !== undefined) return { fixed, record };
  }
}

/** Searches for the record, and tries again if the service can't be reached. Resolves with undefined if the record
 *  isn't found, or not in time. */
async function findSoon<Result>(looks: Look[]): Promise<Arrival<Result> | undefined> {
  const look = async (left: number): Promise<Arrival<Result> | undefined> => {
    try {
      return await findAny(looks);
    } catch (error) {
      if (isDenied(error) || !left) return;
      await wait(PAUSE);
      return look(left - 1);
    }
  };
  return (await Promise.race([look(LOOKS - 1), wait(LONGEST_LOOK)])) ?? undefined;
}

/** Creates records idempotently: before a record is sent again, the sender looks for it on the service. */
export class RecordSender {
  /** Requests that are running. New records are found by their content as JSON, and changes by their `about`, a text
   *  that names what is changed. The field `key` is always the content as JSON. */
  readonly #running = new Map<string, { key: string; work: Promise<unknown> }>();
  readonly #inOrder = new KeyedQueue();
  readonly #open = new Set<OpenTry>();
  /** Ids of records that are known to be saved. If the reply to a new record is lost, the sender looks in the service's
   *  list for a record with the same content, to find out whether it was saved. It skips these ids there, because they
   *  belong to other records, which may have the same content. */
  readonly #given = new Set<string>();

  /** Sends a record that is added to a list, which is the usual case. */
  addToList<Item extends { _id?: string }>({ isWanted, known, read, ...record }: NewItem<Item>): Promise<Item> {
    return this.send({
      ...record,
      before: async () => new Set((await known()).map(({ _id }) => _id)),
      find: async (ids, given) => {
        const added = (await read()).filter(({ _id }) => !ids.has(_id) && !given.has(_id!));
        for (const item of added) if (await isWanted(item)) return item;
      },
    });
  }

  /** Sends a new record to the service, unless an earlier attempt has already saved the record there. */
  send<Before, Result>(record: NewRecord<Before, Result>): Promise<Result> {
    return this.#sendOnce(record, JSON.stringify(record.what));
  }

  /** Sends a change of something that exists already. Changes of the same thing are sent one after the other, so the
   *  user's last choice wins. */
  change<Result>({ about, what, ...change }: Change<Result>): Promise<Result> {
    return this.#sendOnce({ ...change, about, what: [about, what], before: () => {} }, about);
  }

  /** Resolves with whether a request that seemed to fail may still have stored a record that contains this id, for
   *  example a message that contains the photo with this id. */
  async mayHold(id: string): Promise<boolean> {
    for (const { looks, time } of this.#open) {
      if (!looks.some(({ key }) => key.includes(JSON.stringify(id)))) continue;
      // Waits, because the service may still be storing a record whose request has failed.
      await wait(time + LATEST_ARRIVAL - Date.now());
      if (await findAny(looks).catch(() => true)) return true;
    }
    return false;
  }

  #sendOnce<Before, Result>(record: NewRecord<Before, Result>, place: string): Promise<Result> {
    const key = JSON.stringify(record.what);
    // While a request is running, a second press gets the same result.
    const running = this.#running.get(place);
    if (running?.key === key) return running.work as Promise<Result>;
    const things = [key, record.form, record.about].filter((thing) => thing !== undefined);
    const work = this.#inOrder
      .do(things, () => this.#make(key, record))
      .finally(() => {
        if (this.#running.get(place)?.work === work) this.#running.delete(place);
      });
    // A newer change takes the place of an older one with the same `about`.
    this.#running.set(place, { key, work });
    return work;
  }

  async #make<Before, Result>(key: string, record: NewRecord<Before, Result>): Promise<Result> {
    const { correct = async (arrived) => arrived, fixed, form, lasts = HOUR, send } = record;
    const earlier = this.#earlierTry(key, form);
    const before = (earlier?.before as Before | undefined) ?? (await record.before());
    const own: Look = { key, fixed, find: () => record.find(before, this.#given) };
    const sent = earlier?.looks ?? (record.isRepeated ? [own] : []);
    const looks = sent.map((one) => (one.key === key ? { ...own, fixed: one.fixed } : one));
    let arrival = await findAny<Result>(looks).catch(unlessDenied);
    // The earlier attempt, if it needn't be remembered any more: its record was found, or this attempt replaces it,
    // because it sends the same form. `earlier` can also come from another form. It then stays in `#open` until its
    // record is found, because the patient may send that form again.
    const ended = arrival || earlier?.form === form ? earlier : undefined;
    let result: Result | undefined;
    try {
      result = await (arrival ? correct(arrival.record) : send(before));
    } catch (error) {
      // If the service has refused the record, it wasn't stored. After any other error, the service may have stored it
      // all the same, so `findSoon` looks for it below.
      if (isRefused(error)) throw error;
      this.#open.delete(ended!);
      // The patient may have changed the entries between two attempts. So `findSoon` has to look for every version that
      // was sent without a clear reply. The newest version comes first in `tried`, because `findSoon` returns the first
      // one that it finds.
      const tried = [{ ...own, fixed: arrival ? arrival.fixed : fixed }, ...looks.filter((one) => one.key !== key)];
      const open = { key, form, before, time: Date.now(), lasts, looks: tried };
      this.#open.add(open);
      arrival = await findSoon(tried);
      if (!arrival) throw error;
      result = await correct(arrival.record);
      this.#open.delete(open);
    }
    this.#open.delete(ended!);
    const made = (result === undefined ? arrival?.record : result) as Result;
    // A reply can be empty, or a list of records.
    for (const one of [made].flat() as ({ _id?: string } | undefined)[]) if (one?._id) this.#given.add(one._id);
    if (arrival && (result === undefined || !isSameRecord(arrival.fixed, fixed))) throw new EarlierTry(made);
    return made;
  }

  #earlierTry(key: string, form?: object): OpenTry | undefined {
    const tries = [...this.#open].filter(({ lasts, time }) => Date.now() - time < lasts);
    return tries.find((one) => form && one.form === form) ?? tries.find((one) => one.key === key);
  }
}

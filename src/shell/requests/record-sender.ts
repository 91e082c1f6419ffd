import { wait } from '../helpers/wait';
import { isSameRecord } from '../storage/is-same-record';
import { EarlierTry } from './earlier-try';
import { InOrder } from './in-order';
import { isDenied, isRefused, LATEST_ARRIVAL } from './request-error';

interface NewRecord<Before, Result> {
  /** What is made, and for whom, as plain data. The same again is another try and not another record, so no time of the press
   *  belongs in it. */
  what: unknown;
  /** The id of what it is about, such as the illness of a note: of two the second waits for the first, whatever they say. */
  about?: string;
  /** The form that makes it: what it says after a correction is still the same record. */
  form?: object;
  /** For how many milliseconds that holds, else an hour: whoever measures or says the same later means it as something new. A
   *  photo stays the same. */
  lasts?: number;
  /** A page that is gone may have sent it. */
  isRepeated?: boolean;
  /** What was there before the first try, such as the ids of the list: none of that can be the new record. After a try whose
   *  end nobody knows it isn't asked again. */
  before: () => Before | Promise<Before>;
  send: (before: Before) => Promise<Result>;
  /** The record, if the service has it by now. `given`: ids that were the answer to others. Two of a kind may be under way, so
   *  all that tells them apart is compared; in doubt there is none, and it is sent again. */
  find: (before: Before, given: ReadonlySet<string>) => Promise<Result | undefined>;
  /** What the service can't change in it once it is there. If another try has arrived that said something else, the sender
   *  rejects with an `EarlierTry`. */
  fixed?: unknown;
  /** Takes the record of a try that has arrived without a clear answer, and makes it say all else that is meant by now, also what
   *  seems to be there: an earlier correction may have got lost. Answers nothing when that is no longer possible. */
  correct?: (arrived: Result) => Promise<Result | undefined>;
}

/** A change of what is there already, by a request of its own. */
interface Change<Result> extends Pick<NewRecord<void, Result>, 'send'> {
  about: string;
  /** Named, as in `{ isMuted }`: the same thing may be pinned as well, and a bare `true` would be taken for that. */
  what: object;
  /** Nothing as long as the service doesn't say what was chosen. */
  find: () => Promise<Result | undefined>;
}

export interface NewItem<Item> extends Pick<NewRecord<never, Item>, 'about' | 'correct' | 'fixed' | 'form' | 'what'> {
  /** The list before it. Rejects when the record doesn't go with what is there. */
  known: () => readonly Item[] | Promise<readonly Item[]>;
  send: () => Promise<Item>;
  /** the list as the service has it */
  read: () => Promise<readonly Item[]>;
  /** Whether a record that is new in it says what was sent. */
  isWanted: (item: Item) => boolean | Promise<boolean>;
}

/** Finds what one text has made, and rejects when nobody may know. */
interface Look {
  key: string;
  /** what was sent */
  fixed: unknown;
  find: () => Promise<unknown>;
}

interface Arrival<Result> {
  fixed: unknown;
  record: Result;
}

/** A record that may have arrived. */
interface OpenTry {
  key: string;
  form?: object;
  before: unknown;
  time: number;
  lasts: number;
  looks: Look[];
}

const HOUR = 60 * 60_000;
/** Whoever has waited for an answer in vain waits so long for another one. */
const LONGEST_LOOK = 5000;
/** After a sleep the line takes a moment to come back. */
const [LOOKS, PAUSE] = [3, 1000];

/** Who may not look would never send it again. */
function unlessDenied(error: unknown): undefined {
  if (!isDenied(error)) throw error;
}

async function findAny<Result>(looks: Look[]): Promise<Arrival<Result> | undefined> {
  for (const { find, fixed } of looks) {
    const record = (await find()) as Result | undefined;
    if (record !== undefined) return { fixed, record };
  }
}

/** Nothing when the service doesn't say so soon. */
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

/** Sends what makes a record, and makes it once. The service knows no second try: when its answer gets lost, comes from a
 *  gateway or can't be read, it may have the record all the same. So the maker looks before it sends again. */
export class RecordSender {
  /** by what is made, or by the thing that is changed */
  readonly #running = new Map<string, { key: string; work: Promise<unknown> }>();
  readonly #inOrder = new InOrder();
  readonly #open = new Set<OpenTry>();
  /** What one try was answered can't be what another one looks for. */
  readonly #given = new Set<string>();

  /** For a record that joins a list, which is the usual case. */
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

  /** Rejects when the record isn't there, or when nobody knows. */
  send<Before, Result>(record: NewRecord<Before, Result>): Promise<Result> {
    return this.#sendOnce(record, JSON.stringify(record.what));
  }

  /** The last choice counts, however late the one before it arrives. */
  change<Result>({ about, what, ...change }: Change<Result>): Promise<Result> {
    return this.#sendOnce({ ...change, about, what: [about, what], before: () => {} }, about);
  }

  /** Whether the service may have a record that names this one, such as the photo of a message: it must stay then. After a
   *  try whose end nobody knows the answer takes its time. */
  async mayHold(id: string): Promise<boolean> {
    for (const { looks, time } of this.#open) {
      if (!looks.some(({ key }) => key.includes(JSON.stringify(id)))) continue;
      await wait(time + LATEST_ARRIVAL - Date.now());
      if (await findAny(looks).catch(() => true)) return true;
    }
    return false;
  }

  #sendOnce<Before, Result>(record: NewRecord<Before, Result>, place: string): Promise<Result> {
    const key = JSON.stringify(record.what);
    // Who has left a slow screen and comes back to it may press again.
    const running = this.#running.get(place);
    if (running?.key === key) return running.work as Promise<Result>;
    const things = [key, record.form, record.about].filter((thing) => thing !== undefined);
    const work = this.#inOrder
      .do(things, () => this.#make(key, record))
      .finally(() => {
        if (this.#running.get(place)?.work === work) this.#running.delete(place);
      });
    this.#running.set(place, { key, work });
    return work;
  }

  async #make<Before, Result>(key: string, record: NewRecord<Before, Result>): Promise<Result> {
    const { correct = async (arrived) => arrived, fixed, form, lasts = HOUR, send } = record;
    const earlier = this.#earlierTry(key, form);
    const before = (earlier?.before as Before | undefined) ?? (await record.before());
    const own: Look = { key, fixed, find: () => record.find(before, this.#given) };
    // Only what was sent can have arrived. The newest is looked for first: an older one may be another form's.
    const sent = earlier?.looks ?? (record.isRepeated ? [own] : []);
    const looks = sent.map((one) => (one.key === key ? { ...own, fixed: one.fixed } : one));
    let arrival = await findAny<Result>(looks).catch(unlessDenied);
    // Another form's record that isn't this one may still be looked for.
    const ended = arrival || earlier?.form === form ? earlier : undefined;
    let result: Result | undefined;
    try {
      result = await (arrival ? correct(arrival.record) : send(before));
    } catch (error) {
      if (isRefused(error)) throw error;
      this.#open.delete(ended!);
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
    // Some answers are empty.
    for (const one of [made].flat() as ({ _id?: string } | undefined)[]) if (one?._id) this.#given.add(one._id);
    if (arrival && (result === undefined || !isSameRecord(arrival.fixed, fixed))) throw new EarlierTry(made);
    return made;
  }

  #earlierTry(key: string, form?: object): OpenTry | undefined {
    const tries = [...this.#open].filter(({ lasts, time }) => Date.now() - time < lasts);
    return tries.find((one) => form && one.form === form) ?? tries.find((one) => one.key === key);
  }
}

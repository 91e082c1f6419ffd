import { markRaw } from 'vue';
import { ObservableObject } from '../../toolkit';
import { getDecodedValue, getEncodedValue } from '../helpers/character-references';
import { untilAtRest } from '../helpers/later';
import { goneElsewhere } from '../lifecycle/gone-elsewhere';
import { asOffline, isDenied, offlineError, unreadText } from '../requests/request-error';
import type { RestServices } from '../requests/rest-service';
import type { ShellServices } from '../services';
import { isHidden } from '../user/is-hidden';
import { isSameRecord } from './is-same-record';

interface Entity {
  _id: string;
}

export interface RecordKind<Item> {
  /** The list's name in `dates` of the user data, and of its copy on the device. Without one there is no copy, such as of
   *  what a search has found. */
  key?: string;
  /** Another collection that has these records, too: each change makes its copy on the device old. */
  partOf?: string;
  /** Reads it as the service has it. Left out for a list that loads with the start. */
  read?(server: RestServices): Promise<Item[]>;
  /** Applies `change` to each text that the service stores with character references, such as names. */
  mapTexts?(item: Item, change: (text: string) => string): Item;
  /** A long list comes by pages. */
  page?: { size: number; read(skip: number): Promise<Item[]> };
}

type Items<Item> = readonly Item[];

interface Change<Item, Reply> {
  /** The list as it will be. It is applied again to whatever list arrives before the answer: find records by their id. */
  show?(items: Items<Item>): Items<Item>;
  /** `server`: that of the person whose records these are, whoever is shown by now */
  send(server: RestServices): Promise<Reply>;
  /** adds what only the service's answer tells */
  accept?(items: Items<Item>, reply: Reply): Items<Item>;
  /** Whether the list still has what is changed. */
  isThere?(items: Items<Item>): boolean;
}

interface Edit<Item> {
  apply(items: Items<Item>): Items<Item>;
  isAnswered: boolean;
}

/** What is known of one person. A change that was begun for them stays theirs, also while somebody else is shown. */
interface Known<Item> {
  readonly server: RestServices;
  confirmed: Items<Item>;
  /** when the service had them */
  date: Date | null;
  isRead: boolean;
  problem: string;
  hasMore: boolean;
  /** The ids that reads have brought of a list by pages. A record that has come otherwise may stand further back on the
   *  service. */
  paged: Set<string>;
  /** the oldest first; each stays until all before it are answered and no read is on its way, which might lack it */
  edits: Edit<Item>[];
  reads: number;
  source?: Promise<Item[]>;
  reading?: Promise<void>;
}

const same = <Value>(value: Value): Value => value;

export type RecordNeeds = Pick<
  ShellServices,
  'activeProfileService' | 'appState' | 'cacheService' | 'pageLife' | 'serviceHooks' | 'server' | 'site' | 'user'
>;

/** The records of one kind that belong to the person shown: the service's, with the changes that are on their way.
 *  - When somebody else is chosen they are gone at once, and what comes late for the one before is not shown.
 *  - A change is shown at once and taken back whole when it is refused, whatever has happened since.
 *  - Texts are plain here; the copy on the device keeps them as the service sent them.
 *  - They follow the service by themselves: at each return, and after a lost connection. */
export class PersonRecords<Item extends Entity> extends ObservableObject<{
  /** a further page, as the service has stored it, before it is in the list */
  arriving: { page: Item[] };
  changed: object;
  read: object;
  unread: object;
}> {
  /** Never changed, only replaced: whoever keeps one keeps what it was. */
  items: Items<Item> = markRaw([]);
  /** False until the first answer, which may be the device's copy. */
  isRead = false;
  /** Why the latest read failed: what is here is old then, or nothing at all. */
  problem = '';
  /** Nothing was read so far, and the device has no copy: what is here came by itself, and there may be more. */
  isIncomplete = false;
  /** The service has further pages. */
  hasMore = false;
  readonly #people = new Map<string, Known<Item>>();
  #known: Known<Item>;
  /** the service's own form of each record */
  readonly #stored = new WeakMap<Item, Item>();
  readonly #ends: (() => void)[];
  #isKeeping = false;

  constructor(
    private readonly services: RecordNeeds,
    private readonly kind: RecordKind<Item>,
  ) {
    super();
    this.#known = this.#of();
    const follow = () => {
      const before = this.#known;
      this.#known = this.#of();
      this.#settle(before);
      this.#draw();
      void this.refresh();
    };
    this.#ends = [
      services.activeProfileService.bind('activeProfileChanged', follow),
      services.appState.bind('running', () => void this.refresh()),
    ];
  }

  get isUnread(): boolean {
    return Boolean(this.problem);
  }

  /** For a list that doesn't last as long as the page. */
  dispose(): void {
    for (const end of this.#ends) end();
  }

  /** `server`: of another person, whose change is still on its way */
  find(id: string, server = this.#known.server): Item | undefined {
    const known = this.#of(server);
    return (known === this.#known ? this.items : known.confirmed).find(({ _id }) => _id === id);
  }

  /** Takes what is new. Never rejects, and costs no request while nothing has changed on the service. */
  async refresh(): Promise<Items<Item>> {
    const known = this.#known;
    await this.#read(known);
    return known === this.#known ? this.items : this.refresh();
  }

  /** Rejects with what the user may read, and nothing has changed then. */
  async change<Reply>(
    { show = same, send, accept = same, isThere }: Change<Item, Reply>,
    known = this.#known,
  ): Promise<Reply> {
    if (!this.services.site.isOnLine()) throw offlineError();
    const edit: Edit<Item> = { apply: show, isAnswered: false };
    known.edits.push(edit);
    this.#draw();
    try {
      const reply = await send(known.server);
      edit.apply = (items) => accept(show(items), reply);
      edit.isAnswered = true;
      this.#settle(known);
      return reply;
    } catch (error) {
      known.edits.splice(known.edits.indexOf(edit), 1);
      this.#settle(known);
      this.#draw();
      const hasIt = async () => {
        const items = await this.refresh();
        // Of somebody else, and of a list that can't be read, nobody knows.
        return !isThere || known !== this.#known || this.isUnread || isThere(items);
      };
      throw (await goneElsewhere(error, hasIt, this.services)) ?? asOffline(error);
    } finally {
      if (this.kind.partOf) this.services.cacheService.outdate(this.kind.partOf);
      this.#draw();
    }
  }

  /** Changes one record, or the part of it that `hasPart` finds, for its own person. `show` answers it as it will be, or nothing
   *  to remove it. */
  changeOne<Reply>(
    id: string,
    send: Change<Item, Reply>['send'],
    show?: (item: Item) => Item | undefined,
    accept?: (item: Item, reply: Reply) => Item,
    hasPart: (item: Item) => boolean = () => true,
  ): Promise<Reply> {
    const change = {
      show: show && ((items: Items<Item>) => replace(items, id, show)),
      send,
      accept: accept && ((items: Items<Item>, reply: Reply) => replace(items, id, (item) => accept(item, reply))),
      isThere: (items: Items<Item>) => items.some((item) => item._id === id && hasPart(item)),
    };
    const hasIt = ({ confirmed }: Known<Item>) => confirmed.some(({ _id }) => _id === id);
    return this.change(change, hasIt(this.#known) ? this.#known : [...this.#people.values()].find(hasIt));
  }

  /** The new record appears with the service's answer. */
  add(send: Change<Item, Item>['send']): Promise<Item> {
    return this.change({
      send: async (server) => this.decode(await send(server)),
      // A read may have brought it already.
      accept: (items, added) => [...items.filter(({ _id }) => _id !== added._id), added],
    });
  }

  remove(id: string, send: Change<Item, unknown>['send']): Promise<unknown> {
    return this.changeOne(id, send, () => undefined);
  }

  /** What the service has answered to somebody else. `server`: that of the person whose records these are. */
  takeChange(change: Edit<Item>['apply'], server = this.#known.server): void {
    const known = this.#of(server);
    known.edits.push({ apply: change, isAnswered: true });
    this.#settle(known);
    this.#draw();
  }

  /** A record that came on another way, in the form of these. */
  decode(stored: Item): Item {
    const item = this.kind.mapTexts?.(stored, getDecodedValue) ?? stored;
    this.#stored.set(item, stored);
    return item;
  }

  /** The records of a person as `read` brings them now, with the changes that are still on their way there. Who may not look
   *  goes by those that are here. */
  async readNow(server: RestServices, read: (server: RestServices) => Promise<Items<Item>>): Promise<Items<Item>> {
    const known = this.#of(server);
    const stored = await read(server).catch((error) => (isDenied(error) ? undefined : Promise.reject(error)));
    const items = stored?.map((item) => this.decode(item)) ?? known.confirmed;
    return known.edits.reduce<Items<Item>>((list, edit) => edit.apply(list), items);
  }

  /** Adds the next page. Rejects with what the user may read; it can be tried again then. */
  async readMore(): Promise<void> {
    const known = this.#known;
    // What is being removed may be gone on the service: rather read a record twice than none.
    const skip = known.confirmed.filter(({ _id }) => known.paged.has(_id)).length - known.edits.length;
    const page = await this.kind.page!.read(Math.max(0, skip)).catch((error) => Promise.reject(asOffline(error)));
    if (known === this.#known) this.trigger('arriving', { page });
    this.#addPage(known, page);
    this.#draw();
  }

  async #read(known: Known<Item>): Promise<void> {
    if (known.problem && !known.reads) this.#loadAgain(known);
    const source = this.#source(known);
    if (!source) return;
    if (source !== known.source) {
      known.source = source;
      known.reading = this.#take(known, source);
    }
    await known.reading;
  }

  async #take(known: Known<Item>, source: Promise<Item[]>): Promise<void> {
    known.reads++;
    let problem = '';
    const pages = await this.#readPages(source, known.paged.size).catch((error) => {
      problem = unreadText(error);
    });
    known.reads--;
    // A newer read has begun, or somebody else is shown.
    if (known.source !== source) return known.reading;
    if (known !== this.#known) return;
    const { key } = this.kind;
    known.problem = problem || (key ? this.services.cacheService.problemOf(key) : '');
    // Offline, what was loaded stays.
    if (pages && !(known.isRead && known.problem)) {
      const before = new Map(known.confirmed.map((item) => [item._id, item]));
      known.confirmed = [];
      known.date = this.services.cacheService.dateOfRead(pages[0]!);
      known.paged.clear();
      for (const page of pages) this.#addPage(known, page, before);
    }
    known.isRead = true;
    this.#settle(known);
    this.#draw();
    this.trigger(known.problem ? 'unread' : 'read', {});
  }

  /** The list stays as long as it was: `count` of its records had been read. What a bad line keeps back the user can load
   *  again. */
  async #readPages(source: Promise<Item[]>, count: number): Promise<Item[][]> {
    const { page } = this.kind;
    const pages = [await source];
    if (!page) return pages;
    for (let skip = page.size; skip < count && pages.at(-1)!.length >= page.size; skip += page.size) {
      const next = await page.read(skip).catch(() => undefined);
      if (!next) break;
      pages.push(next);
    }
    return pages;
  }

  /** What hasn't changed stays the same record, with all that was drawn and counted of it. */
  #addPage(known: Known<Item>, page: Item[], before?: ReadonlyMap<string, Item>): void {
    const items = page.map((stored) => {
      const item = before?.get(stored._id);
      return item && isSameRecord(this.#stored.get(item), stored) ? item : this.decode(stored);
    });
    const ids = new Set(items.map(({ _id }) => _id));
    known.confirmed = [...known.confirmed.filter(({ _id }) => !ids.has(_id)), ...items];
    if (!this.kind.page) return;
    for (const id of ids) known.paged.add(id);
    known.hasMore = page.length >= this.kind.page.size;
  }

  /** A list of the start is read only once by itself. */
  #loadAgain({ source }: Known<Item>): void {
    const { serviceHooks, user } = this.services;
    const { key, read } = this.kind;
    if (!read && key && user.data?.[key] === source) serviceHooks.preloadData?.(key, '');
  }

  #source({ date, source }: Known<Item>): Promise<Item[]> | undefined {
    const { activeProfileService, cacheService, server, user } = this.services;
    const { key, read } = this.kind;
    if (!read) return user.data?.[key!] as Promise<Item[]> | undefined;
    if (isHidden(user, 'records')) return Promise.resolve([]);
    // The service dates only the lists of the account holder.
    if (key && activeProfileService.isMainProfileActive() && cacheService.isObjectValidSafe(key, date)) return source;
    const load = () => read(server);
    return key ? cacheService.getInitialData(key, load, []) : load();
  }

  /** What the service has answered belongs to the list, and to the copy on the device. The copy keeps the date of its
   *  read: another device may have changed something in between, which the next read brings. Of somebody who isn't shown,
   *  and of a list that nobody has read, that is a read which has not begun yet. */
  #settle(known: Known<Item>): void {
    const isShown = known === this.#known;
    if ((isShown && known.reads) || !known.edits[0]?.isAnswered) return;
    while (known.edits[0]?.isAnswered) known.confirmed = known.edits.shift()!.apply(known.confirmed);
    if (isShown && known.isRead) void this.#keep(known);
    else if (this.kind.key) this.services.cacheService.outdate(this.kind.key);
  }

  /** Years of records take longer to write than a frame. Of several changes in quick succession the last one writes; a page
   *  that closes before reads them anew. */
  async #keep(known: Known<Item>): Promise<void> {
    const { key, page } = this.kind;
    const { cacheService } = this.services;
    if (!key || known.problem || this.#isKeeping) return;
    if (page) {
      // Its copy is the first page as the service has it.
      cacheService.invalidate(key);
      return;
    }
    this.#isKeeping = true;
    await untilAtRest();
    this.#isKeeping = false;
    if (known === this.#known) await cacheService.restoreToCache(key, known.confirmed.map(this.#encode), known.date);
    else cacheService.outdate(key);
  }

  #draw(): void {
    const { confirmed, date, edits, hasMore, isRead, problem } = this.#known;
    Object.assign(this, { hasMore, isIncomplete: Boolean(problem) && !date, isRead, problem });
    this.items = markRaw(edits.reduce<Items<Item>>((items, edit) => edit.apply(items), confirmed).slice());
    this.trigger('changed', {});
  }

  #of(server = this.services.server): Known<Item> {
    const known = this.#people.get(server.person) ?? {
      server,
      confirmed: [],
      date: null,
      isRead: false,
      problem: '',
      hasMore: false,
      paged: new Set(),
      edits: [],
      reads: 0,
    };
    this.#people.set(server.person, known);
    return known;
  }

  readonly #encode = (item: Item): Item =>
    this.#stored.get(item) ?? this.kind.mapTexts?.(item, getEncodedValue) ?? item;
}

function replace<Item extends Entity>(
  items: Items<Item>,
  id: string,
  change: (item: Item) => Item | undefined,
): Item[] {
  return items.flatMap((item) => (item._id === id ? (change(item) ?? []) : [item]));
}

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
  /** Name of the list in `user.dates` and in the cache. Lists without a name aren't cached, such as search results. */
  key?: string;
  /** Name of another collection that contains these records as well. After each change, the cached copy of that other
   *  collection is marked as out of date. */
  partOf?: string;
  /** Reads the list from the service. Missing for lists that `PreloadedLists` loads at the start. */
  read?(server: RestServices): Promise<Item[]>;
  /** Applies `change` to each text that the service stores with character references such as "&amp;". */
  mapTexts?(item: Item, change: (text: string) => string): Item;
  /** pagination, for long lists */
  page?: { size: number; read(skip: number): Promise<Item[]> };
}

type Items<Item> = readonly Item[];

interface Change<Item, Reply> {
  /** Returns the list as it will be after the change. `items` may have been loaded again since the change was made, so
   *  an implementation must look for its record by id, and not by index or by comparing objects. */
  show?(items: Items<Item>): Items<Item>;
  /** Sends the change to the server. `server` sends requests for the person to whom these records belong. The user may
   *  have switched to another person in the meantime, so use `server` and not the services of the person shown. */
  send(server: RestServices): Promise<Reply>;
  /** Adds to the list what only the service's reply contains, such as an id. Returns the new list. */
  accept?(items: Items<Item>, reply: Reply): Items<Item>;
  /** Returns whether the list still contains what is being changed. */
  isThere?(items: Items<Item>): boolean;
}

interface Edit<Item> {
  apply(items: Items<Item>): Items<Item>;
  isAnswered: boolean;
}

/** Records of one person, with the changes that are being sent. The changes stay here even if another person is
 *  shown. */
interface Known<Item> {
  readonly server: RestServices;
  confirmed: Items<Item>;
  /** Time of the latest change that the list contains. If `user.dates` has a later time, the list is out of date. */
  date: Date | null;
  isRead: boolean;
  problem: string;
  hasMore: boolean;
  /** Ids of the records that came with a page. The next page begins after these records. */
  paged: Set<string>;
  /** Changes that `confirmed` doesn't contain yet, the oldest first. */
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

/** Health records of one kind that belong to the person shown, with changes that are still being sent. */
export class PersonRecords<Item extends Entity> extends ObservableObject<{
  /** raised before a further page is added to the list; `page` has the records as the service sent them */
  arriving: { page: Item[] };
  changed: object;
  read: object;
  unread: object;
}> {
  /** Records that are shown. This array is never changed, only replaced, so a reference to an old list stays as it
   *  was. */
  items: Items<Item> = markRaw([]);
  /** False until the first attempt to read the list of the person shown has ended. */
  isRead = false;
  /** Text for the user if the last read failed. The list is then old or incomplete. */
  problem = '';
  /** True if the last read has failed and there is no older list to show. For lists that aren't cached, true after each
   *  failed read. */
  isIncomplete = false;
  /** True if the service has further pages. */
  hasMore = false;
  readonly #people = new Map<string, Known<Item>>();
  #known: Known<Item>;
  /** For each record that the service has sent, the original. Its texts still contain HTML entities such as "&amp;",
   *  which are decoded in the list's records. Records that were changed on this page may be missing here. */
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

  /** Removes the event listeners of this list. Call this if the list is used for a shorter time than the page. */
  dispose(): void {
    for (const end of this.#ends) end();
  }

  /** Returns the record with this id. Searches the records of the person to whom `server` belongs, by default the
   *  person shown. Another person's record is returned without changes that are still being sent. */
  find(id: string, server = this.#known.server): Item | undefined {
    const known = this.#of(server);
    return (known === this.#known ? this.items : known.confirmed).find(({ _id }) => _id === id);
  }

  /** Reads the list again if it has changed on the service, and resolves with the list. Never rejects. */
  async refresh(): Promise<Items<Item>> {
    const known = this.#known;
    await this.#read(known);
    return known === this.#known ? this.items : this.refresh();
  }

  /** Optimistic update with rollback. If sending fails, rejects with an error that can be shown to the user. */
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
        // If another person is shown, or if the list can't be read, it is unknown whether the record still exists. The
        // record then counts as still there.
        return !isThere || known !== this.#known || this.isUnread || isThere(items);
      };
      throw (await goneElsewhere(error, hasIt, this.services)) ?? asOffline(error);
    } finally {
      if (this.kind.partOf) this.services.cacheService.outdate(this.kind.partOf);
      this.#draw();
    }
  }

  /** Changes one record. This also works if the screen has meanwhile switched to the records of another family
   *  member. */
  changeOne<Reply>(
    id: string,
    send: Change<Item, Reply>['send'],
    /** returns the changed record, or undefined to remove it */
    show?: (item: Item) => Item | undefined,
    accept?: (item: Item, reply: Reply) => Item,
    /** returns whether the changed part of the record still exists */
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

  /** Sends a new record. It appears in the list when the service has replied. */
  add(send: Change<Item, Item>['send']): Promise<Item> {
    return this.change({
      send: async (server) => this.decode(await send(server)),
      // Replaces the record if a read has already added it to the list.
      accept: (items, added) => [...items.filter(({ _id }) => _id !== added._id), added],
    });
  }

  remove(id: string, send: Change<Item, unknown>['send']): Promise<unknown> {
    return this.changeOne(id, send, () => undefined);
  }

  /** Updates the list of `server.person` with a change that the service has already saved. */
  takeChange(change: Edit<Item>['apply'], server = this.#known.server): void {
    const known = this.#of(server);
    known.edits.push({ apply: change, isAnswered: true });
    this.#settle(known);
    this.#draw();
  }

  /** Returns a record of the service as this list shows it, with decoded texts. */
  decode(stored: Item): Item {
    const item = this.kind.mapTexts?.(stored, getDecodedValue) ?? stored;
    this.#stored.set(item, stored);
    return item;
  }

  /** Reads a person's records, and applies changes that are still being sent. */
  async readNow(server: RestServices, read: (server: RestServices) => Promise<Items<Item>>): Promise<Items<Item>> {
    const known = this.#of(server);
    const stored = await read(server).catch((error) => (isDenied(error) ? undefined : Promise.reject(error)));
    const items = stored?.map((item) => this.decode(item)) ?? known.confirmed;
    return known.edits.reduce<Items<Item>>((list, edit) => edit.apply(list), items);
  }

  /** Adds the next page. Rejects with an error for the user, who can then try again. */
  async readMore(): Promise<void> {
    const known = this.#known;
    // Each of the unconfirmed changes in `edits` may already have deleted a record on the server, which moves all later
    // records forward by one. So this skips one record fewer for each of these changes. Some records may then arrive
    // twice, but none is missed.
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
    // Ignores the result if a newer read has begun, or if another person is shown.
    if (known.source !== source) return known.reading;
    if (known !== this.#known) return;
    const { key } = this.kind;
    known.problem = problem || (key ? this.services.cacheService.problemOf(key) : '');
    // After a failed read, `pages` may have an old cached copy or an empty list. Neither replaces a list that was read
    // before.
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

  /** Reads as many pages as the list had before, so that the list doesn't get shorter. */
  async #readPages(source: Promise<Item[]>, count: number): Promise<Item[][]> {
    const { page } = this.kind;
    const pages = [await source];
    if (!page) return pages;
    for (let skip = page.size; skip < count && pages.at(-1)!.length >= page.size; skip += page.size) {
      const next = await page.read(skip).catch(() => undefined);
      // The user can load a missing page later.
      if (!next) break;
      pages.push(next);
    }
    return pages;
  }

  /** Adds a page. Unchanged records stay the same objects, so everything that was drawn or computed from them stays
   *  valid. */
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

  /** Called when the last request for the list has failed. If the page loads this list at its start, sends the request
   *  again. Does nothing for other lists, because `#source` requests them again. */
  #loadAgain({ source }: Known<Item>): void {
    const { serviceHooks, user } = this.services;
    const { key, read } = this.kind;
    // Only the lists that the page loads at its start have no function `read`. If `user.data` contains another promise
    // than `source`, the request has already been sent again.
    if (!read && key && user.data?.[key] === source) serviceHooks.preloadData?.(key, '');
  }

  #source({ date, source }: Known<Item>): Promise<Item[]> | undefined {
    const { activeProfileService, cacheService, server, user } = this.services;
    const { key, read } = this.kind;
    if (!read) return user.data?.[key!] as Promise<Item[]> | undefined;
    if (isHidden(user, 'records')) return Promise.resolve([]);
    // A family member's list is always read again, because the service doesn't tell when that list has changed.
    if (key && activeProfileService.isMainProfileActive() && cacheService.isObjectValidSafe(key, date)) return source;
    const load = () => read(server);
    return key ? cacheService.getInitialData(key, load, []) : load();
  }

  /** Applies changes to `confirmed` once the service has saved them, and removes them from `edits`. */
  #settle(known: Known<Item>): void {
    const isShown = known === this.#known;
    // While the list is being read again, the changes stay in `edits`. The service may have put the list together
    // before it saved them, so they are applied to the new list after it arrives.
    if ((isShown && known.reads) || !known.edits[0]?.isAnswered) return;
    while (known.edits[0]?.isAnswered) known.confirmed = known.edits.shift()!.apply(known.confirmed);
    if (isShown && known.isRead) void this.#keep(known);
    else if (this.kind.key) this.services.cacheService.outdate(this.kind.key);
  }

  /** Writes the cached copy. */
  async #keep(known: Known<Item>): Promise<void> {
    const { key, page } = this.kind;
    const { cacheService } = this.services;
    if (!key || known.problem || this.#isKeeping) return;
    if (page) {
      // The cached copy is the first page. After a change, other records may belong on that page. So the copy is
      // removed, and the page is read again later.
      cacheService.invalidate(key);
      return;
    }
    this.#isKeeping = true;
    // Writing years of records would make an animation stutter.
    await untilAtRest();
    this.#isKeeping = false;
    // The stored copy keeps the date that the list got when it was last read. If the service reports a later change,
    // the list is read again. With the present time as date, changes that other devices have made since the last read
    // would be missed.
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

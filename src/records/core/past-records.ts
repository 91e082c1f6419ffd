import type { Filter, RestService } from '../../shell/requests/rest-service';
import { PersonRecords, type RecordNeeds } from '../../shell/storage/person-records';
import { PAST_PAGE, pastPage } from '../../shell/storage/preloaded-lists';
import { ObservableObject } from '../../toolkit';

interface Entity {
  _id: string;
}

interface PastKind<Item> {
  /** name of the list in the cache */
  key: string;
  /** name of another cached list that contains these records as well; each change of a record marks that list as out of
   *  date */
  partOf?: string;
  service(): RestService<Item>;
  /** fields that are read from the service, separated by spaces */
  select: string;
  /** returns the filter for records that match a typed text */
  filterOf(text: string): Filter;
  mapTexts(item: Item, change: (text: string) => string): Item;
}

/** Records that have ended, the latest first. They are loaded page by page, but a search looks through all of them. */
export class PastRecords<Item extends Entity> extends ObservableObject {
  readonly all: PersonRecords<Item>;
  /** results of the present search, if there is one */
  found?: PersonRecords<Item> = undefined;
  /** text of the present search */
  text = '';
  #searches = 0;

  constructor(
    private readonly services: RecordNeeds,
    private readonly kind: PastKind<Item>,
  ) {
    super();
    const { key, mapTexts, partOf } = kind;
    this.all = new PersonRecords<Item>(services, { key, mapTexts, partOf, page: this.#pages({}) });
  }

  get shown(): PersonRecords<Item> {
    return this.found ?? this.all;
  }

  /** Returns all lists of past records. The same record may be in the full list and in the search results, so a change
   *  has to be applied to both. */
  get lists(): PersonRecords<Item>[] {
    return this.found ? [this.all, this.found] : [this.all];
  }

  find(id: string): Item | undefined {
    return this.all.find(id) ?? this.found?.find(id);
  }

  /** Resolves with an error text if the search fails, otherwise with an empty string. */
  async search(text: string): Promise<string> {
    if (!text) {
      this.clear();
      return '';
    }
    const pages = this.#pages(this.kind.filterOf(text));
    const found = new PersonRecords<Item>(this.services, {
      mapTexts: this.kind.mapTexts,
      page: pages,
      read: () => pages.read(0),
    });
    const search = ++this.#searches;
    await found.refresh();
    // True if another search has begun meanwhile, or if the user has ended this search.
    const isLate = search !== this.#searches;
    if (isLate || found.isUnread) {
      found.dispose();
      return isLate ? '' : found.problem;
    }
    this.found?.dispose();
    [this.found, this.text] = [found, text];
    return '';
  }

  clear(): void {
    this.#searches++;
    this.found?.dispose();
    [this.found, this.text] = [undefined, ''];
  }

  #pages(filter: Filter) {
    const { select, service } = this.kind;
    return {
      size: PAST_PAGE,
      read: (skip: number) => service().getWhere({ ...filter, isActive: false }, pastPage(skip, select)),
    };
  }
}

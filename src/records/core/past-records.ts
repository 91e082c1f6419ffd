import type { Filter, RestService } from '../../shell/requests/rest-service';
import { PersonRecords, type RecordNeeds } from '../../shell/storage/person-records';
import { PAST_PAGE, pastPage } from '../../shell/storage/preloaded-lists';
import { ObservableObject } from '../../toolkit';

interface Entity {
  _id: string;
}

interface PastKind<Item> {
  /** of the list that loads with the start */
  key: string;
  /** as in a `RecordKind` */
  partOf?: string;
  service(): RestService<Item>;
  /** the fields that a list needs, separated by blanks */
  select: string;
  /** what finds the typed text */
  filterOf(text: string): Filter;
  mapTexts(item: Item, change: (text: string) => string): Item;
}

/** Records that have ended, the latest first. They come by pages, and a search looks through all of them. */
export class PastRecords<Item extends Entity> extends ObservableObject {
  readonly all: PersonRecords<Item>;
  /** what a search has found, while there is one */
  found?: PersonRecords<Item> = undefined;
  /** what was searched for */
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

  /** Each list that may hold a record, for changes of it. */
  get lists(): PersonRecords<Item>[] {
    return this.found ? [this.all, this.found] : [this.all];
  }

  find(id: string): Item | undefined {
    return this.all.find(id) ?? this.found?.find(id);
  }

  /** Answers why the service couldn't be asked: then nothing has changed. An empty text ends the search. */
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
    // Another search has begun, or was ended.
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

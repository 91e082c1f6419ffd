import type { ListSource } from './data-source';

export interface ListOptions<Item> {
  source: ListSource<Item>;
  /** Returns the key of a record, so that its row stays when a change replaces the record. */
  keyOf?: (item: Item) => string;
  /** Returns the header of an item's group. Neighbours with the same header form one group. */
  groupOf?: (item: Item) => string;
  /** keeps the header of the current group at the top while the list scrolls */
  fixedHeaders?: boolean;
  /** Loads the next items; without it the list is complete. Resolves with false after a failure that the user has
   *  seen. */
  loadMore?: () => Promise<boolean>;
  loadMoreLabel?: string;
  /** Infinite scrolling: more items are loaded as the end of the list comes near. The button only shows after a
   *  failure. */
  endless?: boolean;
}

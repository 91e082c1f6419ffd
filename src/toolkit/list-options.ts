import type { ListSource } from './data-source';

export interface ListOptions<Item> {
  source: ListSource<Item>;
  /** Returns the id of a record. A changed record comes as a new object with the same id. The list recognises it by
   *  this id and updates the row that is already on the page, instead of creating a new one. */
  keyOf?: (item: Item) => string;
  /** Returns the header of an item's group. Neighbours with the same header form one group. */
  groupOf?: (item: Item) => string;
  /** keeps the header of the current group at the top while the list scrolls */
  fixedHeaders?: boolean;
  /** Loads the next items. Leave this out if the list is complete. If loading fails, this function shows the error and
   *  resolves with false. */
  loadMore?: () => Promise<boolean>;
  loadMoreLabel?: string;
  /** Infinite scrolling: more items are loaded as the end of the list comes near. The button for loading more shows
   *  only after a failure. */
  endless?: boolean;
}

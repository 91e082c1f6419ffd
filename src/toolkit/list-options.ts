import type { ListSource } from './data-source';

export interface ListOptions<Item> {
  source: ListSource<Item>;
  /** Returns an id that a record keeps when an updated copy replaces it, so that its row stays on the page. */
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

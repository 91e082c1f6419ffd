import type { ListSource } from './data-source';

export interface ListOptions<Item> {
  source: ListSource<Item>;
  /** For records that a change replaces: their rows stay. */
  keyOf?: (item: Item) => string;
  /** Items that follow each other with the same answer stand under one header. */
  groupOf?: (item: Item) => string;
  /** The header of the group in sight stays at the top. */
  fixedHeaders?: boolean;
  /** Brings the next items; without it the list is complete. Answers false when it failed and told the user. */
  loadMore?: () => Promise<boolean>;
  loadMoreLabel?: string;
  /** Brings them as the end of the list comes near. The button only shows after a failure. */
  endless?: boolean;
}

import type { ListSource } from '../../toolkit/data-source';

export interface DocumentListOptions<Item> {
  source: ListSource<Item>;
  /** The widget adds to this list and removes from it. */
  selectedItems?: Item[];
  /** A press selects. */
  selectable?: boolean;
  /** Every item can be taken away, and nothing else is pressed. */
  deletable?: boolean;
  /** A box for a new item comes first. */
  allowNew?: boolean;
}

import type { ListSource } from '../../toolkit/data-source';

export interface DocumentListOptions<Item> {
  source: ListSource<Item>;
  /** selected items; the component itself changes this array */
  selectedItems?: Item[];
  /** A press selects an item. */
  selectable?: boolean;
  /** Items can be removed, but not pressed. */
  deletable?: boolean;
  /** Shows a box for adding an item before all others. */
  allowNew?: boolean;
}

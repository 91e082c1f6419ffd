import type { ListSource } from '../../toolkit/data-source';

export interface DocumentListOptions<Item> {
  source: ListSource<Item>;
  /** selected items; the component itself changes this array */
  selectedItems?: Item[];
  /** true if a press selects an item */
  selectable?: boolean;
  /** true if each item has a button that removes it; a press on the item itself then does nothing */
  deletable?: boolean;
  /** true if the list begins with a box for adding an item */
  allowNew?: boolean;
}

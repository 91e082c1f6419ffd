import { toRaw } from 'vue';
import type { ListedDocument } from '../pictures';

/** Returns whether two objects are the same document. Compares their ids, because a list that was loaded again has new
 *  objects. */
const isSame = (one: ListedDocument, other: ListedDocument) =>
  toRaw(one) === toRaw(other) || (one._id !== undefined && one._id === other._id);

export const isSelected = (selection: readonly ListedDocument[], item: ListedDocument): boolean =>
  selection.some((selected) => isSame(selected, item));

/** Selects an item, or removes it from the selection. Changes the given array. */
export function toggleSelected<Item extends ListedDocument>(selection: Item[], item: Item): void {
  const index = selection.findIndex((selected) => isSame(selected, item));
  if (index < 0) selection.push(item);
  else selection.splice(index, 1);
}

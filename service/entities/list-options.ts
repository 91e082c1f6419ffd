import type { ListOptions } from '../../src/shell/requests/rest-service';
import { type Fields, select, valuesAt } from './fields';

/** Compares numbers by size, and all other values as texts. Missing values come first. */
function compare(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  const [first, second] = [String(a ?? ''), String(b ?? '')];
  return first === second ? 0 : first < second ? -1 : 1;
}

/** Sorts a list, cuts out a page and selects fields, each only if the options ask for it. */
export function applyOptions(records: Fields[], { sort, paging, select: names }: ListOptions): Fields[] {
  let list = records;
  if (sort) {
    const value = (record: Fields) => valuesAt(record, sort.field)[0];
    list = list.toSorted((a, b) => sort.order * compare(value(a), value(b)));
  }
  if (paging) list = list.slice(paging.skip, paging.skip + paging.limit);
  if (names) list = list.map((record) => select(record, names.split(' ')));
  return list;
}

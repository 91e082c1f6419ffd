/*
 * Toggles one item in a selection and checks both the changed array and that `isSelected` flips.
 */
import { expect, test } from 'vitest';
import { reactive } from 'vue';
import type { ListedDocument } from '../pictures';
import { isSelected, toggleSelected } from './selection';

const pending = {};

// Uploads have no `_id`, so only object identity tells them apart. The reactive array hands out
// proxies, which match `pending` only after `toRaw`.
test.each<[string, ListedDocument[], ListedDocument, ListedDocument[]]>([
  ['adds', [{ _id: 'a' }], { _id: 'b' }, [{ _id: 'a' }, { _id: 'b' }]],
  ['removes the same document of another load', [{ _id: 'a' }, { _id: 'b' }], { _id: 'a' }, [{ _id: 'b' }]],
  ['tells uploads under way apart', [pending], { thumbnailSize: undefined }, [pending, {}]],
  ['knows an upload under way', reactive([pending]), pending, []],
])('a press %s', (_, selection, item, expected) => {
  const wasSelected = isSelected(selection, item);
  toggleSelected(selection, item);
  expect(selection).toEqual(expected);
  expect(isSelected(selection, item)).toBe(!wasSelected);
});

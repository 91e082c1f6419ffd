/*
 * Runs `isFilterMatchingEntity` on one nested record, with a filter and the expected result in
 * each row.
 */
import { expect, test } from 'vitest';
import { isFilterMatchingEntity } from './filter-matcher';

const like = (text: string) => ({ $regex: text, $options: 'i' });
const cold = { name: 'Cold', isActive: false, symptoms: [{ name: 'Cough', notes: [{ text: 'At night' }] }] };

// Plain conditions need strict equality, so `0` doesn't match `false`. Patterns ignore case. A
// missing field is tested as empty text, not as "undefined", and the invalid pattern `(` matches
// nothing.
test.each<[object, boolean]>([
  [{}, true],
  [{ $and: [] }, true],
  [{ $or: [] }, false],
  [{ $or: [{ name: like('cough') }, { 'symptoms.name': like('cough') }] }, true],
  [{ $and: [{ name: 'Cold' }, { isActive: true }] }, false],
  [{ name: 'Cold', isActive: false }, true],
  [{ name: 'cold' }, false],
  [{ isActive: 0 }, false],
  [{ 'symptoms.notes.text': like('night') }, true],
  [{ 'treatments.name': like('.') }, false],
  [{ details: like('undefined') }, false],
  [{ name: like('(') }, false],
])('%j: %s', (filter, expected) => {
  expect(isFilterMatchingEntity(filter as Record<string, unknown>, cold)).toBe(expected);
});

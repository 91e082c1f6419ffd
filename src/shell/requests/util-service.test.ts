/*
 * Checks two lookups of `UtilService` that use none of its services, so one instance serves both
 * tests.
 */
import { expect, test } from 'vitest';
import { fakeServices } from '../fake-services';
import { UtilService } from './util-service';

const utils = new UtilService(fakeServices({}));

test('finds values in sorted lists', () => {
  const people = [{ age: 3 }, { age: 8 }, { age: 20 }, { age: 41 }];
  for (const [index, element] of people.entries())
    expect(utils.binarySearch(people, element.age, 'age')).toEqual({ element, index });
  // Looks at index 1 (8), then 2 (20), until the range is empty.
  expect(utils.binarySearch(people, 9, 'age')).toBeNull();
  expect(utils.binarySearch(['a', 'c'], 'c')).toEqual({ element: 'c', index: 1 });
  expect(utils.binarySearch([], 1)).toBeNull();
});

test('reads values by path', () => {
  const record = { address: { city: 'Aarhus' }, code: 0 };
  const keys = ['address.city', 'address.street.number', 'code', 'phone'];
  // Only a path with a dot turns a missing value into null; `phone` is read directly.
  expect(keys.map((key) => utils.getValueByKey(record, key))).toEqual(['Aarhus', null, 0, undefined]);
});

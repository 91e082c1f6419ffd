/*
 * Checks that a data source shares the array with its owner in both directions, and that a filter
 * doesn't hide items from a search by uid.
 */
import { expect, test, vi } from 'vitest';
import { computed, reactive } from 'vue';
import { DataSource, uidOf } from './data-source';

test('a data source and the owner of its list see each other’s changes', () => {
  const owned = reactive([{ name: 'a' }, { name: 'b' }]);
  const source = new DataSource(owned);
  const names = computed(() =>
    source
      .view()
      .map(({ name }) => name)
      .join(),
  );
  const onChange = vi.fn();
  source.bind('change', onChange);
  expect(names.value).toBe('a,b');
  owned.push({ name: 'c' });
  expect(names.value).toBe('a,b,c');
  source.remove(source.at(1)!);
  expect(owned).toEqual([{ name: 'a' }, { name: 'c' }]);
  // An equal object isn't the same item: `remove` compares identities, finds nothing and returns
  // before it raises "change". The owner's `push` raises no event either, so the count stays at
  // one.
  source.remove({ name: 'a' });
  expect(names.value).toBe('a,c');
  expect(onChange).toHaveBeenCalledOnce();
});

test('an item is found by its uid, also while a filter hides it', () => {
  const source = new DataSource([{ age: 1 }, { age: 2 }]);
  const uid = uidOf(source.at(0))!;
  source.filter = ({ age }) => age > 1;
  expect(source.view()).toEqual([{ age: 2 }]);
  expect(source.getByUid(uid)).toEqual({ age: 1 });
  expect(uidOf('text')).toBeUndefined();
});

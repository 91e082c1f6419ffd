/*
 * Checks when `LastItemCache` asks the server for nothing, for changed items or for the whole
 * list, and what it then keeps on the device. Most tests first fill the storage with `loadTwo` and
 * then build another cache on it with `shares`, as a page opened later would. The outcome depends
 * on how the dates stored by the first load compare with the `dates` given to the second cache.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { FakeStorage } from './fake-storage';
import { LastItemCache } from './last-item-cache';

const at = (hour: number) => `2024-01-05T${hour}:00:00.000Z`;
const item = (id: string, hour: number) => ({ _id: id, dateUpdated: at(hour) });

let storage: FakeStorage;

beforeEach(() => {
  // Only `Date` is faked, so promises and timers run as usual. Setting the time before each test
  // also undoes the move to 13:00 in one of them.
  vi.useFakeTimers({ now: new Date(at(12)), toFake: ['Date'] });
  storage = new FakeStorage();
});

/** `all` and `changed` are replies of the server. */
function shares(
  dates: Record<string, string>,
  { all = [], changed = [] }: { all?: object[]; changed?: object[] } = {},
) {
  const share = { getAll: vi.fn(async () => all), getWhere: vi.fn(async (_filter: object) => changed) };
  const services = fakeServices({ storageService: storage, server: { share } as object, user: { dates } });
  return { cache: new LastItemCache(services, 'shares', 'share' as never), ...share };
}

/**
 * Leaves 10:00 as the date of the newest item, taken from `b`.
 */
const loadTwo = () => shares({ shares: at(11) }, { all: [item('a', 9), item('b', 10)] }).cache.getItems();

// The stored load date has to be at least 11:00 but earlier than 11:59:59, although the clock
// shows 12:00. In the third row the newest stored item (10:00) is older than the server's (11:00),
// so the changes are enough.
test.each<[string, Record<string, string>, 'nothing' | 'changes' | 'everything']>([
  ['the server has nothing newer', { shares: at(11), sharesLastItem: at(10) }, 'nothing'],
  ['the server names no newest item', { shares: at(11) }, 'nothing'],
  ['there is a newer item', { shares: at(11), sharesLastItem: at(11) }, 'changes'],
  ['the list has changed otherwise', { shares: at(13), sharesLastItem: at(10) }, 'everything'],
  ['a change was on its way during the load', { shares: '2024-01-05T11:59:59.000Z' }, 'everything'],
  ['the server names no date', {}, 'everything'],
])('when %s', async (_case, dates, expected) => {
  await loadTwo();
  const { cache, getAll, getWhere } = shares(dates);
  // Has to run before `getItems`, which can store new dates.
  expect(cache.isObjectValid()).toBe(expected === 'nothing');
  await cache.getItems();
  const loaded = getAll.mock.calls.length ? 'everything' : getWhere.mock.calls.length ? 'changes' : 'nothing';
  expect(loaded).toBe(expected);
});

test('who asks while the list is on its way gets the same', async () => {
  const { cache, getAll } = shares({ shares: at(11) }, { all: [item('a', 9)] });
  const [first, second] = await Promise.all([cache.getItems(), cache.getItems()]);
  expect([second, getAll.mock.calls.length]).toEqual([first, 1]);
});

test('changed items move to the end, and the next request asks from the newest on', async () => {
  await loadTwo();
  const newer = { shares: at(11), sharesLastItem: at(11) };
  const { cache, getWhere } = shares(newer, { changed: [item('a', 11)] });
  expect(await cache.getItems()).toEqual([item('b', 10), item('a', 11)]);
  expect(JSON.stringify(getWhere.mock.lastCall)).toBe(`[{"dateUpdated":{"$gt":"${at(10)}"}}]`);
  expect(cache.isObjectValid()).toBe(true);
});

// An empty reply stores no newer date: 10:00 stays behind the server's 11:00, so the next read
// asks again.
test('an answer without changes leaves the list and its dates', async () => {
  await loadTwo();
  const { cache } = shares({ shares: at(11), sharesLastItem: at(11) });
  expect(await cache.getItems()).toEqual([item('a', 9), item('b', 10)]);
  expect(cache.isObjectValid()).toBe(false);
});

// An empty reply has no newest item, so the server's own `sharesLastItem` is stored in its place.
test('a list that was empty is complete until the server has an item', async () => {
  const dates = { shares: at(11), sharesLastItem: at(8) };
  await shares(dates).cache.getItems();
  const { cache } = shares(dates);
  expect(cache.isObjectValid()).toBe(true);
});

// The changed item goes to `shares_changed`, and reading merges it into the list. Once `shares` is
// gone, those changes alone count as no list.
test('one changed item is kept without writing the long list again, and never passes for all of it', async () => {
  await loadTwo();
  const list = storage.getItem('shares');
  shares({}).cache.updateCacheItem(item('a', 11));
  expect(storage.getItem('shares')).toBe(list);
  const { cache } = shares({});
  expect(cache.getCachedItems()).toEqual([item('b', 10), item('a', 11)]);
  storage.removeItem('shares');
  cache.updateCacheItem(item('b', 12));
  expect(cache.getCachedItems()).toEqual([]);
});

test('single items are replaced, added and removed', async () => {
  await loadTwo();
  const { cache } = shares({ shares: at(11) });
  cache.updateCacheItem(item('a', 11));
  cache.updateCacheItem(item('c', 11));
  // If deleting `b` stored the present time as the list's date, the list would wrongly pass as
  // valid for a server date of 13:00.
  vi.setSystemTime(at(13));
  cache.deleteCacheItem('unknown');
  cache.deleteCacheItem('b');
  expect(cache.getCachedItems()).toEqual([item('a', 11), item('c', 11)]);
  expect([11, 13].map((hour) => shares({ shares: at(hour) }).cache.isObjectValid())).toEqual([true, false]);
});

// Both texts are valid JSON, so only the check for an array rejects them.
test.each(['null', '{"a":1}'])('%s on the device is no list: it is loaded again', async (text) => {
  await loadTwo();
  storage.setItem('shares', text);
  const { cache } = shares({ shares: at(12) }, { all: [item('a', 9)] });
  expect(cache.getCachedItems()).toEqual([]);
  expect(await cache.getItems()).toEqual([item('a', 9)]);
});

test('on a full device one changed item doesn’t pass for the whole list', async () => {
  await loadTwo();
  // Simulates a storage that had no room for the list.
  storage.removeItem('shares');
  // The dates of the first load are still stored and would pass as current, so only the absence of
  // the list leads to a full load.
  shares({ shares: at(11) }).cache.updateCacheItem(item('a', 11));
  const all = [item('a', 11), item('b', 10)];
  expect(await shares({ shares: at(11) }, { all }).cache.getItems()).toEqual(all);
});

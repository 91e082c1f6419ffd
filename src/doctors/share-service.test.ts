/*
 * Tests the share service against a fake server and fake storage, while the list cache between
 * them is the real one. Tests steer the cache through the server's change times: moving a time
 * forward makes the list outdated, and the calls to the fake server then show whether everything,
 * only the newer part or nothing was read. Two services opened on one storage act as two windows,
 * or as a later start on the same device. Other tests cover changes during a read, failed requests
 * and connections that exist already.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import { FakeStorage } from '../shell/storage/fake-storage';
import { LastItemCache } from '../shell/storage/last-item-cache';
import type { StoredShare } from './model/share';
import { ShareService } from './share-service';

/**
 * Every time lies on one day and differs only in the hour. The strings have a fixed width, so the
 * service's comparison with `>` follows the time: "T09" sorts before "T10".
 */
const at = (hour: number) => new Date(Date.UTC(2024, 0, 5, hour)).toISOString();
/**
 * `more` is spread last, so it can also replace the default fields.
 */
const share = (_id: string, hour: number, more?: object) => ({ _id, dateUpdated: at(hour), ...more }) as StoredShare;

beforeEach(() => {
  // Only `Date` is faked. Real timers keep running, so code that waits for one still goes on.
  vi.useFakeTimers({ now: new Date(at(12)), toFake: ['Date'] });
  texts._language = 'de';
  texts.cannotDeleteThreadErr = 'A conclusion is due';
});
// Removes the `location` that the test of the short links puts in place, so that it can't reach
// other tests.
afterEach(() => vi.unstubAllGlobals());

/** Makes the service with a fake server that has connections to Anna and Ben. `dates` are the server's times of the
 *  last changes. */
function open(storage = new FakeStorage(), dates: Record<string, string> = { shares: at(11), sharesLastItem: at(10) }) {
  // New, changed and single records carry hour 12, later than those in the list, so `addShare`
  // accepts them as newer. The reply to a deletion is JSON without `deletionProhibited`, so by
  // default a deletion succeeds.
  const server = {
    getAll: vi.fn(async () => [share('anna', 9), share('ben', 10)]),
    getWhere: vi.fn(async (_filter: object) => [] as StoredShare[]),
    getOne: vi.fn(async (id: string) => share(id, 12)),
    add: vi.fn(async (fields: object) => share('new', 12, fields)),
    updateOne: vi.fn(async (id: string, fields: object) => share(id, 12, fields)),
    deleteOne: vi.fn(async (_id: string) => JSON.stringify(at(12))),
  };
  // The service gets the same `dates` object that is returned below, so a test can change the
  // server's times after the service was made.
  const services = fakeServices({
    activeProfileService: { getId: () => null, isInFamily: async () => true },
    page: { isNativeShell: false },
    reports: { trackError: vi.fn() },
    requests: { ajax: (async () => [{ firstName: 'Martha', lastName: 'Jensen' }]) as never, apiUrl: (path) => path },
    server: { share: server } as never,
    storageService: storage,
    user: { dates },
  });
  // Must come before `new ShareService`, because its constructor takes the cache from
  // `services.shareList`.
  services.shareList = new LastItemCache(services, 'shares', 'share');
  return { dates, server, service: new ShareService(services), storage };
}

const idsOf = (shares: StoredShare[]) => shares.map(({ _id }) => _id);

test('the list comes from the device until the server has something newer, and then only that is read', async () => {
  const { service, storage } = open();
  // The two calls overlap, so the second one joins the read that the first has started.
  await Promise.all([service.getShares(), service.getShares()]);
  const next = open(storage);
  expect(idsOf(await next.service.getShares())).toEqual(['anna', 'ben']);
  expect(next.server.getAll).not.toHaveBeenCalled();
  expect(next.server.getWhere).not.toHaveBeenCalled();

  // Only the time of the last changed item moves on, from 10 to 11, while that of the whole list
  // stays. So the newer records are requested, not the full list.
  next.dates.sharesLastItem = at(11);
  next.server.getWhere.mockResolvedValueOnce([share('anna', 11)]);
  // The changed record moves to the end: Anna now has hour 11 and Ben 10.
  expect(idsOf(await next.service.getShares())).toEqual(['ben', 'anna']);
  expect(JSON.stringify(next.server.getWhere.mock.lastCall)).toBe(`[{"dateUpdated":{"$gt":"${at(10)}"}}]`);
  expect(next.server.getAll).not.toHaveBeenCalled();
});

test('a window shows what another one has read', async () => {
  const { dates, server, service, storage } = open();
  await service.getShares();
  const other = open(storage, { shares: at(11), sharesLastItem: at(11) });
  // The second window reads Anna's change and writes it to the shared storage. The first window's
  // server never returns it, so that window can only get it from there.
  other.server.getWhere.mockResolvedValueOnce([share('anna', 11)]);
  await other.service.getShares();
  dates.sharesLastItem = at(11);
  expect(service.sharesValid()).toBe(false);
  expect(await service.getShares()).toContainEqual(share('anna', 11));
  expect(service.sharesValid()).toBe(true);
  expect(server.getWhere).not.toHaveBeenCalled();
});

test('without the server the device’s list stands in, and on a full device that of the page', async () => {
  const { dates, server, service, storage } = open();
  await service.getShares();
  // Makes the list outdated, so that `getShares` has to ask the server, which fails from now on.
  dates.shares = at(13);
  server.getAll.mockRejectedValue(new RequestError('offline', 0));
  expect(idsOf(await service.getShares())).toEqual(['anna', 'ben']);
  // Without the stored list `getCachedItems` has nothing to offer, so the service falls back to
  // `shares` in memory.
  storage.removeItem('shares');
  expect(idsOf(await service.getShares())).toEqual(['anna', 'ben']);
  expect(await open(new FakeStorage(), {}).service.cacheExtended.getCachedItems()).toEqual([]);
});

test('what changes while the list is on its way isn’t lost', async () => {
  const { server, service, storage } = open();
  let answer!: (shares: StoredShare[]) => void;
  // Holds the answer back until the test calls `answer`, so that the changes below fall into the
  // running read.
  server.getAll.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const reading = service.getShares();
  // No list is in memory yet, so this change is only queued, and it is applied when the list
  // arrives.
  service.addShare(share('carl', 11));
  // Hour 9 is older than the hour 10 in the answer, so the replayed change must not replace Ben's
  // record.
  service.addShare(share('ben', 9));
  await service.deleteShare('anna');
  answer([share('anna', 9), share('ben', 10)]);
  expect(await reading).toEqual([share('ben', 10), share('carl', 11)]);
  // A new service on the same storage shows that the replayed changes have reached the device's
  // cache as well.
  expect(idsOf(await open(storage).service.getShares())).toEqual(['ben', 'carl']);
});

test('nothing is kept of a share before the list was read', () => {
  const { service } = open();
  // Neither a list nor a running read exists, so the change is dropped. A list with only Carl
  // would look complete.
  service.addShare(share('carl', 11));
  expect([service.getShare('carl'), service.cacheExtended.getCachedItems()]).toEqual([undefined, []]);
});

test('a conversation that the doctor still owes an answer stays', async () => {
  const { server, service } = open();
  await service.getShares();
  server.deleteOne.mockResolvedValueOnce('{"deletionProhibited":true}');
  await expect(service.deleteShare('anna')).rejects.toThrow('A conclusion is due');
  expect(service.getShare('anna')).toBeDefined();
  server.deleteOne.mockResolvedValueOnce('');
  await service.deleteShare('anna');
  expect(service.getShare('anna')).toBeUndefined();
});

test('a new connection carries the name of its person', async () => {
  const { server, service } = open();
  await service.getShares();
  const saved = await service.saveNewShare({ visible: true } as StoredShare);
  expect(server.add).toHaveBeenCalledWith({ visible: true, firstName: 'Martha', lastName: 'Jensen', language: 'de' });
  // `toBe` checks that the list holds the very object that was returned, not a copy.
  expect(service.getShare('new')).toBe(saved);
  await expect(service.saveNewShare()).rejects.toMatchObject({ reason: 'Please supply valid share' });
});

test('a doctor who has got the request isn’t asked again, and one who hasn’t is', async () => {
  const { server, service } = open();
  await service.getShares();
  const request = { associatedDoctor: { doctorId: 'clara' } } as StoredShare;
  server.add.mockRejectedValueOnce(new RequestError('gateway', 502));
  await expect(service.saveNewShare(request)).rejects.toThrow('gateway');
  server.add.mockRejectedValueOnce(new RequestError('gateway', 502));
  // The first read shows that the request hasn't arrived, and the second one that it has.
  server.getAll.mockResolvedValueOnce([]).mockResolvedValueOnce([share('late', 12, request)]);
  expect((await service.saveNewShare(request))._id).toBe('late');
  // One `add` for each save: the second save fails too, but finds its record by reading and
  // doesn't send again.
  expect([server.add.mock.calls.length, service.getShare('late')?._id]).toEqual([2, 'late']);
});

test('a doctor whom another device has asked isn’t asked again, but for somebody else of the family', async () => {
  const { server, service } = open();
  await service.getShares();
  const request = { associatedDoctor: { doctorId: 'clara' } } as StoredShare;
  // The list in memory doesn't have this connection. Only the fresh read before sending reveals
  // it.
  server.getAll.mockResolvedValue([share('there', 12, request)]);
  texts.requestAlreadySent = 'Sent already';
  // Passes a copy, because `saveNewShare` writes the name and the language into the object that it
  // gets.
  await expect(service.saveNewShare({ ...request })).rejects.toThrow('Sent already');
  expect(server.add).not.toHaveBeenCalled();
  // The doctor is the same, but `childId` is "sofie" instead of missing, so this counts as a
  // different connection.
  await service.saveNewShare({ ...request, childId: 'sofie' });
  expect(server.add).toHaveBeenCalledOnce();
});

test.each([
  ['www.vemora.com', 'https://vemora.com/h/abc'],
  ['localhost:8080', 'http://localhost:8080/h/abc'],
])('on %s a share is passed on as %s', (host, expected) => {
  vi.stubGlobal('location', { host });
  expect(open().service.getShortIdUrl({ shortId: 'abc' })).toBe(expected);
});

test('what a doctor may see can’t be changed once another device has deleted the connection, and the text says so', async () => {
  const { dates, server, service } = open();
  texts.goneElsewhere = 'Deleted elsewhere';
  await service.getShares();
  // The later time forces a new read after the refusal. Ben is still in that list, so the server's
  // own error comes through.
  dates.shares = at(13);
  server.updateOne.mockRejectedValue(new RequestError('Server error', 404));
  await expect(service.updateShare('ben', { profileVisible: false })).rejects.toThrow('Server error');
  // Moves the time on once more, because the list read at 13 would otherwise count as up to date
  // and still contain Ben.
  dates.shares = at(14);
  server.getAll.mockResolvedValue([share('anna', 9)]);
  await expect(service.updateShare('ben', { profileVisible: false })).rejects.toThrow('Deleted elsewhere');
});

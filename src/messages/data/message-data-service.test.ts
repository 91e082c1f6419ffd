import { beforeEach, expect, test, vi } from 'vitest';
import type { StoredShare } from '../../doctors';
import { keysOf } from '../../platform/storage/page-storage';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import { MessageDataService, type ThreadsChange } from './message-data-service';
import { ShareThreadService } from './share-thread-service';

const KEY = 'a'.repeat(24);
const OTHER = 'b'.repeat(24);
const thread = { shareId: KEY, threadKey: KEY } as ThreadRecord;

const message = (number: number): ThreadMessage => ({
  _id: `m${number}`,
  shareId: KEY,
  date: new Date(Date.UTC(2026, 0, 1, 0, number)).toISOString(),
  message: `Text ${number}`,
  isOutgoing: number % 2 === 0,
});
const many = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => message(from + index));
const ids = (messages?: ThreadMessage[]) => messages?.map(({ _id }) => Number(_id.slice(1)));

let stored: ThreadMessage[];
let shares: StoredShare[];
const storage = new FakeStorage();

interface Where {
  date?: { $gt?: Date | string; $lt?: Date | string };
}

const getWhere = vi.fn(
  async ({ date = {} }: Where, options: { sort: { order: number }; paging?: { limit: number } }) => {
    const after = date.$gt ? new Date(date.$gt) : new Date(0);
    const before = date.$lt ? new Date(date.$lt) : new Date('2100-01-01');
    const found = stored.filter((one) => new Date(one.date) > after && new Date(one.date) < before);
    if (options.sort.order < 0) found.reverse();
    return found.slice(0, options.paging?.limit);
  },
);
const postJSON = vi.fn();
const trackError = vi.fn();

function open(): MessageDataService {
  const items = {
    getItem: (key: string) => storage.getItem(key),
    setItem: (key: string, text: string) => storage.setItem(key, text),
    removeItem: (key: string) => storage.removeItem(key),
    getAllKeys: () => keysOf(storage),
  };
  const services = fakeServices({
    activeProfileService: { getId: () => null, isMainProfileActive: () => true },
    doctorService: {
      isDoctorThread: () => true,
      prepareDoctorDetails: (share) =>
        (share.associatedDoctor ? { displayName: 'Dr. Weber', doctorId: 'd' } : undefined) as never,
    },
    reports: { trackError },
    requests: { postJSON },
    server: { message: { getWhere } } as never,
    shareService: {
      getShares: async () => shares,
      readShare: async (id) => ({ _id: id, associatedDoctor: {} }) as StoredShare,
      addShare: (share) => share,
      updateCachedDoctor: () => {},
    },
    storageService: items as never,
    user: { id: 'u', dates: {}, customData: {} },
  });
  services.cacheService = new CacheService(services);
  return new MessageDataService(new ShareThreadService(services), services);
}

beforeEach(() => {
  vi.clearAllMocks();
  postJSON.mockReset();
  storage.clear();
  stored = many(1, 300);
  shares = [{ _id: KEY, associatedDoctor: {} } as StoredShare];
});

test('a conversation begins with its newest messages, and catches up after a long sleep whatever there is', async () => {
  expect(ids(await open().getNewThreadMessages(thread))).toEqual(ids(many(201, 300)));
  stored = many(1, 550);
  const service = open();
  const both = await Promise.all([service.getNewThreadMessages(thread), service.getNewThreadMessages(thread)]);
  for (const messages of both) expect(ids(messages)).toEqual(ids(many(301, 550)));
  expect(getWhere).toHaveBeenCalledTimes(4);
  expect(ids(open().getCachedThreadMessages(thread))).toEqual(ids(many(451, 550)));
  expect(await open().getNewThreadMessages(thread)).toEqual([]);
});

test('a message stored while the conversation is being read is found by who was told of it', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  const first = service.getNewThreadMessages(thread);
  await Promise.resolve();
  stored.push(message(301));
  const told = [service.getNewThreadMessages(thread), service.getNewThreadMessages(thread)];
  expect([await first, ...(await Promise.all(told))].map(ids)).toEqual([[], [301], [301]]);
});

test('what another window has read first is new here all the same, and the device keeps it in order', async () => {
  const [here, there] = [open(), open()];
  await here.getNewThreadMessages(thread);
  const since = here.getCacheDate(thread);
  stored = many(1, 303);
  await there.getNewThreadMessages(thread);
  expect(ids(await here.getNewThreadMessages(thread, since))).toEqual([301, 302, 303]);
  expect(ids(await here.getNewThreadMessages(thread, null))).toEqual(ids(many(204, 303)));
  stored = many(1, 304);
  expect(ids(await there.getNewThreadMessages(thread, new Date(message(302).date)))).toEqual([303, 304]);
  expect(ids(here.getCachedThreadMessages(thread))).toEqual(ids(many(205, 304)));
});

test('a copy that was lost isn’t begun in the middle', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  const since = service.getCacheDate(thread);
  service.invalidateMessagesCache(thread);
  stored = many(1, 301);
  expect(ids(await service.getNewThreadMessages(thread, since))).toEqual([301]);
  expect(service.getCachedThreadMessages(thread)).toBeUndefined();
});

test('only conversations of the list keep their messages on the device', async () => {
  const service = open();
  await service.getNewThreadMessages(thread);
  service.cache.merge(OTHER, many(1, 2));
  await service.getAllThreads();
  expect(service.getCachedThreadMessages(thread)).toHaveLength(100);
  expect(service.getCachedThreadMessages({ shareId: OTHER })).toBeUndefined();
});

test('a connection that can’t be understood leaves the others in the list, and is reported', async () => {
  shares = [{ _id: OTHER } as StoredShare, ...shares];
  expect((await open().getAllThreads()).map(({ _id }) => _id)).toEqual([KEY]);
  expect(trackError).toHaveBeenCalledOnce();
});

test.each([
  ['arrived all the same', true, 1],
  ['was lost on its way', false, 2],
])('a message without an answer that %s goes out %s', async (_case, hasArrived, requests) => {
  const service = open();
  await service.getNewThreadMessages(thread);
  const sent = { ...message(302), message: 'Hello?' };
  const data = { otherParticipant: { shareId: KEY }, messageText: 'Hello?' };
  postJSON.mockImplementationOnce(async () => {
    if (hasArrived) stored.push(sent);
    throw new RequestError('offline', 0);
  });
  postJSON.mockImplementationOnce(async () => ({ message: sent, thread: shares[0] }));
  await expect(service.addNewMessage(data)).rejects.toThrow('offline');
  expect((await service.addNewMessage(data))._id).toBe('m302');
  expect(postJSON).toHaveBeenCalledTimes(requests);
  expect(ids(service.getCachedThreadMessages(thread))?.at(-1)).toBe(302);
});

test('a change of a conversation tells what it was before', async () => {
  const service = open();
  const changes: ThreadsChange[] = [];
  service.bind('threadsChanged', (change) => changes.push(change));
  await service.refreshThread(KEY);
  const [first] = await service.getAllThreads();
  first!.unreadMessages = 3;
  service.updateThreadRead(first!);
  service.updateThreadRead(first!);
  service.addDbThread({ _id: OTHER, associatedDoctor: {} } as StoredShare);
  expect(changes.map(({ item, oldItem }) => [item?._id, item?.unreadMessages, oldItem?.unreadMessages])).toEqual([
    [KEY, 0, 3],
    [OTHER, 0, undefined],
  ]);
});

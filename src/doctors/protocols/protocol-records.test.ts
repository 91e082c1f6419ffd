/*
 * Runs the protocol records against faked services and checks the list that memory, device and
 * service end up with. Most tests call `open`, change its `state` while an operation is waiting,
 * and then look at the requests or at `state.copy`, which plays the list cached on the device. The
 * test with two windows uses the real cache and storage services instead, over one shared storage.
 * The import of `fake-indexeddb/auto` provides the global IndexedDB that the test environment may
 * lack.
 */
import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { wait } from '../../shell/helpers/wait';
import { RequestError } from '../../shell/requests/request-error';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { StorageService } from '../../shell/storage/storage-service';
import type { InstalledProtocol, ProtocolItem } from './model/installed-protocol';
import { getClientItems } from './model/items';
import { ProtocolRecords } from './protocol-records';

const NOON = '2026-03-01T12:00:00.000Z';
const LATER = '2026-03-01T13:00:00.000Z';

/**
 * Without a `componentId` the notification belongs to no component, so `readNotifications` finds
 * it only if it is called without one too.
 */
const news = (id: string, componentId?: string): ProtocolItem => ({
  id,
  type: 'notification',
  unread: true,
  componentId,
});
const protocol = (_id: string, fields?: Partial<InstalledProtocol>) =>
  ({ _id, protocolKey: _id, ...fields }) as InstalledProtocol;

/** Creates protocol records for a device whose cached list of protocols was read at noon. */
function open({ dates = {}, isEnabled = true }: { dates?: Record<string, string>; isEnabled?: boolean } = {}) {
  const leave = vi.fn();
  // The fakes below read `state` at each call and don't copy it. A test can therefore switch the
  // person, the cached list or the screen in the middle of an operation.
  const state = {
    activeId: 'martha',
    screen: { name: 'app' },
    copy: [protocol('diary', { serverItems: [news('a')] }), protocol('back')],
  };
  // Items of the service count as known up to noon. A test that sets `serverProtocols` to `LATER`
  // thus makes the next read request the items added since.
  const values = new Map([['protocolsServerDate', NOON]]);
  const getJSON = vi.fn(async (_path: string): Promise<unknown> => []);
  const postJSON = vi.fn(async (_path: string, _body?: unknown): Promise<unknown> => ({}));
  // Writes back to `state.copy`, so that the next read from the cache returns what was saved last.
  const updateProtocols = vi.fn(async (list: object[], _isSilent?: boolean) => {
    state.copy = list as InstalledProtocol[];
  });
  const services = fakeServices({
    activeProfileService: {
      getId: () => state.activeId,
      isInFamily: async () => true,
      isMainProfileActive: () => state.activeId === 'martha',
    },
    cacheService: {
      dateOfRead: () => new Date(NOON),
      // Ignores the load function, so the list comes from the device and never counts as read from
      // the service. That is why each read goes on to check for added items.
      getInitialData: async <Value>() => state.copy as Value,
      // A list in memory stays valid as long as its owner is shown. Tests that need another read
      // replace `areInstalledProtocolsValid` or switch the person.
      isObjectValidSafe: () => true,
      // Writes to the same object that is passed as `user.dates`. Outdating `serverProtocols`
      // therefore changes the date that the records compare with the time of their last read.
      outdate: (key) => {
        dates[key] = new Date(Date.now() + 1).toISOString();
      },
    },
    dialogs: { showMessage: vi.fn() },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    profileService: { updateProtocols },
    requests: { getJSON, postJSON } as never,
    storageService: { getItem: (key) => values.get(key) ?? null, setItem: (key, value) => void values.set(key, value) },
    user: { customData: { protocolsEnabled: isEnabled }, dates },
    viewService: { getCurrentViewModel: () => state.screen, leave },
  });
  // `ProtocolRecords` is abstract. The mock in place of the missing method lets tests count how
  // often the open screen is updated.
  class Records extends ProtocolRecords {
    readonly updateCurrentProtocol = vi.fn();
  }
  return { getJSON, leave, postJSON, records: new Records(services), state, updateProtocols, values };
}

const idsOf = (items: ProtocolItem[] = []) => items.map(({ id }) => id);

// Both methods return an empty list before they reach the cache or the service.
test('where the service has no care protocols nothing is asked', async () => {
  const { getJSON, records } = open({ isEnabled: false });
  expect([await records.getAllProtocols(), await records.getInstalledProtocols()]).toEqual([[], []]);
  expect(getJSON).not.toHaveBeenCalled();
});

test.each([
  ['the account holder', 'martha', ['diary', 'new']],
  ['a child, whose profile has no apps', 'sofie', ['diary']],
])('with a doctor’s apps %s can open those that are there', async (_, person, expected) => {
  const { records, state } = open();
  state.activeId = person;
  // "back" is installed but not among the requested keys, so it is missing for both people. "new"
  // is requested but not installed, so only the account holder gets it. The result has the order
  // of this catalogue, not that of the keys.
  records.getAllProtocols = async () => ['diary', 'back', 'new'].map((key) => ({ _id: key, key, name: key }));
  expect((await records.getProtocolsFor(['new', 'diary'])).map(({ key }) => key)).toEqual(expected);
});

test('the app that is open follows what another device has recorded, and is left alone otherwise', async () => {
  const { records, state } = open();
  await records.getInstalledProtocols();
  state.copy = [protocol('diary', { clientItems: [news('from the phone')] })];
  // Forces another read. Otherwise the list in memory would be returned, and the replaced copy
  // would go unnoticed.
  records.areInstalledProtocolsValid = () => false;
  await records.followReturn();
  expect(records.updateCurrentProtocol).toHaveBeenCalledExactlyOnceWith(state.copy);
  // This read returns the same array as before. `followReturn` compares lists by identity, so the
  // screen isn't updated again.
  await records.followReturn();
  expect(records.updateCurrentProtocol).toHaveBeenCalledOnce();
});

test('what the service has added since is read once, for all who ask, and stays on the device', async () => {
  const { getJSON, records, updateProtocols, values } = open({ dates: { serverProtocols: LATER } });
  // "a" is already in the list and must not appear twice. The items for "unknown" are dropped,
  // because no installed protocol has that id.
  getJSON.mockResolvedValue({ diary: [news('a'), news('b')], unknown: [news('c')] });
  // Both calls start before the first one has ended, so they share one promise and cause one
  // request.
  const [installed] = await Promise.all([records.getInstalledProtocols(), records.getInstalledProtocols()]);
  expect(idsOf(installed[0]!.serverItems)).toEqual(['a', 'b']);
  expect(getJSON.mock.calls).toEqual([[`protocolServerItems/${encodeURIComponent(NOON)}`]]);
  expect(updateProtocols).toHaveBeenCalledWith(installed, true, new Date(NOON));
  // The next request starts from the later time and doesn't ask for the same items again.
  expect(values.get('protocolsServerDate')).toBe(LATER);
});

test('a list that was read for a child in between doesn’t pass for that of the account holder', async () => {
  const { getJSON, records, state, updateProtocols } = open({ dates: { serverProtocols: LATER } });
  const own = state.copy;
  let answer = (_items: object) => {};
  // Keeps the request open until the test calls `answer`, which leaves time to switch the person
  // twice.
  getJSON.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const recording = records.recordItems('diary', [news('new')]);
  // The recording has already taken "martha" as its owner, but hasn't read the list yet. The read
  // that follows therefore loads the child's list.
  state.activeId = 'sofie';
  state.copy = [protocol('of the child')];
  await vi.waitFor(() => expect(getJSON).toHaveBeenCalled());
  // The account holder is shown again, while the list in memory still belongs to the child.
  // Comparing only the person shown with the owner of the recording would let the child's list be
  // changed and saved as hers.
  state.activeId = 'martha';
  state.copy = own;
  answer({});
  await recording;
  expect(updateProtocols).not.toHaveBeenCalled();
  expect(await records.getInstalledProtocols()).toEqual(own);
});

test('when that fails the known list stands in, and the next reader asks again', async () => {
  const { getJSON, records } = open({ dates: { serverProtocols: LATER } });
  getJSON.mockRejectedValue(new RequestError('offline', 0));
  expect(await records.getInstalledProtocols()).toHaveLength(2);
  // The failed request left the time of the last read at noon, so this call finds the same
  // difference and asks again, although the list in memory is valid.
  await records.getInstalledProtocols();
  expect(getJSON).toHaveBeenCalledTimes(2);
});

// In the second case "b" is older than the batch and goes, while "c" arrives together with the
// removal and stays. The removing item "r" isn't kept either. In the third case "b" is known
// already and isn't added twice.
test.each<[string, ProtocolItem[], string[]]>([
  ['new ones follow', [{ id: 'c', type: 'data' }], ['a', 'b', 'c']],
  [
    'earlier ones are removed, never one of the same batch',
    [
      { id: 'c', type: 'data' },
      { id: 'r', type: 'remove', items: ['b', 'c'] },
    ],
    ['a', 'c'],
  ],
  ['a list that was just read may hold them', [{ id: 'b', type: 'data' }], ['a', 'b']],
])('recorded items: %s', (_, added, result) => {
  const known = ['a', 'b'].map((id) => ({ id, type: 'data' }));
  expect(idsOf(getClientItems(known, added))).toEqual(result);
});

test('items are kept once the service has them, side by side', async () => {
  const { postJSON, records, state } = open();
  const record = (type: string) => records.recordItems('diary', [{ type }]);
  // Both recordings wait at the same time. Each must apply its change to the list as it is after
  // the wait, or the later one would overwrite the item of the earlier one.
  await Promise.all([record('data'), record('custom')]);
  expect(state.copy[0]!.clientItems!.map(({ type }) => type).sort()).toEqual(['custom', 'data']);
  postJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  // The list is changed only after the items have been sent, so a rejected recording leaves the
  // two earlier items as they are.
  await expect(record('lost')).rejects.toThrow('offline');
  expect(state.copy[0]!.clientItems).toHaveLength(2);
});

test('measurements without a clear answer are recorded once, whichever try has arrived', async () => {
  const { getJSON, postJSON, records, state } = open();
  const press = () => records.recordItems('diary', [{ type: 'data' }]);
  let sent: ProtocolItem[] = [];
  postJSON.mockImplementation(async (_path, body) => {
    // Keeps the items with the ids they were sent with, so that the service can later pretend to
    // have stored them.
    sent = (body as { items: ProtocolItem[] }).items;
    throw new RequestError('gateway', 502);
  });
  await expect(press()).rejects.toThrow('gateway');
  await expect(press()).rejects.toThrow('gateway');
  // From here on the service lists the items of the last try. The third press finds them by their
  // id and sends nothing, which leaves the count of requests at two.
  getJSON.mockImplementation(async () => [protocol('diary', { clientItems: sent })]);
  await press();
  expect(postJSON).toHaveBeenCalledTimes(2);
  expect(idsOf(state.copy[0]!.clientItems)).toEqual(idsOf(sent));
});

test('what is recorded in an app that another device has removed is said to be so', async () => {
  const { getJSON, postJSON, records } = open();
  postJSON.mockRejectedValue(RequestError.of({ status: 404 }));
  // The service now lists only "back". Both recordings get the same 404, but only "diary" is
  // really gone, so only that one gets the special message.
  getJSON.mockImplementation(async () => [protocol('back')]);
  await expect(records.recordItems('diary', [{ id: '', type: 'data' }])).rejects.toThrow(texts.goneElsewhere);
  await expect(records.recordItems('back', [{ id: '', type: 'data' }])).rejects.toThrow(texts.serverErrorMessage);
});

test('of two windows, each knows what was recorded in the other, and so does the next one', async () => {
  const storage = new FakeStorage();
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: ['installedProtocols'] } });
  // The service's own record. Both windows add to it, and `changed` is the date of its last
  // change.
  const stored = protocol('diary', { clientItems: [] });
  let changed = NOON;
  const requests = {
    // Each reader gets a copy, as over a network. With a shared object, an item pushed for one
    // window would appear in the other without being read.
    getJSON: async () => structuredClone([stored]),
    postJSON: async (_path: string, { items }: { items: ProtocolItem[] }) => {
      stored.clientItems!.push(...items);
      changed = new Date(Date.now() + 1).toISOString();
    },
  };
  const openWindow = () => {
    // The windows share `storage`, but each has its own `dates`, fixed at the moment of opening. A
    // window learns of later changes only through `comeBack`.
    const services = fakeServices({
      page: { storage },
      requests: requests as never,
      site: { isOnLine: () => true },
      user: { id: 'martha', customData: { protocolsEnabled: true }, dates: { installedProtocols: changed } },
    });
    services.activeProfileService = new ActiveProfileService(services);
    services.storageService = new StorageService(services);
    services.cacheService = new CacheService(services);
    // Saves the list together with the date that the window passes for it, so that changing an old
    // list doesn't make it look newly read.
    const keep = (list: object[], _isSilent?: boolean, date?: Date | null) =>
      services.cacheService.restoreToCache('installedProtocols', list, date);
    services.profileService = { updateProtocols: keep } as never;
    const records = new (class extends ProtocolRecords {
      updateCurrentProtocol() {}
    })(services);
    const count = async () => (await records.getInstalledProtocols())[0]!.clientItems!.length;
    const comeBack = () => Object.assign(services.user.dates, { installedProtocols: changed });
    return { comeBack, count, records };
  };
  const [one, other] = [openWindow(), openWindow()];
  // Both windows load the empty list first, so each holds a list of its own before anything is
  // recorded.
  expect([await one.count(), await other.count()]).toEqual([0, 0]);
  await one.records.recordItems('diary', [{ type: 'data' }]);
  await other.records.recordItems('diary', [{ type: 'data' }]);
  // A new window starts with the latest date, so it has to get both items.
  expect(await openWindow().count()).toBe(2);
  one.comeBack();
  // The first window's list in memory was last changed by its own recording and lacks the item of
  // the other window. The third window has loaded the list since then, so the first one must go by
  // the date of its own list to notice that it is old.
  expect(await one.count()).toBe(2);
});

test('an app that comes while another member is shown isn’t put into their list', async () => {
  const { postJSON, records, state, updateProtocols } = open();
  // The person changes while the installation is under way. The new protocol belongs to "martha",
  // whose list is then no longer the one in memory, so nothing may be saved.
  postJSON.mockImplementationOnce(async () => {
    state.activeId = 'sofie';
    return protocol('new');
  });
  await records.installTabProtocol({ key: 'new' });
  expect(updateProtocols).not.toHaveBeenCalled();
});

test('news count as read at once, and as unread again when the service doesn’t hear of it', async () => {
  const { postJSON, records, state } = open();
  const unread = () => state.copy[0]!.serverItems!.filter((item) => item.unread).length;
  let refuse!: (error: unknown) => void;
  // Holds the answer back, so that the test can look at the list between marking and confirmation.
  postJSON.mockReturnValueOnce(new Promise((_, reject) => (refuse = reject)));
  const reading = records.readNotifications('diary');
  // The request is sent only after the items have been marked, so its start is the moment to
  // count.
  await vi.waitFor(() => expect(postJSON).toHaveBeenCalled());
  expect(unread()).toBe(0);
  refuse(new RequestError('offline', 0));
  await reading;
  expect(unread()).toBe(1);

  // No unread item belongs to this component, so the method ends without a request.
  await records.readNotifications('diary', 'another');
  expect(postJSON).toHaveBeenCalledTimes(1);
  await records.readNotifications('diary');
  expect(unread()).toBe(0);
});

test('scripts change lists of their own, and mark the news that they name', async () => {
  const { records, state } = open();
  const items = [news('a'), news('b')];
  // The array itself is shortened, because a script keeps its own reference to it and ignores any
  // return value.
  records.removeItem(items, ['b']);
  expect(idsOf(items)).toEqual(['a']);
  await records.updateNotifications(state.copy, state.copy[0]!, items, false);
  // The items are copied before they are marked. The stored "a" is found by its id and becomes
  // read, while the script's object stays unread.
  expect([state.copy[0]!.serverItems![0]!.unread, items[0]!.unread]).toEqual([false, true]);
});

test('news that come while a list is read are read too', async () => {
  const { getJSON, records } = open({ dates: { serverProtocols: LATER } });
  // The first answer takes a while and lacks "b", as if the request had started before "b" was
  // added.
  getJSON.mockImplementationOnce(() => wait(5).then(() => ({}))).mockResolvedValueOnce({ diary: [news('b')] });
  void records.getInstalledProtocols();
  // Without waiting for the running read, the refresh would share its result and miss "b".
  await records.refreshNotifications();
  expect(idsOf(records.installedProtocols![0]!.serverItems)).toEqual(['a', 'b']);
});

test('two presses remove an app once, and only its own screen is left for that', async () => {
  const { leave, postJSON, records, state } = open();
  // The second call finds the first one still running and returns at once, which gives one request
  // and one step back.
  await Promise.all([records.removeProtocol(protocol('diary')), records.removeProtocol(protocol('diary'))]);
  expect(state.copy.map(({ _id }) => _id)).toEqual(['back']);
  expect([postJSON.mock.calls.length, leave.mock.calls]).toEqual([1, [[{ name: 'app' }, 1]]]);
  // The response is lost, although the server has removed the protocol.
  postJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  const removing = records.removeProtocol(protocol('back'));
  // `leaveAfter` has noted the open screen before its first wait. It therefore still passes "app"
  // to `leave`, and not the screen that the user has opened meanwhile.
  state.screen = { name: 'profile' };
  await removing;
  // The service's list is empty, so the removal counts as done despite the error, and the protocol
  // leaves the list on the device too.
  expect([state.copy, leave.mock.lastCall]).toEqual([[], [{ name: 'app' }, 1]]);
});

/*
 * Runs the base module the way a clinic's script uses it: `open` extends the base with a diary
 * that contains entries, on top of a fake server and fake storage, and returns the module once its
 * lists are read. The tests then call the module and check its lists and the hooks that ran.
 * `updateOne` and `showMessage` are shared by the tests, so their calls are cleared before each
 * one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { AppState } from '../../shell/hooks/app-state';
import { RequestError } from '../../shell/requests/request-error';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { StorageService } from '../../shell/storage/storage-service';
import { createEntityModuleBase } from './entity-module-base';

const NOON = '2024-01-05T12:00:00.000Z';
const dates = { dateCreated: NOON, dateUpdated: NOON };

const updateOne = vi.fn(async () => ({ dateUpdated: NOON }));
const showMessage = vi.fn();
/**
 * Rejects as a service does when it answers with status 400. Because `deleteOne` uses it, a
 * deletion in these tests ends in `onEntityDeleteFailed`.
 */
const refuse = async () => {
  throw new RequestError('refused', 400);
};

beforeEach(() => vi.clearAllMocks());

/** Opens a module for diaries, as a clinic's script adds it. */
async function open(members: object = {}) {
  // A new storage for each module keeps lists cached by one test out of the next.
  const storage = new FakeStorage();
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  const entries = [{ _id: 'e1', name: 'Headache', isActive: true, ...dates }];
  const week = { _id: 'd1', name: 'First week', isActive: true, entries, ...dates };
  const diary = {
    getWhere: async ({ isActive }: { isActive: boolean }) => (isActive ? [week] : []),
    updateOne,
    deleteOne: refuse,
  };
  const add = async (_id: string, child: object) => ({ _id: 'e2', ...dates, ...child });
  const services = fakeServices({
    appState: new AppState(),
    dialogs: { checkForOffline: () => false, showMessage },
    loadingTool: { guardSlowSave: (work) => work, tellDeleted: vi.fn(), tellSaved: vi.fn() },
    page: { storage },
    server: {},
    site: { isOnLine: () => true },
    // `diary` and `entry` are services that the clinic's script has created.
    user: { id: 'u1', dates: {}, canWrite: true, server: { diary, entry: { add, getAll: async () => [] } } } as never,
  });
  // These three take `services` itself, so they can only be added once that object exists.
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  const Base = createEntityModuleBase(services);
  // Without `childCollection` the module would look for the entries in the field "entrys".
  // `extend` puts `members` on the prototype, so they are already in place when the constructor
  // calls `init`.
  const Diary = Base.extend({ entityName: 'diary', childEntityName: 'entry', childCollection: 'entries', ...members });
  const module = new Diary();
  // The constructor only queues its own refresh, so this waits until the lists are read; otherwise
  // `entities[0]` could still be undefined.
  await module.refresh();
  module.setCurrentEntity(module.entities[0]!);
  return { Base, module };
}

test('a script keeps records with children of their own, and adds to what the base does', async () => {
  const created: string[] = [];
  const { Base, module } = await open({
    onChildEntityCreated(child: { name: string }) {
      Base.fn.onChildEntityCreated.call(this as never, child as never);
      created.push(child.name);
    },
  });
  // The entry e1 is active and has the same name, so `isSame` accepts it. Its id was known before
  // sending, which keeps it from being taken for the new record, and e2 is added after it.
  await module.recreateChildEntity(module.childrenOf(module.currentEntity!)[0]!, new Date(NOON));
  expect(module.childrenOf(module.currentEntity!).map(({ _id }) => _id)).toEqual(['e1', 'e2']);
  expect(created).toEqual(['Headache']);
});

test('hooks of a script are called at their moment, and its own start calls the two steps', async () => {
  const calls: string[] = [];
  const note = (name: string) => (record?: { _id: string }) =>
    void calls.push(record?._id ? `${name} ${record._id}` : name);
  const names = [
    'initializeWidgets',
    'prepareActiveEntity',
    'prepareChildEntity',
    'onEntityGroupHide',
    'onEntityDeleting',
    'onEntityDeleteFailed',
  ];
  const { module } = await open({
    init(this: { initData(): void; initialize(): void }) {
      this.initData();
      this.initialize();
    },
    onLoadNewEntities: (items: object[], isActive: boolean) => void calls.push(`read ${items.length} ${isActive}`),
    initializeSpecificWidgets: note('refreshed'),
    ...Object.fromEntries(names.map((name) => [name, note(name)])),
  });
  expect([module.capitalizedEntityName, module.childCollectionName]).toEqual(['Diary', 'entries']);
  // Both list functions take their record from `currentEntityOptions`, so it has to be set again
  // before each call.
  module.currentEntityOptions = { dataItem: module.childrenOf(module.currentEntity!)[0]! };
  module.editListChildEntity();
  module.currentEntityOptions = { dataItem: module.currentEntity! };
  module.deleteListEntity();
  // `deleteListEntity` doesn't return its promise, so the test waits for the last hook. The only
  // active record leaves the list before the service answers, which is why `onEntityGroupHide`
  // comes before `onEntityDeleting`.
  await vi.waitFor(() => expect(calls).toContain('onEntityDeleteFailed'));
  // Duplicates are removed, because both the constructor and the test read the lists.
  expect([...new Set(calls)]).toEqual([
    ...['initializeWidgets', 'read 1 true', 'read 0 false', 'refreshed', 'prepareActiveEntity d1'],
    ...['prepareChildEntity e1', 'onEntityGroupHide', 'onEntityDeleting d1', 'onEntityDeleteFailed'],
  ]);
});

test('what the service refuses to end goes on, and the user reads why', async () => {
  const onEntityCompleted = vi.fn();
  const { module } = await open({ onEntityCompleted });
  const [week] = module.entities;
  // Only the next call is refused; the second attempt below gets the normal reply.
  updateOne.mockRejectedValueOnce(new RequestError('refused', 400));
  await module.markEntityAsCompleteFinal(week!, new Date(NOON));
  expect([module.entities.length, showMessage.mock.calls.length, onEntityCompleted.mock.calls.length]).toEqual([
    1, 1, 0,
  ]);
  await module.markEntityAsCompleteFinal(week!, new Date(NOON));
  expect(updateOne).toHaveBeenLastCalledWith('d1', { isActive: false, dateCompleted: NOON, dateUpdated: NOON });
  expect([module.entities.length, onEntityCompleted.mock.calls.length]).toEqual([0, 1]);
});

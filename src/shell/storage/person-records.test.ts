/*
 * Checks how `PersonRecords` keeps the lists of several people apart while reads, changes and
 * switches of person overlap. `page()` builds one window with its own services; windows made in
 * the same test share `storage` and the service's records in `stored`, so one can act as another
 * tab or device. Tests hold replies back with `request()`, switch person or change `stored` in
 * between, and then answer or refuse. `settled()` lets the work run that nobody awaits, such as
 * the read that begins after a switch. `beforeEach` renews all shared state, so a test must set
 * its dates and records itself.
 */
import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../fake-services';
import { AppState } from '../hooks/app-state';
import { RequestError } from '../requests/request-error';
import type { RestServices } from '../requests/rest-service';
import { ActiveProfileService } from './active-profile-service';
import { CacheService } from './cache-service';
import { FakeStorage } from './fake-storage';
import { PersonRecords, type RecordKind } from './person-records';
import { personShown } from './person-shown';
import { StorageService } from './storage-service';

interface Illness {
  _id: string;
  name: string;
  grade?: number;
}

/**
 * The faked clock and the list's date in `user.dates` both start at NOON. A test that sets the
 * list's date to LATER says that the service has a newer list; without that, `refresh` may take
 * the mother's list as up to date and read nothing.
 */
const NOON = '2024-01-05T12:00:00.000Z';
const LATER = '2024-01-05T13:00:00.000Z';

/** the service's records, by person */
let stored: Record<string, Illness[]>;
let isOnLine: boolean;
let storage: FakeStorage;

/**
 * `kind` is spread over the defaults, so a key that is present with the value undefined also
 * replaces one: `page({ read: undefined })` gives a list without its own read.
 */
function page(kind: Partial<RecordKind<Illness>> = {}) {
  const services = fakeServices({
    appState: new AppState(),
    page: { storage },
    reports: { trackError: (error) => expect.unreachable(String(error)) },
    server: {
      // Has to be a getter: `services` isn't assigned yet while this object is built, and the
      // answer changes with each switch of person.
      get person(): string {
        return personShown(services);
      },
    },
    site: { isOnLine: () => isOnLine },
    user: { id: 'mother', dates: { illnesses: NOON } },
  });
  // These services must be in place before `PersonRecords` is created, because its constructor
  // already binds to the active profile and looks up the person shown.
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  // The clone acts like a fresh reply: a test can alter `stored` afterwards without changing
  // records that were already read. The person is looked up when the read begins, not when it
  // ends.
  const read = vi.fn(async () => structuredClone(stored[services.activeProfileService.getId() ?? 'mother']!));
  const records = new PersonRecords<Illness>(services, {
    key: 'illnesses',
    read,
    mapTexts: (illness, change) => ({ ...illness, name: change(illness.name) }),
    ...kind,
  });
  const choose = (id: string) => services.activeProfileService.setId(id);
  // Joins name and grade, so a record with grade 4 reads 'Angina4' and one without a grade
  // 'Angina'. Changes still being sent are included, as `items` contains them.
  const namesOf = () => records.items.map(({ name, grade = '' }) => name + grade);
  return { choose, namesOf, read, records, services };
}

/** Creates a request whose reply the test controls. */
function request<Reply>() {
  // The assertions hold because a promise runs its executor at once, so both functions are set
  // before `request` returns.
  let answer!: (reply: Reply) => void;
  let reject!: (error: RequestError) => void;
  const reply = new Promise<Reply>((resolve, refuse) => {
    [answer, reject] = [resolve, refuse];
  });
  return { send: () => reply, answer, refuse: () => reject(new RequestError('refused', 500)) };
}

/**
 * Waits for one real timer, by which time callbacks of promises that are already resolved have
 * run.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

beforeEach(() => {
  // Timers must stay real. If `setTimeout` were faked too, `settled` would never resolve.
  vi.useFakeTimers({ now: new Date(NOON), toFake: ['Date'] });
  [isOnLine, storage] = [true, new FakeStorage()];
  stored = { mother: [{ _id: 'm1', name: 'Angina' }], child: [{ _id: 'c1', name: 'Cough' }] };
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
});

test('a list that arrives after somebody else was chosen is neither shown nor stored', async () => {
  const { choose, namesOf, read, records } = page();
  const late = request<Illness[]>();
  read.mockImplementationOnce(late.send);
  const reading = records.refresh();
  choose('child');
  expect(namesOf()).toEqual([]);
  late.answer(stored.mother!);
  // The mother's late list is dropped in `#take`. `refresh` then notices the switch and starts
  // over, so this promise ends with the child's list.
  await reading;
  expect(namesOf()).toEqual(['Cough']);
  expect(storage.getItem('motherillnesses')).toBeNull();
});

test('a change of one person is never shown under another, and is there when they are chosen again', async () => {
  const { choose, namesOf, records, services } = page();
  await records.refresh();
  const kept = request<string>();
  const change = records.changeOne('m1', kept.send, (illness) => ({ ...illness, grade: 4 }));
  expect(namesOf()).toEqual(['Angina4']);
  choose('child');
  await settled();
  expect(namesOf()).toEqual(['Cough']);
  // Plays the service saving the change. Otherwise the read after the return to the mother would
  // bring back 'Angina' without a grade.
  stored.mother![0]!.grade = 4;
  kept.answer(LATER);
  await change;
  expect(namesOf()).toEqual(['Cough']);
  // The cached copy lacks the change, so it must not count as up to date.
  expect(services.cacheService.isObjectValidSafe('illnesses')).toBe(false);
  choose('mother');
  // Shown at once from the list kept for the mother, before the new read replies. After `settled`,
  // the same text has to come from the service.
  expect(namesOf()).toEqual(['Angina4']);
  await settled();
  expect(namesOf()).toEqual(['Angina4']);
});

test('what comes for somebody who was never shown is theirs', async () => {
  const { choose, namesOf, records } = page();
  await records.refresh();
  // `#of` finds the list by `server.person`, so an object with no other member is enough here. The
  // child's list is still empty, so the change yields 'Fever' alone.
  records.takeChange((illnesses) => [...illnesses, { _id: 'c2', name: 'Fever' }], { person: 'child' } as RestServices);
  expect(namesOf()).toEqual(['Angina']);
  choose('child');
  // Checked without waiting, because the read that `choose` has begun would replace this with the
  // service's 'Cough'.
  expect(namesOf()).toEqual(['Fever']);
});

test.each([
  ['after somebody else was chosen', 'choose answer'],
  ['before that, with a read on its way', 'read answer choose'],
  ['after one that is refused', 'change choose answer refuse'],
])('a change that was answered %s doesn’t come back over a newer one of another device', async (_when, steps) => {
  const { choose, namesOf, read, records, services } = page();
  await records.refresh();
  const [earlier, kept] = [request<string>(), request<string>()];
  const changes: Promise<unknown>[] = [];
  const change = ({ send }: typeof kept, grade: number) =>
    changes.push(records.changeOne('m1', send, (illness) => ({ ...illness, grade })).catch(() => {}));
  // Must be queued before the other change. `#settle` stops at the first unanswered edit, so the
  // answered grade 4 waits behind the 5 until that one is refused.
  if (steps.includes('change')) change(earlier, 5);
  change(kept, 4);
  const does: Record<string, () => void> = {
    answer: () => kept.answer(LATER),
    choose: () => choose('child'),
    read: () => {
      services.user.dates.illnesses = LATER;
      // This read never gets a reply, so the answered change stays in `edits` until the switch to
      // the child moves it into the mother's confirmed list. Left in `edits`, it would be applied
      // again over the newer grade 2.
      read.mockImplementationOnce(request<Illness[]>().send);
      void records.refresh();
    },
    refuse: earlier.refuse,
  };
  // The words are keys of `does`, run in order. 'change' has no entry there and is skipped, as it
  // was handled above.
  for (const step of steps.split(' ')) {
    does[step]?.();
    await settled();
  }
  await Promise.all(changes);
  stored.mother![0]!.grade = 2;
  choose('mother');
  await settled();
  expect(namesOf()).toEqual(['Angina2']);
});

test('what comes again unchanged stays the same record', async () => {
  stored.mother!.push({ _id: 'm2', name: 'Asthma' });
  const { namesOf, records, services } = page();
  const [angina, asthma] = await records.refresh();
  stored = {
    mother: [
      { _id: 'm1', name: 'Angina' },
      { _id: 'm2', name: 'Asthma', grade: 2 },
    ],
  };
  services.user.dates.illnesses = LATER;
  const again = await records.refresh();
  expect(namesOf()).toEqual(['Angina', 'Asthma2']);
  // `#addPage` compares contents: m1 is equal and keeps its object, while m2 has gained a grade
  // and becomes a new one. `===` is needed, since `toEqual` would accept a copy as well.
  expect([again[0] === angina, again[1] === asthma]).toEqual([true, false]);
});

test('without a connection nothing of one person stands in for another, and what was read stays', async () => {
  const { choose, namesOf, records } = page();
  await records.refresh();
  isOnLine = false;
  choose('child');
  await settled();
  expect([namesOf(), records.isUnread]).toEqual([[], true]);
  // `change` rejects before it calls `send`, which the unreachable callback proves.
  await expect(records.add(async () => expect.unreachable())).rejects.toMatchObject({ status: 0 });
  choose('mother');
  await records.refresh();
  expect(namesOf()).toEqual(['Angina']);
});

test('only a lost connection is told as one', async () => {
  const failWith = async (error: Error) => {
    const { records, services } = page({ read: () => Promise.reject(error) });
    // The default fake fails the test on any reported error, but here errors are expected.
    services.reports.trackError = () => {};
    await records.refresh();
    return records.problem;
  };
  expect(await failWith(RequestError.of({ status: 0 }))).toBe(texts.offlineModeMessage);
  expect(await failWith(RequestError.of({ status: 503 }))).toBe(texts.serverErrorMessage);
  expect(await failWith(RequestError.of({ status: 401 }))).toBe(texts.sessionExpiredError);
  expect(await failWith(new TypeError('server.vaccination is undefined'))).toBe(texts.generalError);
});

test('a list of the start that couldn’t be read is read again, and nothing passes for it until then', async () => {
  const { namesOf, records, services } = page({ read: undefined });
  const read = vi.fn(async () => structuredClone(stored.mother!));
  // The first two calls fail and the third succeeds: one at the start, then one for each turn of
  // the loop below.
  read.mockRejectedValueOnce(new RequestError('busy', 503)).mockRejectedValueOnce(new RequestError('busy', 503));
  const preloadData = (key: string) => {
    // Each call puts a new promise into `user.data`. `#loadAgain` compares that promise with the
    // one that failed, to tell whether the list was already requested again.
    services.user.data = { [key]: services.cacheService.getInitialData(key, read, []) };
  };
  services.serviceHooks = { preloadData } as never;
  preloadData('illnesses');
  await records.refresh();
  await records.change({ send: async () => added, accept: (items, item) => [...items, item] });
  // An answered change is shown, but doesn't make up for the list that was never read. 'Gout'
  // disappears once the third read brings the service's list, which lacks it.
  expect([namesOf(), records.isIncomplete]).toEqual([['Gout'], true]);
  for (const isIncomplete of [true, false]) {
    await records.refresh();
    expect(records.isIncomplete).toBe(isIncomplete);
  }
  expect([namesOf(), read.mock.calls.length]).toEqual([['Angina'], 3]);
  await records.refresh();
  expect(read).toHaveBeenCalledTimes(3);
});

test('a refused change is taken back whole and alone, whatever else has happened since', async () => {
  stored.mother!.push({ _id: 'm2', name: 'Asthma' });
  const { namesOf, records } = page();
  await records.refresh();
  const [removal, grade, addition] = [request<string>(), request<string>(), request<Illness>()];
  const removing = records.remove('m1', removal.send);
  const grading = records.changeOne('m2', grade.send, (illness) => ({ ...illness, grade: 5 }));
  const adding = records.add(addition.send);
  expect(namesOf()).toEqual(['Asthma5']);
  addition.answer({ _id: 'm3', name: 'Gout' });
  // The addition is answered but waits in `edits` behind the unanswered removal. It is shown all
  // the same, because `#draw` applies all edits.
  await adding;
  grade.refuse();
  await expect(grading).rejects.toMatchObject({ status: 0 });
  expect(namesOf()).toEqual(['Asthma', 'Gout']);
  removal.refuse();
  await expect(removing).rejects.toBeInstanceOf(RequestError);
  // 'Angina' returns to its old place, because the removal was only applied for display and never
  // to the confirmed list.
  expect(namesOf()).toEqual(['Angina', 'Asthma', 'Gout']);
});

test('a read that began before a change was stored doesn’t undo it', async () => {
  const { namesOf, read, records, services } = page();
  await records.refresh();
  services.user.dates.illnesses = LATER;
  const late = request<Illness[]>();
  read.mockImplementationOnce(late.send);
  const reading = records.refresh();
  // Answered while the read is still out, so the removal stays in `edits` and is applied again to
  // the late list, which still has m1.
  await records.remove('m1', async () => LATER);
  late.answer([{ _id: 'm1', name: 'Angina' }]);
  await reading;
  expect(namesOf()).toEqual([]);
  expect(storage.getItem('motherillnesses')).toBe('[]');
});

test.each(['mother', 'child'])('what another device has changed appears after a return: %s', async (person) => {
  const { choose, namesOf, records, services } = page();
  choose(person);
  await records.refresh();
  await records.remove(stored[person]![0]!._id, async () => LATER);
  stored[person] = [{ _id: 'x', name: 'Flu' }];
  // The mother's copy keeps the date of its last read even after the removal, so LATER makes it
  // out of date. The child's list is read again in any case.
  services.user.dates.illnesses = LATER;
  services.appState.trigger('running', {});
  await settled();
  expect(namesOf()).toEqual(['Flu']);
});

test.each([
  ['browser’s storage', []],
  ['browser’s database', ['illnesses']],
])('a window that writes late hides nothing that another one has read: %s', async (_where, largeDbItems) => {
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems } });
  const [one, other] = [page(), page()];
  for (const { records } of [one, other]) await records.refresh();
  const late = request<string>();
  const change = one.records.changeOne('m1', late.send, (illness) => ({ ...illness, grade: 4 }));
  stored.mother = [
    { _id: 'm1', name: 'Angina', grade: 4 },
    { _id: 'm2', name: 'Flu' },
  ];
  other.services.user.dates.illnesses = LATER;
  await other.records.refresh();
  // Now `one` hands the cache its list, which lacks 'Flu', with the date of its own last read. If
  // it were dated LATER, the next window would take it as up to date and never show 'Flu'.
  late.answer(LATER);
  await change;
  await settled();
  const next = page();
  next.services.user.dates.illnesses = LATER;
  await next.records.refresh();
  expect(next.namesOf()).toEqual(['Angina4', 'Flu']);
});

const added = { _id: 'new', name: 'Gout' };
const changes: Record<string, (records: PersonRecords<Illness>) => Promise<unknown>> = {
  'nothing has happened': async () => {},
  'one was added that stands first': (records) =>
    records.add(async () => {
      stored.mother!.unshift(added);
      return added;
    }),
  'one was added that stands further back': (records) =>
    records.add(async () => {
      // Index 12 lies beyond the ten records that two pages of five have loaded by then.
      stored.mother!.splice(12, 0, added);
      return added;
    }),
  'one was deleted': (records) => records.remove('m2', async () => void stored.mother!.splice(2, 1)),
};
const returns: Record<string, (of: ReturnType<typeof page>) => void> = {
  'goes on': () => {},
  'has looked at somebody else': ({ choose }) => {
    choose('child');
    choose('mother');
  },
  'was away': ({ services }) => {
    services.user.dates.illnesses = LATER;
    services.appState.trigger('running', {});
  },
};

test.each(Object.keys(changes).flatMap((change) => Object.keys(returns).map((way) => [change, way] as const)))(
  'a long list can be read to its end: %s, and the patient %s',
  async (change, way) => {
    stored.mother = Array.from({ length: 14 }, (_, index) => ({ _id: `m${index}`, name: `Flu ${index}` }));
    const readPage = async (skip: number) => structuredClone(stored.mother!.slice(skip, skip + 5));
    const opened = page({ read: () => readPage(0), page: { size: 5, read: readPage } });
    const { records } = opened;
    await records.refresh();
    await records.readMore();
    await changes[change]!(records);
    returns[way]!(opened);
    await settled();
    // Ten records were loaded and one may have been deleted, which leaves nine. A new read must
    // fetch both pages again and not fall back to the first five.
    expect(records.items.length).toBeGreaterThanOrEqual(9);
    // After the deletion of m2, nine loaded records remain, so the next page starts at index 9,
    // which is now m10. Skipping ten would miss it. Four records arrive, fewer than five, and
    // `hasMore` becomes false.
    while (records.hasMore) await records.readMore();
    // Sorted, because added records may stand elsewhere in the list than on the service. Ids that
    // occur twice would still be noticed.
    const idsOf = (illnesses: readonly Illness[]) => illnesses.map(({ _id }) => _id).sort();
    expect(idsOf(records.items)).toEqual(idsOf(stored.mother));
  },
);

test.each([
  ['has deleted the record', [], 404, 'This was ended or deleted on another device.'],
  [
    'has deleted the record, and the service stumbles over that',
    [],
    500,
    'This was ended or deleted on another device.',
  ],
  ['has changed it', [{ _id: 'm1', name: 'Flu' }], 400, 'You are currently offline. Please try again later.'],
  ['is out of reach as well', [], 0, 'You are currently offline. Please try again later.'],
])(
  'a change fails, as another device %s: the patient reads what is so, and the list',
  async (_what, left, status, text) => {
    const { namesOf, records, services } = page();
    await records.refresh();
    services.pageLife.catchUp = async () => {
      // With the new date, the next `refresh` reads the list again; the copy from the start still
      // contains m1.
      services.user.dates.illnesses = LATER;
    };
    stored.mother = left;
    const refuse = async () => Promise.reject(new RequestError('refused', status));
    await expect(records.changeOne('m1', refuse)).rejects.toMatchObject({ message: text });
    // With status 0 the list isn't replaced, so 'Angina' stays although the service no longer has
    // it.
    expect(namesOf()).toEqual(status ? left.map(({ name }) => name) : ['Angina']);
  },
);

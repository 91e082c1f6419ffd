/*
 * These tests drive `ConditionRecords` through optimistic changes, rollback, paging and search,
 * against an in-memory service. `open` builds that service around the variables `active`, `past`,
 * `isRefusing` and `isOnLine`, which `beforeEach` resets, and fills the lists on the page before
 * it returns. The service reads these variables at each request, so a test that alters them after
 * `open` changes what the service knows or answers, while the page still holds its earlier lists.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { AppState } from '../../shell/hooks/app-state';
import { RecordSender } from '../../shell/requests/record-sender';
import { RequestError } from '../../shell/requests/request-error';
import type { Filter } from '../../shell/requests/rest-service';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { isFilterMatchingEntity } from '../../shell/storage/filter-matcher';
import { personShown } from '../../shell/storage/person-shown';
import { StorageService } from '../../shell/storage/storage-service';
import type { Condition, ConditionNote } from '../model/condition';
import { ConditionRecords } from './condition-records';

const NOON = '2024-01-05T12:00:00.000Z';

/**
 * The ids of the children derive from the condition: `a1` has the symptom `a1-s` and the note
 * `a1-n`. The symptom's severity, 2, differs from the condition's, 3, so a rollback of one can't
 * be mistaken for a rollback of the other.
 */
const illness = (_id: string, name: string, isActive: boolean, symptom = 'Fever'): Condition => ({
  _id,
  name,
  isActive,
  severity: 3,
  dateCreated: NOON,
  dateUpdated: NOON,
  symptoms: [{ _id: `${_id}-s`, name: symptom, isActive, severity: 2, dateCreated: NOON, dateUpdated: NOON }],
  notes: [{ _id: `${_id}-n`, text: 'Worse at night', type: 1, dateCreated: NOON, dateUpdated: NOON }],
});

let isRefusing: boolean;
let isOnLine: boolean;
/**
 * Past conditions on the service. `open` puts only the first five on the page, so a test that
 * needs other ones must assign them before it calls `open`.
 */
let past: Condition[];
/** Active conditions on the service. Some of them are possibly not on the page yet. */
let active: Condition[];

async function open() {
  const storage = new FakeStorage();
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  // Reads the flag at the moment of the call, not when the reply is awaited. A test can therefore
  // refuse a single request by setting the flag just around it.
  const answer = async () => {
    if (isRefusing) throw new RequestError('refused', 400);
    return { dateUpdated: NOON };
  };
  const child = { add: answer, updateOne: answer, deleteOne: answer };
  // Without paging the limit is 0, and a read of past conditions then returns nothing. A read of
  // active conditions ignores the paging.
  const getWhere = vi.fn(async (filter: Filter, { paging } = { paging: { skip: 0, limit: 0 } }) => {
    // `isActive` only chooses between the two arrays. What remains, such as the `$or` of a search,
    // is matched against the past conditions.
    const { isActive, ...query } = filter;
    if (isRefusing) throw new RequestError('refused', 500);
    if (isActive) return active;
    const found = past.filter((condition) => isFilterMatchingEntity(query, condition as never));
    // The filter comes before the paging, so `skip` counts matches. With seven matches, a skip of
    // 5 and a limit of 5 return the last two.
    return found.slice(paging.skip, paging.skip + paging.limit);
  });
  const services = fakeServices({
    appState: new AppState(),
    page: { storage },
    requests: { postJSON: answer as never },
    server: {
      // This has to be a getter: `services` isn't initialized yet while this object is being
      // built, and the person can change during a test.
      get person(): string {
        return personShown(services);
      },
      condition: { updateOne: answer, deleteOne: answer, getWhere } as never,
      symptom: child as never,
      note: child as never,
    },
    site: { isOnLine: () => isOnLine },
    user: { id: 'u1', dates: {} },
  });
  // The keys are the ones that `ConditionRecords` gives its lists. `slice` makes arrays of their
  // own, so adding to or removing from `active` later changes the service but not these lists.
  const lists = {
    activeConditions: active.slice(),
    oldConditions: past.slice(0, 5),
  };
  // Replaces the preloaded data as a whole. With `ofChild` every list is empty, which stands for
  // another person without conditions.
  const load = (ofChild = false) => {
    const promises = Object.entries(lists).map(([name, list]) => [name, Promise.resolve(ofChild ? [] : list)]);
    services.user.data = Object.fromEntries(promises);
  };
  load();
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  services.recordSender = new RecordSender();
  const records = new ConditionRecords(services);
  await Promise.all([records.active.refresh(), records.past.all.refresh()]);
  // Index 0 holds the active names, index 1 the past ones that are shown, which during a search
  // are the matches.
  const names = () => [records.active.items, records.past.shown.items].map((list) => list.map(({ name }) => name));
  return { cacheService: services.cacheService, getWhere, lists, load, names, records, services };
}

beforeEach(() => {
  texts.unknownConditionLower = 'unknown condition';
  [isRefusing, isOnLine] = [false, true];
  active = [illness('a1', 'Asthma', true), illness('a2', 'Gout', true)];
  // The ids run from `p0` to `p6`. `Cough (dry)` and `Burn` lie beyond the first five, so only the
  // service knows them at first. `p1` alone has a rash, and `p2` has no name.
  past = ['Flu', 'Measles', '', 'Mumps', 'Cold', 'Cough (dry)', 'Burn'].map((name, index) =>
    illness(`p${index}`, name, false, index === 1 ? 'Rash' : 'Fever'),
  );
});

test.each([false, true])('what has ended stands among the past ones; refused: %s', async (isRefused) => {
  const { names, records } = await open();
  isRefusing = isRefused;
  // Not awaited yet, because the next check is about the lists before the service has answered.
  const ending = records.complete(records.find('a1')!, new Date(NOON));
  expect(names()).toEqual([['Gout'], ['Flu', 'Measles', '', 'Mumps', 'Cold', 'Asthma']]);
  await ending.catch(() => {});
  if (isRefused)
    expect(names()).toEqual([
      ['Asthma', 'Gout'],
      ['Flu', 'Measles', '', 'Mumps', 'Cold'],
    ]);
  else expect(names()[0]).toEqual(['Gout']);
});

/**
 * Each entry starts one change and returns its promise. The ids must exist in the lists that
 * `beforeEach` prepares.
 */
const changes: Record<string, (records: ConditionRecords) => Promise<unknown>> = {
  'a new condition': (records) =>
    records.create({ name: 'Flu', severity: 3, startDate: NOON, symptoms: [], treatments: [] }),
  'another name': (records) => records.rename('a1', 'Cold'),
  'another severity': (records) => records.setSeverity('a1', 5),
  'an end': (records) => records.complete(records.find('a1')!, new Date(NOON)),
  'a deletion': (records) => records.remove(records.find('a1')!),
  'a deletion of a past one': (records) => records.remove(records.find('p1')!),
  'a new symptom': (records) => records.symptoms.add('a1', { name: 'Cough' }),
  'the end of a symptom': (records) => records.symptoms.change('a1', 'a1-s', { isActive: false, dateCompleted: NOON }),
  'a deletion of a symptom': (records) => records.symptoms.remove('a1', 'a1-s'),
  'a new note': (records) => records.notes.add('a1', { text: 'Better' }),
  'another note': (records) => records.notes.change('a1', 'a1-n', { text: 'Better' }),
  'a deletion of a note': (records) => records.notes.remove('a1', 'a1-n'),
};

// Combines each of the 12 changes with three ways to fail, which makes 36 tests.
test.each(
  Object.entries(changes).flatMap(([name, change]) =>
    (['refused', 'made without a line', 'refused under another person'] as const).map((fate) => ({
      name,
      fate,
      change,
    })),
  ),
)('$name that is $fate leaves everything as it was', async ({ change, fate }) => {
  const { lists, load, records, services } = await open();
  for (const [key, list] of Object.entries(lists)) await services.cacheService.addToCache(key, list);
  // A deep copy, so that a change made in place to a condition, symptom or note would show up in
  // the comparison at the end.
  const before = structuredClone(lists);
  [isRefusing, isOnLine] = [true, fate !== 'made without a line'];
  // The change is left pending, so that the person can be switched before its failure arrives.
  const changing = change(records);
  if (fate === 'refused under another person') {
    // The other person's data must be in place before the switch, or the lists could be filled
    // with the first person's conditions again.
    load(true);
    services.activeProfileService.setId('child');
    expect([records.active.items, records.past.all.items]).toEqual([[], []]);
  }
  await expect(changing).rejects.toMatchObject({ status: 0 });
  if (fate === 'refused under another person') {
    // The failure has arrived by now. Its rollback must not put the first person's conditions into
    // the other person's list.
    await records.active.refresh();
    expect(records.active.items).toEqual([]);
    load();
    services.activeProfileService.setId('u1');
    await Promise.all([records.active.refresh(), records.past.all.refresh()]);
  }
  expect({ activeConditions: records.active.items, oldConditions: records.past.all.items }).toEqual(before);
  // The cached lists must be rolled back too, not just those on the page.
  for (const [key, list] of Object.entries(before))
    expect(await services.cacheService.getFromCache(key, true)).toEqual(list);
});

/**
 * Written in lower case on purpose: `create` ignores case when it compares names, so this collides
 * with a stored `Flu`.
 */
const flu = { name: 'flu', severity: 3 as const, startDate: NOON, symptoms: [], treatments: [] };

test.each<[string, () => unknown, (records: ConditionRecords) => Promise<unknown>, string]>([
  [
    'a symptom that another device has added',
    () => active[0]!.symptoms.push(...illness('b', '', true, 'Cough').symptoms),
    (records) => records.symptoms.add('a1', { name: 'cough ' }),
    'You have already added a symptom with that name to this condition.',
  ],
  [
    'a symptom of a condition that another device has ended',
    () => active.shift(),
    (records) => records.symptoms.add('a1', { name: 'Cough' }),
    'This was ended or deleted on another device.',
  ],
  [
    'a note about it',
    () => active.shift(),
    (records) => records.notes.add('a1', { text: 'Better' }),
    'This was ended or deleted on another device.',
  ],
  [
    'a condition that another device has added',
    () => active.push(illness('b', 'Flu', true)),
    (records) => records.create(flu),
    'Already in your list, perhaps added on another device.',
  ],
])('%s isn’t added, and the patient reads why', async (_what, changeThere, add, text) => {
  const { records, services } = await open();
  // Comes after `open`, so the page doesn't know of the change and only a fresh read from the
  // service can reveal it.
  changeThere();
  const send = vi.spyOn(services.requests, 'postJSON');
  await expect(add(records)).rejects.toThrow(text);
  expect(send).not.toHaveBeenCalled();
});

// `Gout` is already on the page as `a2`, so it counts as seen. `create` rejects a name only if the
// condition bearing it is new since the form was opened.
test('several conditions may have one name', async () => {
  const { records, services } = await open();
  const send = vi.spyOn(services.requests, 'postJSON').mockResolvedValue({ condition: illness('b', 'Gout', true) });
  await records.create({ ...flu, name: 'Gout' });
  expect(send).toHaveBeenCalledOnce();
});

test('who has seen a note whose answer was lost, and writes the same again, has two', async () => {
  vi.useFakeTimers();
  const { load, lists, records, services } = await open();
  // Stores the note in any case. The first call brings the notes from one to two and loses its
  // reply; the second brings them to three and returns the note. Setting `isRefusing` also makes
  // later reads fail, so the sender can't find out that the first note was stored.
  const add = async (id: string, fields: object) => {
    const note = { ...fields, _id: `new-${active[0]!.notes!.length}` } as ConditionNote;
    active = active.map((one) => (one._id === id ? { ...one, notes: [...one.notes!, note] } : one));
    if (active[0]!.notes!.length > 2) return note;
    isRefusing = true;
    throw new RequestError('', 0);
  };
  services.server.note = { ...services.server.note, add } as never;
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it occurs.
  const first = expect(records.notes.add('a1', { text: 'Dizzy' }, {})).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(5000);
  await first;
  isRefusing = false;
  // Brings the stored note onto the page, so the patient has seen it before writing the same text
  // again. Each `add` also gets a new object as its last argument, so the second isn't a repeated
  // attempt from one form.
  lists.activeConditions = active;
  load();
  await records.active.refresh();
  await records.notes.add('a1', { text: 'Dizzy' }, {});
  expect(records.find('a1')!.notes!.map(({ text }) => text)).toEqual(['Worse at night', 'Dizzy', 'Dizzy']);
  vi.useRealTimers();
});

test('a refused change of a symptom leaves the other changes of its condition', async () => {
  const { records } = await open();
  isRefusing = true;
  const change = records.symptoms.change('a1', 'a1-s', { severity: 5 });
  // Only the symptom's request is refused, because the flag is off again before the severity is
  // sent. The rollback must restore the symptom's 2 and keep the condition's new 1.
  isRefusing = false;
  const grade = records.setSeverity('a1', 1);
  expect(records.find('a1')).toMatchObject({ severity: 1, symptoms: [{ severity: 5 }] });
  await expect(change).rejects.toMatchObject({ status: 0 });
  await grade;
  expect(records.find('a1')).toMatchObject({ severity: 1, symptoms: [{ severity: 2 }] });
});

// The second value lists how many conditions each further read adds. A full page leaves open
// whether more follow, so 5 conditions need one read that adds none. With 40, seven reads add five
// each and an eighth adds none.
test.each([
  [0, []],
  [5, [0]],
  [6, [1]],
  [40, [5, 5, 5, 5, 5, 5, 5, 0]],
])('%i past conditions come by pages', async (count, pages) => {
  past = Array.from({ length: count }, (_, index) => illness(`p${index}`, `Flu ${index}`, false));
  const { getWhere, names, records } = await open();
  const sizes: number[] = [];
  while (records.past.all.hasMore) {
    const before = names()[1]!.length;
    await records.past.all.readMore();
    sizes.push(names()[1]!.length - before);
    expect(getWhere.mock.lastCall![1].paging).toEqual({ skip: before, limit: 5 });
  }
  expect([sizes, names()[1]]).toEqual([pages, past.map(({ name }) => name)]);
});

// `rash` is found through a symptom, and `(` must be taken literally although it is a special
// character in patterns. `unk` matches the words shown for a condition without a name, so it finds
// the one with an empty name.
test.each([
  ['FLU', ['Flu']],
  ['rash', ['Measles']],
  ['(', ['Cough (dry)']],
  ['unk', ['']],
  ['x', []],
])('a search for "%s" looks through all past conditions', async (text, expected) => {
  const { names, records } = await open();
  expect(await records.past.search(text)).toBe('');
  expect(names()[1]).toEqual(expected);
  expect(await records.past.search('')).toBe('');
  expect(names()[1]).toHaveLength(5);
});

test('what was found is still there after a look at somebody else', async () => {
  const { names, records, services } = await open();
  await records.past.search('flu');
  const found = names()[1];
  for (const person of ['child', 'u1']) services.activeProfileService.show(person);
  await records.past.shown.refresh();
  expect([records.past.text, names()[1]]).toEqual(['flu', found]);
});

// `search` reports a failure by returning its message instead of rejecting; an empty string means
// success.
test('a search that fails changes nothing', async () => {
  const { names, records } = await open();
  isRefusing = true;
  expect(await records.past.search('flu')).toBe('refused');
  expect(names()[1]).toHaveLength(5);
});

test('a change makes the list of all conditions old, also one of a past condition', async () => {
  const { cacheService, records } = await open();
  // Stores the list anew before each change, since an earlier change would otherwise have made it
  // old already. The run without a change proves that the list is valid to begin with.
  const isValidAfter = async (change: () => Promise<unknown>) => {
    await cacheService.addToCache('allConditions', []);
    await change();
    return cacheService.isObjectValidSafe('allConditions');
  };
  expect(await isValidAfter(async () => {})).toBe(true);
  expect(await isValidAfter(() => records.setSeverity('a1', 1))).toBe(false);
  expect(await isValidAfter(() => records.remove(records.find('p1')!))).toBe(false);
});

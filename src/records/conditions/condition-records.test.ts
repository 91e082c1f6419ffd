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
import { StorageService } from '../../shell/storage/storage-service';
import type { Condition } from '../model/condition';
import { ConditionRecords } from './condition-records';

const NOON = '2024-01-05T12:00:00.000Z';

const illness = (_id: string, name: string, isActive: boolean, symptom = 'Fever'): Condition => ({
  _id,
  name,
  isActive,
  severity: 3,
  dateCreated: NOON,
  dateUpdated: NOON,
  symptoms: [{ _id: `${_id}-s`, name: symptom, isActive, severity: 2, dateCreated: NOON, dateUpdated: NOON }],
});

let isRefusing: boolean;
let past: Condition[];

async function open() {
  const storage = new FakeStorage();
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  const answer = async () => {
    if (isRefusing) throw new RequestError('refused', 400);
    return { dateUpdated: NOON };
  };
  const getWhere = vi.fn(async (filter: Filter, { paging }: { paging: { skip: number; limit: number } }) => {
    const { isActive, ...query } = filter;
    if (isRefusing) throw new RequestError('refused', 500);
    const found = past.filter((condition) => isFilterMatchingEntity(query, condition as never));
    return found.slice(paging.skip, paging.skip + paging.limit);
  });
  const services = fakeServices({
    appState: new AppState(),
    page: { storage },
    server: { condition: { updateOne: answer, deleteOne: answer, getWhere }, symptom: { updateOne: answer } } as never,
    site: { isOnLine: () => true },
    user: { id: 'u1', dates: {} },
  });
  services.user.data = {
    activeConditions: Promise.resolve([illness('a1', 'Asthma', true), illness('a2', 'Gout', true)]),
    oldConditions: Promise.resolve(past.slice(0, 5)),
  };
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  services.recordSender = new RecordSender(services);
  const records = new ConditionRecords(services);
  await Promise.all([records.active.refresh(), records.past.all.refresh()]);
  const names = () => [records.active.items, records.past.shown.items].map((list) => list.map(({ name }) => name));
  return { cacheService: services.cacheService, getWhere, names, records };
}

beforeEach(() => {
  texts.unknownConditionLower = 'unknown condition';
  isRefusing = false;
  past = ['Flu', 'Measles', '', 'Mumps', 'Cold', 'Cough (dry)', 'Burn'].map((name, index) =>
    illness(`p${index}`, name, false, index === 1 ? 'Rash' : 'Fever'),
  );
});

test.each([false, true])('what has ended stands among the past ones; refused: %s', async (isRefused) => {
  const { names, records } = await open();
  isRefusing = isRefused;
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

test('a refused change of a symptom leaves the other changes of its condition', async () => {
  const { records } = await open();
  isRefusing = true;
  const change = records.symptoms.change('a1', 'a1-s', { severity: 5 });
  isRefusing = false;
  const grade = records.setSeverity('a1', 1);
  expect(records.find('a1')).toMatchObject({ severity: 1, symptoms: [{ severity: 5 }] });
  await expect(change).rejects.toMatchObject({ status: 0 });
  await grade;
  expect(records.find('a1')).toMatchObject({ severity: 1, symptoms: [{ severity: 2 }] });
});

test('past conditions come by pages, and the next one begins where the last has ended', async () => {
  const { getWhere, names, records } = await open();
  expect(records.past.all.hasMore).toBe(true);
  await records.past.all.readMore();
  expect(getWhere.mock.calls[0]![1].paging).toEqual({ skip: 5, limit: 5 });
  expect([names()[1]!.length, records.past.all.hasMore]).toEqual([7, false]);
});

test.each([
  ['FLU', ['Flu']],
  ['rash', ['Measles']],
  ['(', ['Cough (dry)']],
  ['unk', ['']],
  ['x', []],
])('a search for "%s" looks through all past conditions', async (text, expected) => {
  const { names, records } = await open();
  expect(await records.past.search(text)).toBe(true);
  expect(names()[1]).toEqual(expected);
  expect(await records.past.search('')).toBe(true);
  expect(names()[1]).toHaveLength(5);
});

test('a search that fails changes nothing', async () => {
  const { names, records } = await open();
  isRefusing = true;
  expect(await records.past.search('flu')).toBe(false);
  expect(names()[1]).toHaveLength(5);
});

test('a change makes the list of all conditions old, also one of a past condition', async () => {
  const { cacheService, records } = await open();
  const isValidAfter = async (change: () => Promise<unknown>) => {
    await cacheService.addToCache('allConditions', []);
    await change();
    return cacheService.isObjectValidSafe('allConditions');
  };
  expect(await isValidAfter(async () => {})).toBe(true);
  expect(await isValidAfter(() => records.setSeverity('a1', 1))).toBe(false);
  expect(await isValidAfter(() => records.remove(records.find('p1')!))).toBe(false);
});

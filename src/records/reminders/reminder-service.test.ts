/*
 * Runs the reminder service, and the screens built on it, against a simulated server and simulated
 * browser storage. `stored` is what the server has, while `fate` and `refusal` decide how `ajax`
 * treats changes and reads. Each call of `open` builds new services over the same `storage`, so it
 * can stand for a second window or for a later start. The tests then compare the doses that a
 * window still lists with the answers that have arrived in `stored`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { nextTick } from 'vue';
import { calendar, texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { AppState } from '../../shell/hooks/app-state';
import { RequestError } from '../../shell/requests/request-error';
import type { RequestOptions } from '../../shell/requests/requests';
import { serveWhoIsShown } from '../../shell/requests/server-of';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { PersonRecords } from '../../shell/storage/person-records';
import { StorageService } from '../../shell/storage/storage-service';
import type { Treatment, TreatmentItem, TreatmentPastTime } from '../model/treatment';
import { RemindersMainViewModel } from './main/reminders-main-view-model';
import { publishReminderNames } from './names-for-scripts';
import { ReminderViewModel } from './reminder/reminder-view-model';
import { ReminderService } from './reminder-service';

const NOON = '2024-03-05T12:00:00.000Z';
/**
 * Counts hours back from noon: `hour(5)` is 07:00 UTC, and a negative number lies ahead, so
 * `hour(-14)` is 02:00 UTC on the next day.
 */
const hour = (time: number) => new Date(Date.parse(NOON) - time * 3_600_000).toISOString();

/**
 * By default an item has five single doses, from 07:00 to 11:00 UTC, all already past at noon and
 * unanswered. The name is also the id, so a test can find an item by either.
 */
const medicine = (_id: string, fields: Partial<TreatmentItem> = {}): TreatmentItem => ({
  _id,
  name: _id,
  isActive: true,
  type: 1,
  dateCreated: NOON,
  dateUpdated: NOON,
  scheduledTimes: [5, 4, 3, 2, 1].map(hour),
  recurrence: { weeklyDays: [] },
  pastTimes: [],
  ...fields,
});

const treatment = (items: TreatmentItem[]): Treatment => ({
  _id: 't1',
  conditionId: 'c1',
  conditionName: 'Flu',
  conditionDateCreated: NOON,
  isActive: true,
  dateCreated: NOON,
  dateUpdated: NOON,
  items,
});

/** Treatment on the service. It belongs to the person who is shown at the start of a test. */
let stored: Treatment;
/**
 * What happens to a request that changes something: `stored` saves it and replies, `refused` and
 * `busy` fail without saving, `lost` saves but fails, `away` fails as if offline, and `closed`
 * gets no reply until the test decides.
 */
let fate: 'stored' | 'refused' | 'busy' | 'lost' | 'away' | 'closed';
/** rejects the request of a page that was closed */
let giveUp: () => void;
/** lets the service store the answer that the closed page has sent */
let arriveLate: () => void;
let storage: FakeStorage;
/**
 * One entry for each request, reads included, so the length also tells how many requests have been
 * sent.
 */
let persons: (string | undefined)[];
/** HTTP status with which the service refuses to return records */
let refusal: number | undefined;

/**
 * Returns the object inside `stored` itself, not a copy, so assigning to it changes what the
 * server has.
 */
const itemOf = (url: string) => stored.items.find(({ _id }) => url.endsWith(`/${_id}`))!;

async function ajax(url: string, { body, method, person }: RequestOptions = {}): Promise<unknown> {
  persons.push(person);
  // Lets a turn of the event loop pass before the server acts. What a test checks right after
  // calling `answer`, without awaiting, is therefore the state before any reply.
  await new Promise((resolve) => setImmediate(resolve));
  if (method === 'GET') {
    if (refusal) throw new RequestError('unknown', refusal);
    expect(decodeURIComponent(url)).toBe('treatment/where/{"conditionId":{"$objectId":"c1"}}');
    // Copies the data, as a real reply would, so that a window can't change `stored` through a
    // shared object.
    return structuredClone([stored]);
  }
  if (fate === 'refused') throw new RequestError('refused', 400);
  if (fate === 'busy') throw new RequestError('too many requests', 429);
  // The page was closed while it was sending, so it gets no reply.
  if (fate === 'closed')
    return new Promise((_, reject) => {
      // Fields in the body replace the stored ones as a whole. A late `pastTimes` thus overwrites
      // answers that were stored in the meantime.
      arriveLate = () => void Object.assign(itemOf(url), structuredClone(body));
      giveUp = () => reject(new RequestError('offline', 0));
    });
  if (fate === 'away') throw new RequestError('offline', 0);
  // Saving comes before the check for `lost`: the server has the answer although the window sees
  // an error. With `away`, the error comes first and nothing is saved.
  Object.assign(itemOf(url), structuredClone(body));
  if (fate === 'lost') throw new RequestError('gateway', 504);
  return itemOf(url);
}

/** Opens the application in a new window. */
async function open() {
  const services = fakeServices({
    appState: new AppState(),
    dialogs: { checkForOffline: () => false, showMessage: async () => {} },
    page: { storage },
    requests: { ajax: ajax as never, apiUrl: (path) => path },
    site: { isOnLine: () => true },
    user: { id: 'u1', dates: {} },
  });
  // A copy of what the server has at this moment, so a window opened later starts with the answers
  // recorded until then.
  services.user.data = { activeTreatments: Promise.resolve([structuredClone(stored)]) };
  services.activeProfileService = new ActiveProfileService(services);
  serveWhoIsShown(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  const active = new PersonRecords<Treatment>(services, { key: 'activeTreatments' });
  services.treatmentRecords = { active } as never;
  const service = new ReminderService(services);
  services.reminderService = service;
  // Awaited so that the treatments are there when a test reads `doses` directly after `open`.
  await active.refresh();
  return { service, services };
}

/**
 * Lists the planned times of all answers, skipped doses included, in the order in which the server
 * has them.
 */
const taken = ({ pastTimes = [] }: { pastTimes?: TreatmentPastTime[] }) =>
  pastTimes.map(({ assignedDate }) => assignedDate);

beforeEach(() => {
  // Fakes only the date and `setTimeout`. `setImmediate` stays real, because `ajax` waits for it
  // and would otherwise never reply.
  vi.useFakeTimers({ now: new Date(NOON), toFake: ['Date', 'setTimeout'] });
  calendar.update();
  storage = new FakeStorage();
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  // Simulates Web Locks, which all windows of a browser share.
  const last = new Map<string, Promise<unknown>>();
  const request = (name: string, work: () => Promise<unknown>) => {
    // Work under the same name starts only when the work before it has ended. Other names don't
    // wait for it.
    const result = Promise.resolve(last.get(name)).then(work);
    // The next in line waits for a promise that can't fail, so a failed holder doesn't block it.
    // The caller still gets the error through `result`.
    last.set(
      name,
      result.catch(() => {}),
    );
    return result;
  };
  vi.stubGlobal('navigator', { locks: { request } });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  [stored, fate, persons, refusal] = [treatment([medicine('Aspirin')]), 'stored', [], undefined];
});
afterEach(() => void vi.useRealTimers());

test('five doses answered in quick succession, in two windows, are all recorded', async () => {
  const [one, other] = [await open(), await open()];
  // Both lists are read before the first answer, because `doses` shrinks with each one and the
  // indexes would shift.
  const [doses, same] = [one.service.doses, other.service.doses];
  const answers = doses.slice(0, 3).map((dose) => one.service.answer([dose], false));
  // The second window skips the last two doses, those of 10:00 and 11:00, while the first window's
  // three answers are still on their way.
  answers.push(...same.slice(3).map((dose) => other.service.answer([dose], true)));
  // Both windows know all answers immediately, even before the service has stored them.
  expect([one.service.doses, other.service.doses]).toEqual([[], []]);
  await Promise.all(answers);
  expect(taken(stored.items[0]!)).toEqual([5, 4, 3, 2, 1].map(hour));
  expect(stored.items[0]!.pastTimes!.map(({ isSkipped }) => isSkipped)).toEqual([false, false, false, true, true]);
});

test('of two windows that answer at the same moment, neither loses what the other keeps on the device', async () => {
  const [one, other] = [await open(), await open()];
  // No change gets a reply or reaches `stored`, so only the storage of the device can tell a new
  // window about the answers.
  fate = 'closed';
  void one.service.answer([one.service.doses[0]!], false);
  const justWritten = Array.from({ length: storage.length }, (_, index) => storage.key(index));
  const readAll = storage.getItem.bind(storage);
  // Hides all entries present after the first answer, as if the second window had read the storage
  // a moment too early. An answer written back from such a reading must not erase the first one.
  const read = vi
    .spyOn(storage, 'getItem')
    .mockImplementation((key) => (justWritten.includes(key) ? null : readAll(key)));
  void other.service.answer([other.service.doses[1]!], false);
  read.mockRestore();
  // Of five doses, each window has answered one, which leaves three.
  expect((await open()).service.count).toBe(3);
  await vi.waitFor(() => expect(persons).toHaveLength(2));
});

// A refusal with status 400 is final, so the dose is open again and five are left. After the other
// failures the dose stays off the list, whether the server has stored it or not.
test.each<[typeof fate, number, number]>([
  ['refused', 0, 5],
  ['busy', 0, 4],
  ['away', 0, 4],
  ['lost', 1, 4],
])('an answer that is %s is recorded %i times, and %i doses are left', async (outcome, recorded, left) => {
  const { service } = await open();
  fate = outcome;
  const answer = service.answer([service.doses[0]!], false);
  // Before any reply, the dose is gone from the list in all four cases.
  expect(service.doses).toHaveLength(4);
  await answer.catch(() => {});
  expect([taken(stored.items[0]!).length, service.doses.length]).toEqual([recorded, left]);
});

test.each(['closed', 'away', 'lost'] as const)(
  'what was taken on a page that is %s is recorded at the next start, once',
  async (how) => {
    const { service } = await open();
    fate = how;
    const answer = service.answer([service.doses[0]!], false);
    // The first request reads the treatment and the second sends the answer. Only then is there
    // something to break off.
    await vi.waitFor(() => expect(persons.length).toBeGreaterThan(1));
    // With `closed`, the promise settles only after `giveUp`, so awaiting it here would hang.
    if (how !== 'closed') await answer;
    fate = 'stored';
    // Removes the Web Locks. A browser releases the locks of a closed window, but this test doesn't really close the
    // first window.
    vi.stubGlobal('navigator', {});
    vi.setSystemTime(Date.now() + 60_000);
    const next = await open();
    // After `closed` and `away`, the server doesn't have the answer yet, so the new window can
    // know of it only from the device.
    expect(next.service.count).toBe(4);
    await next.service.sendUnsent();
    // A second round must find the answer already recorded and add nothing.
    await next.service.sendUnsent();
    expect([next.service.count, taken(stored.items[0]!)]).toEqual([4, [hour(5)]]);
    // The request of the first page fails only now. The page must not report this error, because the next page has
    // stored the answer.
    if (how === 'closed') giveUp();
    await answer;
  },
);

test('what a closed page has sent arrives late, and undoes no dose that was taken since', async () => {
  const { service } = await open();
  fate = 'closed';
  void service.answer([service.doses[0]!], false);
  await vi.waitFor(() => expect(persons.length).toBeGreaterThan(1));
  fate = 'stored';
  vi.stubGlobal('navigator', {});
  const next = await open();
  // The new window knows from the device that the dose of 07:00 is taken, so its first open dose
  // is the one of 08:00.
  const answer = next.service.answer([next.service.doses[0]!], false);
  // Moves the fake clock on second by second, with a real turn of the event loop after each, so
  // that timers and replies can alternate. Halfway, the old request arrives with a list from
  // before the dose of 08:00 was taken. In the end both doses must be recorded.
  for (let second = 0; second < 50; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    await new Promise((resolve) => setImmediate(resolve));
    if (second === 25) arriveLate();
  }
  await answer;
  expect(taken(stored.items[0]!)).toEqual([5, 4].map(hour));
});

test.each([
  ['the same window', 0],
  ['another window', 1],
])('a dose that breaks off holds up no other medicine of its illness, in %s', async (_, index) => {
  // Both medicines belong to one treatment, so their answers concern the same record on the
  // server.
  stored = treatment([medicine('Aspirin'), medicine('Drops')]);
  const windows = [await open(), await open()].map(({ service }) => service);
  const take = (window: number, name: string) =>
    windows[window]!.answer([windows[window]!.doses.find(({ item }) => item.name === name)!], false);
  fate = 'away';
  await take(0, 'Aspirin');
  fate = 'stored';
  // Not awaited: the next check is that Drops is recorded while Aspirin is still unsent.
  void take(index, 'Drops');
  await vi.waitFor(() => expect(stored.items.map(taken)).toEqual([[], [hour(5)]]));
  // The time that the unsent answer for Aspirin gets to be sent again, without any further action
  // by the patient.
  await vi.advanceTimersByTimeAsync(60_000);
  await vi.waitFor(() => expect(stored.items.map(taken)).toEqual([[hour(5)], [hour(5)]]));
});

test('nor does it at the next start', async () => {
  stored = treatment([medicine('Aspirin'), medicine('Drops')]);
  const { service } = await open();
  const take = (name: string) => service.answer([service.doses.find(({ item }) => item.name === name)!], false);
  fate = 'away';
  await take('Aspirin');
  // Now even reading fails, so the answer for Drops stays on the device as well, and the next
  // start finds two unsent answers.
  refusal = 503;
  await take('Drops');
  [fate, refusal] = ['stored', undefined];
  const next = await open();
  void next.service.sendUnsent();
  // Drops arrives first although it was answered later, so the answer that broke off before
  // doesn't hold it up.
  await vi.waitFor(() => expect(stored.items.map(taken)).toEqual([[], [hour(5)]]));
  await vi.advanceTimersByTimeAsync(40_000);
  await vi.waitFor(() => expect(stored.items.map(taken)).toEqual([[hour(5)], [hour(5)]]));
});

test('who changes the dates of a medicine waits for what was just taken of it', async () => {
  const { service } = await open();
  void service.answer([service.doses[0]!], false);
  // Waiting for the unsent answers of this item must be enough, which is why the promise of
  // `answer` itself isn't awaited.
  await service.sendUnsent('Aspirin');
  expect(taken(stored.items[0]!)).toEqual([hour(5)]);
});

test('a script may take over how answers are recorded, and pass them on', async () => {
  const { service, services } = await open();
  const module: { completeTodo?(...facts: unknown[]): Promise<void> } = {};
  services.moduleService = { getModuleByName: () => module } as never;
  publishReminderNames(services);
  // Taken out before the replacement below, so this is the original function, to which the
  // script's function passes its arguments on.
  const { completeTodo } = module;
  const asked = vi.fn((...facts: unknown[]) => completeTodo!(...facts));
  // `answer` compares the module's current `completeTodo` with the original and, as they now
  // differ, calls this one. The original records through the earlier `answer`, so passing on
  // doesn't lead back here in a loop.
  module.completeTodo = asked;
  await service.answer([service.doses[1]!], true);
  const answer = { isOnTime: true, isSkipped: true, assignedDate: hour(4) };
  expect(asked.mock.calls).toEqual([['t1', stored.items[0]!._id, [answer]]]);
  expect(stored.items[0]!.pastTimes).toEqual([answer]);
});

test('a service that doesn’t tell what it has gets the dose all the same', async () => {
  // Set before the window opens, so the window knows of this answer and its open doses begin at
  // 08:00.
  stored.items[0]!.pastTimes = [{ isOnTime: true, isSkipped: true, assignedDate: hour(5) }];
  const { service } = await open();
  refusal = 404;
  // With reads refused, the window has to build on its own list. Since the list is replaced as a
  // whole, the result must contain 07:00 as well as the new answers for 08:00 and 09:00.
  await Promise.all(service.doses.slice(0, 2).map((dose) => service.answer([dose], false)));
  expect(taken(stored.items[0]!)).toEqual([5, 4, 3].map(hour));
});

test('a service that is too busy to tell what it has loses nothing that another device has answered', async () => {
  const { service } = await open();
  // Set after the window has opened, so the window doesn't know of this answer. Sending its own
  // list without reading first would delete it.
  stored.items[0]!.pastTimes = [{ isOnTime: true, isSkipped: false, assignedDate: hour(5) }];
  refusal = 429;
  await service.answer([service.doses[1]!], false);
  refusal = undefined;
  await service.sendUnsent();
  expect(taken(stored.items[0]!)).toEqual([5, 4].map(hour));
});

test('a device without any room sends what was taken all the same', async () => {
  const { service } = await open();
  vi.stubGlobal('reportError', () => {});
  // From here on nothing can be kept on the device, so the answer has to reach the server
  // directly.
  vi.spyOn(storage, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError');
  });
  await service.answer([service.doses[0]!], false);
  expect(taken(stored.items[0]!)).toEqual([hour(5)]);
});

test.each([-24, 24])('with a device clock that is wrong by %d hours, the same doses are due', async (hours) => {
  // Planned for 26 and 3 hours after noon, and for 3 and 26 hours before it.
  stored = treatment([medicine('Aspirin', { scheduledTimes: [-26, -3, 3, 26].map(hour) })]);
  // `calendar.now` gives the true time, while the clock of the device is set a day behind or
  // ahead.
  const clock = vi.spyOn(calendar, 'now').mockImplementation(() => new Date(NOON));
  vi.setSystemTime(hour(-hours));
  calendar.update();
  const { service, services } = await open();
  const list = new RemindersMainViewModel(services, () => {});
  const due = [service.count, list.todosRecent.length, list.todosRecent.filter((dose) => list.isLate(dose)).length];
  clock.mockRestore();
  list.dispose();
  // Three doses are due, all but the one in 26 hours. Two of them are today's, and of these only
  // the one from three hours ago is late.
  expect(due).toEqual([3, 2, 1]);
});

test.each([
  [true, false, 'is taken'],
  [false, true, 'stays taken, and who skips it reads so'],
])('skipped (%s) on one device and then (%s) on the other, it %s', async (first, second) => {
  const [one, other] = [await open(), await open()];
  // Both windows pick the same dose before either answers, so the second acts on a list that is
  // out of date.
  const [dose, same] = [one.service.doses[0]!, other.service.doses[0]!];
  await one.service.answer([dose], first);
  const answer = other.service.answer([same], second);
  // Skipping a dose that is already taken is rejected with a text for the patient, and the stored
  // answer stays as it was.
  if (second) await expect(answer).rejects.toThrow(texts.doseTakenBefore);
  else await answer;
  expect(stored.items[0]!.pastTimes).toEqual([{ isOnTime: true, isSkipped: false, assignedDate: hour(5) }]);
  expect(other.service.doses).toHaveLength(4);
});

test('at midnight a new day begins, also in a list that stays open', async () => {
  const tomorrow = [14, 20].map((time) => hour(-time));
  stored = treatment([medicine('Aspirin', { scheduledTimes: [hour(1), ...tomorrow] })]);
  const { service, services } = await open();
  const list = new RemindersMainViewModel(services, () => {});
  await list.take(list.todosRecent[0]!);
  // Nothing is due any more, but the dose just taken is still shown under today, so tomorrow's two
  // doses don't take its place.
  expect([service.count, list.todosRecent.length, list.todosSkipped.length]).toEqual([0, 1, 0]);
  // One hour past midnight UTC, before both doses of the new day.
  vi.setSystemTime(Date.parse(hour(-13)));
  calendar.update();
  await nextTick();
  // The dose taken yesterday has left the list and doesn't turn up among the missed ones.
  expect([service.count, list.todosRecent.length, list.todosSkipped.length]).toEqual([2, 2, 0]);
  list.dispose();
});

test('two doses of one minute need two answers', async () => {
  // `endAfter` counts for each time of day separately, so the two equal times give one dose each,
  // with the numbers 1 and 2.
  const once = {
    patternType: 1,
    dailyType: 1,
    days: 1,
    weeks: 1,
    rangeType: 1,
    endAfter: 1,
    endBy: NOON,
    weeklyDays: [],
  };
  const recurrence = once as TreatmentItem['recurrence'];
  stored = treatment([medicine('Drops', { scheduledTimes: [hour(1), hour(1)], recurrence })]);
  const { service, services } = await open();
  const list = new RemindersMainViewModel(services, () => {});
  const marks = () => list.todosRecent.map((dose) => list.isCompleted(dose));
  // The second row is pressed, but the first one is marked, because both rows have the same item and the same time.
  await list.take(list.todosRecent[1]!);
  expect([service.count, marks()]).toEqual([1, [true, false]]);
  // The same row again: the first dose is completed now, so this time the second one is marked.
  await list.take(list.todosRecent[1]!);
  expect([service.count, marks(), taken(stored.items[0]!).length]).toEqual([0, [true, true], 2]);
  list.dispose();
});

test('what is taken stays in its place, and the rows around it aren’t drawn anew', async () => {
  stored = treatment(['Aspirin', 'Drops', 'Syrup'].map((name) => medicine(name, { scheduledTimes: [hour(1)] })));
  const { services } = await open();
  const list = new RemindersMainViewModel(services, () => {});
  const before = list.todosRecent;
  await list.take(before[1]!);
  expect(before.map((dose) => list.isCompleted(dose))).toEqual([false, true, false]);
  // Must be the same array, not just an equal one, because a new array would render the rows
  // again. The taken dose keeps its place since doses of the same time are sorted by the order of
  // their items.
  expect(list.todosRecent).toBe(before);
  list.dispose();
});

test('who skips a dose hears what became of it', async () => {
  const { services } = await open();
  const tell = vi.fn();
  services.loadingTool = { tell } as never;
  const list = new RemindersMainViewModel(services, () => {});
  const [dose] = list.todosRecent;
  await list.skip(dose!);
  // Unlike a taken dose, a skipped one disappears from the list at once.
  expect(list.todosRecent).not.toContain(dose);
  expect(tell.mock.calls).toEqual([[texts.doseSkipped]]);
  list.dispose();
});

test('an answer belongs to whom it was given for, and others have their own doses', async () => {
  const { service, services } = await open();
  const answer = service.answer([service.doses[0]!], false);
  services.user.data = { activeTreatments: Promise.resolve([]) };
  // Changes the person shown while the answer is still on its way. The list must follow
  // immediately, but the requests must still name the person for whom the answer was given.
  services.activeProfileService.setId('child');
  expect(service.doses).toEqual([]);
  await answer;
  expect([...new Set(persons)]).toEqual(['u1']);
  expect(taken(stored.items[0]!)).toHaveLength(1);
});

test('nothing is due of what was stopped, and far away doses don’t count yet', async () => {
  const later = new Date(Date.parse(NOON) + 2 * 86_400_000).toISOString();
  stored = treatment([medicine('Stopped', { isActive: false }), medicine('Later', { scheduledTimes: [later] })]);
  const { service } = await open();
  // The dose in two days lies within the week that `doses` covers, but `count` leaves it out. The
  // stopped medicine adds to neither.
  expect([service.doses.length, service.count]).toEqual([1, 0]);
});

test.each<[typeof fate, boolean]>([
  ['stored', true],
  ['refused', false],
])('a dose taken on its own screen, with an answer that is %s, is taken in the list: %s', async (outcome, isTaken) => {
  const { services } = await open();
  const list = new RemindersMainViewModel(services, () => {});
  const own = new ReminderViewModel(services, {
    treatmentId: 't1',
    item: services.treatmentRecords.active.items[0]!.items[0]!,
  });
  fate = outcome;
  const taking = own.take(own.todosToday[1]!);
  // Looks up the second dose in each screen's own list, so it also shows whether a mark made on
  // one screen reaches the other.
  const marks = () =>
    [own, list].map((screen) => screen.isCompleted((screen === own ? own.todosToday : list.todosRecent)[1]!));
  expect(marks()).toEqual([true, true]);
  await taking;
  // A refusal removes the mark on both screens. The list has five rows either way, because a taken
  // dose stays visible.
  expect([marks(), list.todosRecent.length]).toEqual([[isTaken, isTaken], 5]);
  // A dose that is still listed under "Today" isn't listed as completed as well.
  expect(own.countOf('completed')).toBe(0);
  // Forgets the marks of doses just taken. Only a dose whose answer was recorded then counts as
  // completed, while a refused one is simply open.
  list.begin();
  expect(own.countOf('completed')).toBe(Number(isTaken));
  for (const screen of [own, list]) screen.dispose();
});

/*
 * Checks how changes to a treatment item travel from the form through the module to the record
 * lists and the service, with the real record classes and a simulated service. `open` wires the
 * services and loads the lists; `edit` opens a form alone and returns what it would save. Reads
 * resolve with `elsewhere`, while writes are noted in `sent` and stay open until the test calls
 * `answer`, so a test can look at the lists before and after the reply. Because a write may follow
 * a read, tests wait until `sent` has an entry before they answer. Today is Wednesday, 10 January
 * 2024, at noon, unless a test sets another time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { formatDate, texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { AppState } from '../../shell/hooks/app-state';
import { RecordSender } from '../../shell/requests/record-sender';
import { RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { CacheService } from '../../shell/storage/cache-service';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { StorageService } from '../../shell/storage/storage-service';
import { ConditionRecords } from '../conditions/condition-records';
import { ConditionCreatorService } from '../conditions/creator/condition-creator-service';
import type { NameSearchViewModel } from '../conditions/creator/name-search-view-model';
import type { Condition } from '../model/condition';
import type { Treatment, TreatmentItem, TreatmentRecurrence } from '../model/treatment';
import { TreatmentDetailsViewModel } from './creator/treatment-details-view-model';
import { TreatmentRepeatViewModel } from './creator/treatment-repeat-view-model';
import type { TreatmentSetDatesViewModel } from './creator/treatment-set-dates-view-model';
import { TreatmentList } from './list/treatment-list';
import { dueTimes } from './recurrence';
import { type TreatmentChanges, TreatmentModule } from './treatment-module';
import { TreatmentRecords } from './treatment-records';

const times = { dateCreated: '2024-01-02T07:00:00.000Z', dateUpdated: '2024-01-02T07:00:00.000Z' };

/**
 * Due daily at 08:00 and 20:00 from 2 January until `endBy`, with the first dose answered. The 7
 * milliseconds in the first time show whether an hour that nobody changed is kept exactly or built
 * anew. With `rangeType` 2 the end date counts; tests that count times instead set `rangeType` to
 * 1, which makes `endAfter` count.
 */
const tablets: TreatmentItem = {
  _id: 'i1',
  name: 'Tablets',
  isActive: true,
  type: 1,
  ...times,
  scheduledTimes: [new Date(2024, 0, 2, 8, 0, 0, 7).toISOString(), new Date(2024, 0, 2, 20).toISOString()],
  recurrence: {
    patternType: 1,
    dailyType: 1,
    days: 1,
    weeks: 1,
    rangeType: 2,
    endAfter: 10,
    endBy: new Date(2024, 1, 1).toISOString(),
    weeklyDays: [],
  },
  symptoms: [{ symptomId: 's1', symptomName: 'Cough' }],
  pastTimes: [{ isOnTime: true, isSkipped: false, assignedDate: new Date(2024, 0, 2, 8, 0, 0, 7).toISOString() }],
};
const flu: Condition = {
  _id: 'c1',
  name: 'Flu',
  isActive: true,
  severity: 3,
  ...times,
  symptoms: [{ _id: 's1', name: 'Cough', isActive: true, severity: 3, ...times }],
};
/**
 * Belongs to `flu` through `conditionId`, which is how `TreatmentRecords.of` finds it. It holds
 * the very object `tablets`, so after a rollback the lists can be compared with `[tablets]`.
 */
const treatment: Treatment = {
  _id: 't1',
  conditionId: 'c1',
  conditionName: 'Flu',
  conditionDateCreated: times.dateCreated,
  isActive: true,
  ...times,
  items: [tablets],
};

/** treatments as the simulated service has them now */
let elsewhere: Treatment[];

/** Replies to the last request; "refused" rejects it. */
let answer: (outcome?: 'refused') => void;

/**
 * Returns the module with the lists already loaded and `tablets` as the current item. `items`
 * reads the active list anew at each call, so it shows optimistic changes as well as rollbacks.
 */
async function open() {
  const storage = new FakeStorage();
  vi.stubGlobal('localStorage', storage);
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { featureSettings: { largeDbItems: [] } });
  const sent: unknown[] = [];
  // Each request replaces `answer`, so only the latest one can be answered. An earlier request
  // that is still open then stays open.
  const reply = (result: object) =>
    new Promise<never>((resolve, reject) => {
      answer = (outcome) => (outcome ? reject(new RequestError('no', 400)) : resolve(result as never));
    });
  // The body is the last argument of an update, so `at(-1)` notes it without regard to the ids
  // before it.
  const change = (...request: unknown[]) => {
    sent.push(request.at(-1));
    return reply({ dateUpdated: '2024-01-10T12:00:01.000Z' });
  };
  // Replies as the service does for an item without planned doses: with an id of its own and an
  // empty list of times.
  const add = (_parent: string, item: object) => {
    sent.push(item);
    return reply({ ...item, _id: 'new', ...times, scheduledTimes: [] });
  };
  const services = fakeServices({
    appState: new AppState(),
    dialogs: { checkForOffline: () => false, showMessage: vi.fn(async () => {}) },
    loadingTool: { guardSlowSave: (work) => work, tellDeleted: vi.fn(), tellSaved: vi.fn() },
    navigation: { goBack: vi.fn(), guardSlowPromise: async (work) => void (await work) },
    page: { storage },
    server: {
      condition: { updateOne: change, deleteOne: change },
      treatment: { getWhere: async () => elsewhere },
      treatmentItem: { add, updateOne: change, deleteOne: change, getAll: async () => [] },
    } as never,
    site: { isOnLine: () => true },
    user: { id: 'u1', dates: {}, canWrite: true, isShare: false },
    viewService: { leave: () => true } as never,
    windowService: { addOwn: () => {} } as never,
  });
  // Replaces the start data of the user. The lists take them over only at their next `refresh`, so
  // a test that switches persons has to call that too.
  const show = (active: boolean) => {
    services.user.data = {
      activeConditions: Promise.resolve(active ? [flu] : []),
      activeTreatments: Promise.resolve(active ? [treatment] : []),
      oldConditions: Promise.resolve([]),
      oldTreatments: Promise.resolve([]),
    };
  };
  show(true);
  services.activeProfileService = new ActiveProfileService(services);
  services.storageService = new StorageService(services);
  services.cacheService = new CacheService(services);
  services.recordSender = new RecordSender();
  services.conditionRecords = new ConditionRecords(services);
  // Has to come after `conditionRecords` is set, because the constructor binds to its events at
  // once.
  services.treatmentRecords = new TreatmentRecords(services);
  // Answers for each module name with `flu` as the current condition. From it,
  // `TreatmentModule.currentEntity` gets `treatment`, and an item without `treatmentId` gets the
  // id `t1`.
  services.moduleService = { getModuleByName: () => ({ currentEntity: flu }) } as never;
  const module = new TreatmentModule(services);
  await Promise.all([services.conditionRecords.active.refresh(), services.treatmentRecords.active.refresh()]);
  // `changeItem` uses the current item if it gets none, as in `updateTreatment({ name })`.
  module.currentChildEntity = tablets;
  const items = () => services.treatmentRecords.active.items.flatMap((record) => record.items);
  return { items, module, sent, services, show };
}

/**
 * Runs the form without the module: what it would save ends in a mock, and nothing is sent.
 * `changes` presses the button and returns the last changes that the form passed on, or an empty
 * object if it has never passed on any. After an earlier save, a refused one would therefore
 * return the earlier changes again.
 */
function edit(services: Services, item = tablets) {
  /** receives the changes that the form saves */
  const change = vi.fn(async (_changes: TreatmentChanges) => {});
  // `read` returns the item as it was opened, so these tests have no changes from another device.
  const steps = { selectName: () => {}, setRepeat: () => {}, read: async () => item, change };
  const form = new TreatmentDetailsViewModel(services, item, flu.symptoms, steps);
  const changes = async () => {
    await form.onDone();
    return change.mock.lastCall?.[0] ?? {};
  };
  return { changes, form, repeat: new TreatmentRepeatViewModel(form) };
}

beforeEach(() => {
  // Replaces only `Date`. Timers stay real, so `vi.waitFor` can poll while the time that the code
  // sees stands still.
  vi.useFakeTimers({ now: new Date(2024, 0, 10, 12), toFake: ['Date'] });
  elsewhere = [treatment];
});

// Ends a save that is still running, because the form of the next test would wait for it.
afterEach(() => answer?.());

test('a new name reaches the service with the schedule as it is, and nothing of what was taken', async () => {
  const { items, module, sent, services } = await open();
  const saving = module.updateTreatment({ name: 'Stronger tablets' });
  // Checked without waiting, because the list has to show the new name before the service knows of
  // it. The request itself goes out later, after `changeItem` has read the stored item.
  expect(items()).toMatchObject([{ ...tablets, name: 'Stronger tablets', dateUpdated: expect.any(String) }]);
  const { _id, recurrence, scheduledTimes } = tablets;
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  // `pastTimes` must be missing here. If a rename sent the answers about doses, it could overwrite
  // newer ones in the service.
  expect(sent).toEqual([{ _id, name: 'Stronger tablets', isActive: true, recurrence, scheduledTimes }]);
  expect(services.loadingTool.tellSaved).not.toHaveBeenCalled();
  answer();
  await saving;
  expect(services.loadingTool.tellSaved).toHaveBeenCalledOnce();
  expect(items()[0]!.pastTimes).toEqual(tablets.pastTimes);
});

test('a new name leaves alone what another device has changed meanwhile', async () => {
  const { items, module, sent } = await open();
  const { scheduledTimes, recurrence } = {
    scheduledTimes: ['2024-01-20T08:00:00.000Z'],
    recurrence: { weeklyDays: [] as [] },
  };
  // The service has an ended item with other dates, while the list still shows `tablets` as it was
  // loaded. `changeItem` reads the stored item and lays only the new name over it. If it took the
  // schedule from the list, the rename would undo the other change.
  elsewhere = [{ ...treatment, items: [{ ...tablets, isActive: false, scheduledTimes, recurrence }] }];
  const saving = module.updateTreatment({ name: 'Stronger tablets' });
  await vi.waitFor(() => expect(sent).toHaveLength(1));
  answer();
  await saving;
  const now = { name: 'Stronger tablets', isActive: false, scheduledTimes, recurrence };
  expect(sent).toEqual([{ _id: tablets._id, ...now }]);
  expect(items()).toMatchObject([{ ...now, pastTimes: tablets.pastTimes }]);
});

// The columns are the index of the changed hour, its new value, changes to the recurrence, the
// expected first doses and the expected end. The dose of 08:00 on the 10th is answered. Moved to
// 09:00, it mustn't be due again that day, so it begins on the 11th, or on the 13th if it is taken
// every third day. In the last case, 5 days from the 10th end on the 14th, and the number becomes
// that end date, because the two hours no longer begin on the same day.
test.each<[string, number, number[], Partial<TreatmentRecurrence>, string[], object]>([
  ['an hour that was moved after its dose', 0, [9], {}, ['10 20:00', '11 09:00'], {}],
  ['one that was moved before', 1, [21], {}, ['10 21:00', '11 08:00'], {}],
  ['every third day', 0, [9], { days: 3 }, ['10 20:00', '13 09:00'], {}],
  [
    'so often',
    0,
    [9],
    { rangeType: 1, endAfter: 5 },
    ['10 20:00', '11 09:00'],
    { rangeType: 2, endBy: new Date(2024, 0, 14, 23, 59, 59).toISOString() },
  ],
])('%s begins when nothing of it was taken yet', async (_, index, [hour], every, times, end) => {
  const { services } = await open();
  const first = [8, 20].map((hour) => new Date(2024, 0, 10, hour).toISOString());
  const { changes, repeat } = edit(services, {
    ...tablets,
    scheduledTimes: first,
    recurrence: { ...(tablets.recurrence as TreatmentRecurrence), ...every },
    pastTimes: [{ isOnTime: true, isSkipped: false, assignedDate: first[0]! }],
  });
  repeat.setScheduledTime(index, new Date(2024, 0, 10, hour!));
  const { recurrence, scheduledTimes = [] } = await changes();
  expect(scheduledTimes.map((time) => formatDate(new Date(time), 'd HH:mm'))).toEqual(times);
  expect(recurrence).toMatchObject(end);
});

// Moves a dose from Wednesday at 08:00 to Thursday at 10:00. The one of Wednesday the 10th is
// taken, so Thursday the 11th would be a second dose for the same week. The next one is due on the
// 18th.
test('a weekly dose that was taken isn’t due tomorrow because its day and hour were changed', async () => {
  const { services } = await open();
  // This is a Wednesday.
  const first = new Date(2024, 0, 10, 8).toISOString();
  const recurrence = { ...(tablets.recurrence as TreatmentRecurrence), patternType: 2, weeklyDays: [3] } as const;
  const item = { ...tablets, scheduledTimes: [first], recurrence: { ...recurrence, weeklyDays: [3] } };
  const pastTimes = [{ isOnTime: true, isSkipped: false, assignedDate: first } as const];
  const { changes, repeat } = edit(services, { ...item, pastTimes });
  // Adds Thursday before it removes Wednesday, because the form doesn't let the only day be
  // switched off.
  repeat.toggleDay(4);
  repeat.toggleDay(3);
  repeat.setScheduledTime(0, new Date(2024, 0, 10, 10));
  const [next] = dueTimes({ ...item, ...(await changes()) }, new Date(2024, 0, 12));
  expect(new Date(next!)).toEqual(new Date(2024, 0, 18, 10));
});

// The columns are what the service tells about doses taken, or the status of its refusal, and the
// day in January on which the moved dose is expected. The dose of Monday the 1st is answered and
// today is Sunday the 7th. If it was taken on its day, Tuesday the 9th is right. If it was taken
// as late as the 6th, the 9th is too soon, and the 16th is expected. Status 403 counts as no news,
// but after 503 nothing is saved.
test.each<[string, number | object[], number | undefined]>([
  ['on its day, though its type was corrected since', [], 9],
  ['late', [{ date: new Date(2024, 0, 6, 9).toISOString(), details: { treatmentItemName: 'Tablets' } }], 16],
  ['on its day, while another medicine was taken later', [{ details: { treatmentItemName: 'Drops' } }], 9],
  ['nobody may tell when', 403, 9],
  ['and the service is too busy to tell', 503, undefined],
])('a week’s dose that was moved to Tuesday comes in its time, when the last one was taken %s', async (...facts) => {
  const [, history, day] = facts;
  vi.setSystemTime(new Date(2024, 0, 7, 10));
  const { module, sent, services } = await open();
  const getWhere = vi.fn(async () =>
    typeof history === 'number' ? Promise.reject(new RequestError('no', history)) : history,
  );
  Object.assign(services.server, { action: { getWhere } });
  const first = new Date(2024, 0, 1, 8).toISOString();
  const recurrence = { ...(tablets.recurrence as TreatmentRecurrence), patternType: 2, weeklyDays: [1] } as const;
  const item: TreatmentItem = {
    ...{ ...tablets, scheduledTimes: [first], recurrence: { ...recurrence, weeklyDays: [1] } },
    dateUpdated: new Date(2024, 0, 6, 10).toISOString(),
    pastTimes: [{ isOnTime: true, isSkipped: false, assignedDate: first }],
  };
  // The service learns of the answer for 1 January only when `sendUnsent` runs. An item that is
  // read before that has no answered dose from which the next one could be reckoned.
  elsewhere = [{ ...treatment, items: [{ ...item, pastTimes: [] }] }];
  const sendUnsent = async () => {
    elsewhere = [{ ...treatment, items: [item] }];
  };
  services.reminderService = { sendUnsent } as never;
  // Plays the patient: as soon as the form opens, it moves the dose to Tuesday and saves.
  services.viewService.navigateToView = ((_view: unknown, form: TreatmentSetDatesViewModel) => {
    form.recurrence.weeklyDays = [2];
    void form.onDone();
  }) as never;
  module.creatorService.setDates(item);
  // Ends with either one request or one message, so the same wait fits the case in which nothing
  // is sent.
  await vi.waitFor(() => expect(sent.length + vi.mocked(services.dialogs.showMessage).mock.calls.length).toBe(1));
  const [changed] = sent as TreatmentItem[];
  // In the last case both sides are `undefined`: no request was sent, and no day is expected.
  expect(changed && new Date(changed.scheduledTimes![0]!)).toEqual(day && new Date(2024, 0, day, 8));
  // The search begins after the end of 1 January, the day of the last answered dose, because only
  // a dose taken later than its day can move the next one. The newest entry comes first.
  expect(getWhere).toHaveBeenCalledWith(
    {
      'details.conditionId': { $objectId: 'c1' },
      type: 120,
      date: { $gt: new Date(2024, 0, 1, 23, 59, 59, 999).toISOString() },
    },
    { sort: { field: 'date', order: -1 } },
  );
});

// A new type doesn't touch the schedule, so it has to be saved even if the service can't tell when
// doses were taken. `hasReminders` is false for it, so the type is sent alone, without name and
// schedule.
test('the type of a medicine is corrected while nobody tells when it was taken', async () => {
  const { module, sent, services } = await open();
  const getWhere = () => Promise.reject(new RequestError('no', 503));
  Object.assign(services.server, { action: { getWhere } });
  services.reminderService = { sendUnsent: async () => {} } as never;
  services.viewService.navigateToView = ((_view: unknown, form: TreatmentDetailsViewModel) => {
    form.type = 2;
    void form.onDone();
  }) as never;
  module.creatorService.editTreatment(tablets, [], []);
  await vi.waitFor(() => expect(sent).toEqual([{ type: 2 }]));
});

// Only 20:00 becomes 21:00, but both times move from the 2nd to today, so the new hour doesn't
// apply to days gone by. The first time keeps its 7 milliseconds.
test('other hours hold from today, and the hour that stays is still the same instant', async () => {
  const { items, module, services } = await open();
  const { changes, repeat } = edit(services);
  repeat.setScheduledTime(1, new Date(2024, 0, 2, 21));
  // Not awaited, because nothing answers the request during the test. The list shows the change at
  // once.
  void module.updateTreatment(await changes());
  const [item] = items();
  expect(item!.scheduledTimes).toEqual([
    new Date(2024, 0, 10, 8, 0, 0, 7).toISOString(),
    new Date(2024, 0, 10, 21).toISOString(),
  ]);
  expect(item).toMatchObject({ recurrence: tablets.recurrence, pastTimes: tablets.pastTimes });
  expect(module.getScheduledDatesText(item!)).toBe('Every day at 08:00, 21:00');
});

// Ten daily times from 2 January end on the 11th, so today two are left, the 10th and the 11th. On
// Mondays and Wednesdays these two become the 10th and the 15th, which gives the new end.
// `endAfter` stays 10, so the patient still sees the number that was entered.
test('as many times are left when the days change, and the number stays', async () => {
  const { services } = await open();
  const recurrence = { ...(tablets.recurrence as TreatmentRecurrence), rangeType: 1, endAfter: 10 } as const;
  const { changes, repeat } = edit(services, { ...tablets, recurrence });
  repeat.patternType = 2;
  repeat.toggleDay(3);
  repeat.toggleDay(1);
  // Removes Tuesday, which the form has chosen itself because the schedule began on a Tuesday. It
  // goes last, when other days are there to remain.
  repeat.toggleDay(2);
  const endBy = new Date(2024, 0, 15, 23, 59, 59).toISOString();
  expect((await changes()).recurrence).toMatchObject({ patternType: 2, weeklyDays: [1, 3], endAfter: 10, endBy });
});

// The columns are the old number, the new number, today and the days still due. The course begins
// on 1 January at noon. From 7 to 10 times, it ends on the 10th if it is changed by the 8th. On
// the 9th, the 8th has already gone by without a dose, so the three added times are the 9th to the
// 11th. From 7 to 5, nothing is left on the 6th.
test.each<[string, number, number, number, number[]]>([
  ['on its last day', 7, 10, 7, [7, 8, 9, 10]],
  ['the day after', 7, 10, 8, [8, 9, 10]],
  ['two days after', 7, 10, 9, [9, 10, 11]],
  ['shorter', 7, 5, 4, [4, 5]],
  ['shorter than it was already', 7, 5, 6, []],
])('a number of times counts from the start: changed %s from %i to %i', async (_, before, after, today, left) => {
  // At seven in the morning the dose of today, at noon, is still ahead and counts among those
  // left.
  vi.setSystemTime(new Date(2024, 0, today, 7));
  const { services } = await open();
  const start = new Date(2024, 0, 1, 12);
  const recurrence = { ...(tablets.recurrence as TreatmentRecurrence), rangeType: 1, endAfter: before } as const;
  const item = { ...tablets, scheduledTimes: [start.toISOString()], recurrence, pastTimes: [] };
  const { changes, form } = edit(services, item);
  form.setEndAfter(String(after));
  expect(form.startDate).toEqual(start);
  const due = dueTimes({ ...item, ...(await changes()) }, new Date(2024, 0, 15)).map((time) => new Date(time));
  expect(due.filter((date) => date > new Date()).map((date) => date.getDate())).toEqual(left);
});

// The course that runs until the 20th keeps its times. The other one ended by the 5th, so it
// begins again today. With its old start and the new end, the days since the 5th would all look
// like missed doses.
test('a later end date goes on where the course is, and asks for none of the days in between', async () => {
  const { services } = await open();
  const endOf = (day: number) => ({
    ...(tablets.recurrence as TreatmentRecurrence),
    endBy: new Date(2024, 0, day).toISOString(),
  });
  const [running, ended] = await Promise.all(
    [20, 5].map((day) => {
      const { changes, form } = edit(services, { ...tablets, recurrence: endOf(day) });
      form.setEndBy(new Date(2024, 1, 1));
      return changes();
    }),
  );
  expect(running!.scheduledTimes).toEqual(tablets.scheduledTimes);
  expect(ended!.scheduledTimes).toEqual([
    new Date(2024, 0, 10, 8, 0, 0, 7).toISOString(),
    new Date(2024, 0, 10, 20).toISOString(),
  ]);
});

/**
 * Ways to change an item, each with the promise of its save. The next test runs them all twice,
 * with and without a switch to another person.
 */
const changes: Record<string, (module: TreatmentModule) => Promise<unknown>> = {
  changed: (module) => module.updateTreatment({ type: 3 }),
  stopped: (module) => {
    // Gives the end date at once, so that the save starts without any input.
    module.entityDateManager.completeEntity = async () => new Date();
    return module.markChildEntityAsComplete(tablets);
  },
  deleted: (module) => module.deleteChildEntity(tablets),
};

test.each(Object.keys(changes).flatMap((how) => [false, true].map((isElsewhere) => ({ how, isElsewhere }))))(
  'an item that could not be $how is as before; somebody else shown meanwhile: $isElsewhere',
  async ({ how, isElsewhere }) => {
    const { items, module, services, show } = await open();
    // The stored copy has to be rolled back as well as the list. Otherwise a refused change would
    // come back when the copy is read.
    const copy = () => services.storageService.getItem('activeTreatments');
    const before = copy();
    const change = changes[how]!(module);
    await vi.waitFor(() => expect(items()).not.toEqual([tablets]));
    // The refusal arrives while the list belongs to somebody else. The rollback has to reach the
    // records of the first person, which are shown again afterwards to check it.
    if (isElsewhere) {
      show(false);
      services.activeProfileService.setId('child');
      await services.treatmentRecords.active.refresh();
      expect(items()).toEqual([]);
    }
    answer('refused');
    // Resolves although the service has refused, because the module turns the error into a
    // message.
    await change;
    expect(services.dialogs.showMessage).toHaveBeenCalledOnce();
    if (isElsewhere) {
      show(true);
      services.activeProfileService.setId('u1');
      await services.treatmentRecords.active.refresh();
    }
    expect(items()).toEqual([tablets]);
    expect(copy()).toBe(before);
  },
);

test('taken again, it is a new entry without dates beside the old one', async () => {
  const { items, module, sent } = await open();
  const date = new Date(2024, 0, 9);
  const ended = { ...tablets, isActive: false };
  // The list still shows the old item as active, but the service has it as ended, and that
  // decides. An active one with the same name would be refused as a duplicate.
  elsewhere = [{ ...treatment, items: [ended] }];
  const adding = module.recreateChildEntity(ended, date);
  await vi.waitFor(() =>
    expect(sent).toEqual([{ name: 'Tablets', isActive: true, type: 1, dateCreated: date.toISOString() }]),
  );
  answer();
  await adding;
  expect(items().map(({ _id, scheduledTimes }) => [_id, scheduledTimes?.length])).toEqual([
    ['i1', 2],
    ['new', 0],
  ]);
});

test('what was just stopped can be taken again before the service knows of its end', async () => {
  const { module, sent, services } = await open();
  elsewhere = [treatment];
  // This request stays unanswered, so the service still has the item as active. The check for
  // duplicates has to take the open change into account, or the new entry would be refused.
  void services.treatmentRecords.items.change('t1', 'i1', { isActive: false });
  void module.recreateChildEntity(tablets, new Date(2024, 0, 9));
  await vi.waitFor(() => expect(sent.at(-1)).toMatchObject({ name: 'Tablets', isActive: true }));
});

test('taken again on two devices, it is there once', async () => {
  const { module, sent, services } = await open();
  // Another device has added the item already. Its name differs only in the case of its first
  // letter, which still counts as the same name, so the refusal comes before anything is sent.
  elsewhere = [{ ...treatment, items: [{ ...tablets, _id: 'there', name: 'tablets' }] }];
  await module.recreateChildEntity({ ...tablets, isActive: false }, new Date(2024, 0, 9));
  expect(services.dialogs.showMessage).toHaveBeenCalledWith(
    expect.objectContaining({ message: 'You have already added a treatment with that name to this condition.' }),
  );
  expect(sent).toEqual([]);
});

// Follows the treatment through `TreatmentRecords.#follow`. The pairs count the active and the
// past treatments: `[0, 1]` after the condition has ended, `[0, 0]` after it was deleted, and `[1,
// 0]` again once the service has refused.
test.each(['ended', 'deleted'] as const)('what is taken for a condition goes with it when it is %s', async (how) => {
  const { services } = await open();
  const { conditionRecords, treatmentRecords } = services;
  const change = () => (how === 'ended' ? conditionRecords.complete(flu, new Date()) : conditionRecords.remove(flu));
  const places = () => [treatmentRecords.active, treatmentRecords.past].map(({ items }) => items.length);
  const refused = change();
  const gone = how === 'ended' ? [0, 1] : [0, 0];
  // Checked before the service replies, because the treatment has to leave the active list
  // together with its condition.
  expect(places()).toEqual(gone);
  answer('refused');
  await expect(refused).rejects.toThrow();
  expect(places()).toEqual([1, 0]);
  const done = change();
  answer();
  await done;
  expect(places()).toEqual(gone);
});

// `of` finds no treatment for this condition. The list then has to forbid writing, although the
// user may write, since a new item would have no parent.
test('a condition whose treatment nobody finds has nothing to add to', async () => {
  const { module, services } = await open();
  const list = new TreatmentList(services, module, () => ({ ...flu, _id: 'other' }));
  expect(list).toMatchObject({ isEmpty: true, canWrite: false, isParentActive: false });
});

test('each field of the form keeps to its limits, and to them alone', async () => {
  const { services } = await open();
  const { changes, form } = edit(services);
  const today = new Date(2024, 0, 10);
  // This is the start that the item already has. It may stay although it is in the past, and it
  // doesn't count as a change, so only the name is saved.
  form.setStartDate(new Date(2024, 0, 2));
  form.name = 'Other';
  expect(Object.keys(await changes())).toEqual(['name']);
  // A new start in the past is raised to today. Likewise, the following lines lower a creation
  // date in the future to now, and an end to one year from now.
  form.setStartDate(new Date(2024, 0, 5));
  expect(form.startDate).toEqual(today);
  form.setDateCreated(new Date(2024, 0, 11));
  expect(form.dateCreated).toEqual(new Date());
  form.setEndBy(new Date(2026, 0, 1));
  expect(form.recurrence.endBy).toBe(new Date(2025, 0, 10, 12).toISOString());
  form.setEndBy(new Date(2024, 0, 20));
  expect(form.recurrence.endBy).toBe(new Date(2024, 0, 20, 23, 59, 59, 999).toISOString());
  // Characters other than digits are dropped, so `1a2` gives 12. Empty text gives 10, and 1000 is
  // cut to 999. A 0 stays while it is being typed; only saving refuses it, as the next test shows.
  const ends = ['1a2', '', '1000', '0'].map((typed) => {
    form.setEndAfter(typed);
    return form.recurrence.endAfter;
  });
  expect(ends).toEqual([12, 10, 999, 0]);
});

test('no repetition is stored that never asks for anything', async () => {
  const { services } = await open();
  const { form, repeat } = edit(services);
  repeat.patternType = 2;
  // Tries to switch off the only day of the schedule.
  repeat.toggleDay(2);
  expect(repeat.weeklyDays).toEqual([2]);
  form.setRangeType(1);
  // The form raises `endAfter` only if the course would be over already. Here, only two of its 10 Tuesdays have passed.
  expect(form.recurrence.endAfter).toBe(10);
  form.setEndAfter('0');
  // Not awaited: the check fails before any save begins, so `loading` is already false on the next
  // line.
  form.onDone();
  expect([form.loading, form.problemWith('recurrence.endAfter')]).toEqual([false, expect.stringContaining('1')]);
  form.setEndAfter('12');
  expect(form.problemWith('recurrence.endAfter')).toBe('');
});

// Today is Wednesday, 10 January, and the form suggests an end in a week. The number is the day of the expected end.
test.each<[string, (form: TreatmentDetailsViewModel) => void, number]>([
  ['behind the end', (form) => form.setStartDate(new Date(2024, 0, 20)), 27],
  [
    'behind it only by mistake',
    (form) => {
      form.setStartDate(new Date(2024, 0, 20));
      // The first start moved the end to the 27th. An end that the patient hasn't chosen follows
      // the start only as far as needed, so it is back at the suggested 17th.
      form.setStartDate(new Date(2024, 0, 12));
    },
    17,
  ],
  [
    'behind an end that was chosen later',
    (form) => {
      form.setStartDate(new Date(2024, 0, 12));
      // An end before the start is moved to the day of the start, the 12th, so that one dose
      // remains.
      form.setEndBy(new Date(2024, 0, 11));
    },
    12,
  ],
  [
    'before a week day that comes after the end',
    (form) => {
      Object.assign(form.recurrence, { patternType: 2, weeklyDays: [1] });
      // The 12th is a Friday and the first Monday is the 15th, so the end moves there. Otherwise
      // the course would be over before its first dose.
      form.setEndBy(new Date(2024, 0, 12));
    },
    15,
  ],
])('a medicine that is new and would begin %s has a dose, and its end shows that at once', async (_, enter, end) => {
  const { services } = await open();
  const { changes, form } = edit(services, { _id: 'i2', name: 'Tea', isActive: true, type: 5, ...times });
  form.treatmentDateType = 2;
  form.setRangeType(2);
  enter(form);
  expect(form.endBy).toBe(new Date(2024, 0, end, 23, 59, 59, 999).toISOString());
  const { recurrence, scheduledTimes } = await changes();
  expect(recurrence).toMatchObject({ endBy: form.endBy });
  expect(dueTimes({ recurrence, scheduledTimes })).not.toEqual([]);
});

test('a medicine’s name is corrected to capitals, and never becomes that of another one', async () => {
  const { module, services } = await open();
  const creatorService = new ConditionCreatorService(services, {} as never);
  services.moduleService = { getModuleByName: () => ({ creatorService }) } as never;
  const opened: unknown[] = [];
  services.viewService.navigateToView = ((_view: unknown, viewModel: unknown) => opened.push(viewModel)) as never;
  module.creatorService.editTreatment(tablets, [], [tablets, { ...tablets, _id: 'i2', name: 'Drops' }]);
  const form = opened[0] as TreatmentDetailsViewModel;
  form.selectName();
  const search = opened[1] as NameSearchViewModel;
  // The first name differs from the item's own only in capitals and is accepted, so the item
  // mustn't be compared with itself. The second equals `Drops` apart from its capital, so it gives
  // the one message and leaves the form as it was.
  for (const name of ['TABLETS', 'drops']) search.addSelectedName({ name });
  expect(form.name).toBe('TABLETS');
  expect(services.dialogs.showMessage).toHaveBeenCalledOnce();
});

test('dates of an item that was stored without any are sent', async () => {
  const { services } = await open();
  const { recurrence } = tablets;
  const { changes, form } = edit(services, { _id: 'i2', name: 'Tea', isActive: true, type: 5, ...times, recurrence });
  form.addScheduledDate();
  // Single dates are saved with a recurrence that has no `patternType`, so `isRecurring` is false
  // for them, although the stored item had a daily pattern.
  expect(await changes()).toEqual({ scheduledTimes: [new Date().toISOString()], recurrence: { weeklyDays: [] } });
  form.treatmentDateType = 2;
  expect(await changes()).toMatchObject({
    scheduledTimes: [new Date(2024, 0, 10, 12).toISOString()],
    recurrence: { patternType: 1, rangeType: 1, endAfter: 10 },
  });
  expect(form.getRecurrenceText()).toBe(`${texts.repeat} every day at 12:00`);
});

/*
 * Runs the lab screens together with `LabResultsService`, on top of faked services. `open` loads
 * the list for one of two people, and each change that a screen sends ends in the single mock
 * `send`, where a test can let it fail, hang or lose its response. Successful changes land in
 * `people`, and the bound listeners pass them on to the screens. Tests open screens with
 * `openResult` or `screenOf`, type by assigning fields, and go back with `leave`. `goBack` only
 * records the steps, so a test that needs another screen in front sets `state.inFront` itself.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { calendar, texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { RecordForm } from '../../shell/forms/record-form';
import { UnsavedChangesService } from '../../shell/navigation/unsaved-changes-service';
import { RequestError } from '../../shell/requests/request-error';
import type { LabCatalogItem, LabResult, LabResultValue } from '../model/lab-results';
import type { PatientProfile } from '../model/patient-profile';
import { AddLabResultViewModel } from './add/add-lab-result-view-model';
import type { LabEntryViewModel } from './lab-entry-view-model';
import { LabResultsService } from './lab-results-service';
import { LabResultsViewModel } from './list/lab-results-view-model';
import { rowOfResult } from './list/result-row';
import type { LabPanelViewModel } from './panel/lab-panel-view-model';
import { ScannedPanelViewModel } from './panel/scanned-panel-view-model';
import type { StoredPanelViewModel } from './panel/stored-panel-view-model';
import { LabPanelPickerViewModel } from './picker/lab-panel-picker-view-model';
import type { LabTestViewModel } from './test/lab-test-view-model';

beforeEach(() => Object.assign(texts, homeTable('en'), { _language: 'en' }));

const item = (id: number, component: string, curated = ''): LabCatalogItem => ({
  id,
  _id: `c${id}`,
  loinc: { id: `l${id}`, component, longName: component, units: 'g/L', curated },
});
/**
 * The keys are the ids that `fetchPanelItems` is asked for. Id 0, which results from lab sheets
 * carry, has no entry.
 */
const catalogue: Record<number, LabCatalogItem> = {
  1: {
    ...item(1, 'Blood count'),
    panel: 'Blood count',
    children: [item(11, 'Haemoglobin', '120 – 155'), item(12, 'MCV')],
  },
  21: item(21, 'Ferritin'),
};

/**
 * The id decides the kind: 0 and 1 become panels, 21 a single test. `fields` is spread last, so it
 * can replace anything, even `_id`.
 */
const result = (id: number, values: Partial<LabResultValue>[], fields: Partial<LabResult> = {}): LabResult => ({
  _id: `r${id}`,
  id,
  name: `result ${id}`,
  isPanel: id < 20,
  isActive: true,
  dateCreated: '2026-03-05T09:00:00.000Z',
  values: values as LabResultValue[],
  ...fields,
});
/**
 * This is a function so that each call gives fresh objects. Comparing with `stored()` then still
 * proves that nothing changed, even if a screen had altered the objects in use.
 */
const stored = () => [
  // The values have a different order than the tests in the catalogue, and the last one is of a test that the catalogue
  // no longer has.
  result(1, [
    { id: 12, value: '90' },
    { id: 11, value: '118' },
    { id: 99, value: 'old' },
  ]),
  result(21, [{ id: 21, value: '24', units: 'g/L' }]),
  result(0, [
    { id: 0, name: 'Glucose', value: '5.4' },
    { id: 0, name: 'Glucose', value: '0.3' },
  ]),
];

/** Opens the list of results. `state.inFront` is the screen that was opened last. */
async function open() {
  // `opening` is the promise of the latest navigation. `screenOf` waits for it before it reads
  // `inFront`.
  const state = { activeId: 'martha', inFront: undefined as object | undefined, opening: Promise.resolve() };
  const people: Record<string, PatientProfile> = {
    martha: { _id: 'p1', userId: 'martha', labResults: stored() },
    sofie: { _id: 'p2', userId: 'sofie', labResults: [] },
  };
  // Callbacks that screens have bound to the profile. The fakes below call them after each change
  // of the results or of the person.
  const listeners: ((update: { profile: PatientProfile | null }) => void)[] = [];
  let last = 0;
  /** results that the service has but the page doesn't know */
  const arrived: LabResult[] = [];
  // Plays the server for all changes. The reply is the stored record, if there is one, overlaid
  // with the fields that were sent.
  const send = vi.fn(async (_what: string, fields: Partial<LabResult> & { panelId?: string }) => {
    // Updates and deletions bring `_id`, and changes of a lab sheet bring `panelId`. Only without
    // both does the counter advance, giving "new1", "new2" and so on.
    const { _id = fields.panelId ?? `new${++last}` } = fields;
    const known = stored().find((entry) => entry._id === _id);
    // A single test is updated with a bare value, a panel with a list. `flat` turns both into a
    // list: `{ id: 21 }` becomes `[{ id: 21 }]`, and a missing value becomes `[]`.
    return { ...known, ...fields, _id, values: [fields.values ?? []].flat() } as LabResult;
  });
  const showMessage = vi.fn(async () => {});
  const goBack = vi.fn();
  const services = fakeServices({
    activeProfileService: { getId: () => state.activeId, isInFamily: async () => true },
    cacheService: { outdate: vi.fn() },
    dialogs: { showMessage, showConfirmWithOptions: vi.fn(async () => true) },
    featureParts: { ready: async () => {} },
    labCatalogue: {
      fetchFavoritePanels: async () => [],
      fetchPanelItems: vi.fn(async (id: number) => catalogue[id]!),
      fetchRefsInfo: async () => [],
    },
    loadingTool: { guardSlowSave: (work) => work, guardSlowDelete: (work) => work, tellSaved: () => {} },
    navigation: {
      goBack,
      navigate: vi.fn(),
      goBackToFirst: vi.fn(),
      guardSlowPromise: async (work) => void (await work),
    },
    pageLife: { catchUp: vi.fn(async () => {}) },
    profileService: {
      // A getter, so that after `switchTo` the same services object returns the other person.
      get current() {
        return people[state.activeId]!;
      },
      profile: async () => people[state.activeId]!,
      // The results are stored before the listeners run, so a listener that reads `current`
      // already finds the new list.
      updateLabResults(labResults) {
        const profile = Object.assign(people[state.activeId]!, { labResults });
        for (const listen of listeners) listen({ profile });
      },
      bind: ((_event: string, listener: (typeof listeners)[0]) => void listeners.push(listener)) as never,
    },
    requests: { postJSON: ((path: string, body: object) => send(path, body)) as never },
    server: {
      labResult: {
        // The first argument names the kind of request, so that tests can tell an added record
        // from an updated one in `send.mock.calls`.
        add: (_profile: string, fields: Partial<LabResult>) => send('add', fields),
        updateOne: (_profile: string, _id: string, fields: Partial<LabResult>) => send('update', { _id, ...fields }),
        deleteOne: (_profile: string, _id: string) => send('delete', { _id }).then(() => ''),
      } as never,
      profile: { getAll: async () => [{ labResults: [...people[state.activeId]!.labResults!, ...arrived] }] } as never,
    },
    sectionService: { goToSection: vi.fn() },
    site: { isOnLine: () => true },
    user: { id: 'martha', dates: {}, canWrite: true, getFeatureFlag: async () => true },
    viewService: {
      navigateToView: ((_view: object, target: object | (() => Promise<object>)) => {
        // A target is either a finished view model or a function that loads one. Both become a
        // promise, and the screen counts as in front only once it has loaded.
        const opened = typeof target === 'function' ? target() : Promise.resolve(target);
        state.opening = opened.then((viewModel: object) => {
          state.inFront = viewModel;
        });
      }) as never,
      // `LabEntryViewModel` compares this before and after a save, and leaves only if the same
      // view is still in front.
      getCurrentViewModel: () => state.inFront,
      leave: (_screen, steps) => goBack(steps),
      getCurrentViewElementId: () => '#tabstrip-messages',
      closeView: vi.fn(),
      // The real service is used here, so its question reaches the fake `showConfirmWithOptions`,
      // which agrees unless a test says otherwise.
      unsavedChangesOf: (form) => new UnsavedChangesService(services, form),
    },
  });
  const list = await LabResultsViewModel.load(services);
  /** Calls `press`, and resolves with the screen that this opens. */
  const screenOf = async <Screen>(press: () => void): Promise<Screen> => {
    // `press` must start the navigation before it returns. Otherwise the line below would wait for
    // the previous opening, and the former screen would be returned.
    press();
    await state.opening;
    return state.inFront as Screen;
  };
  const openResult = <Screen>(id: number) => screenOf<Screen>(() => list.open(list.results.find((r) => r.id === id)!));
  const switchTo = (id: string) => {
    state.activeId = id;
    // A `LabResultsService` recognizes its person by the identity of `server`. The copy behaves
    // the same but is another object, so services made earlier now belong to someone who isn't
    // active. The listeners run afterwards and see the finished switch.
    services.server = { ...services.server };
    for (const listener of listeners) listener({ profile: people[id]! });
  };
  /** Simulates that results stored by another device arrive. */
  const changeElsewhere = (labResults: LabResult[]) => {
    // The profile object is replaced here, while `updateLabResults` changes it in place. Screens
    // must not depend on keeping the old object.
    people.martha = { ...people.martha!, labResults };
    for (const listener of listeners) listener({ profile: people.martha });
  };
  return {
    arrived,
    changeElsewhere,
    goBack,
    list,
    openResult,
    people,
    screenOf,
    send,
    services,
    showMessage,
    state,
    switchTo,
  };
}

/** Simulates that the user goes back. Resolves with true if the screen stays open until the values are saved. */
async function leave(screen: LabEntryViewModel, goBack = (_steps: number) => {}): Promise<boolean> {
  // `holdLeaving` answers at once and saves in the background. The wait below ends after a failure
  // too, because `fail` also resets `loading`.
  const isHeld = screen.holdLeaving(() => goBack(screen.stepsBack));
  await vi.waitFor(() => expect(screen.loading).toBe(false));
  return isHeld;
}

/**
 * The cast reaches `entered`, which the type of the screen doesn't offer. A string is kept because
 * it can't change along with the form.
 */
const entriesIn = (screen: LabEntryViewModel) => JSON.stringify((screen as unknown as RecordForm<object>).entered);

/**
 * The two tests named "Glucose" can't be told apart by name, only by their position.
 */
const sheet = {
  name: 'Blood and urine',
  values: [
    { name: 'Glucose', value: '5.4' },
    { name: 'Glucose', value: '' },
    { name: 'pH', value: '6' },
  ],
};

test('a lab sheet with two tests of one name is added, changed and removed', async () => {
  const { list, openResult, people, screenOf, send, services } = await open();
  const scanned = new ScannedPanelViewModel(services, list.service, sheet);
  // This is the second "Glucose", whose value is empty on the sheet.
  const urine = await screenOf<LabTestViewModel>(() => scanned.openTest(scanned.items[1]!));
  Object.assign(urine, { name: 'Glucose', itemValue: '0.2' });
  await leave(urine);
  // Deselecting "pH" leaves two values to store. The `panel` field of the request still contains
  // the sheet with all three, as it was scanned.
  scanned.toggle(scanned.items[2]!);
  scanned.title = 'Hospital';
  await scanned.add();
  const values = [
    { id: 0, name: 'Glucose', value: '5.4' },
    { id: 0, name: 'Glucose', value: '0.2' },
  ];
  expect(send).toHaveBeenLastCalledWith('addCustomLabResult', {
    profile: 'p1',
    dateCreated: expect.any(String),
    panel: { ...sheet, panel: 'Hospital' },
    values,
  });

  // The reply for the panel just added had no `id`, so id 0 finds the stored `r0`.
  const panel = await openResult<LabPanelViewModel>(0);
  const blood = await screenOf<LabTestViewModel>(() => panel.openTest(panel.items[0]!));
  blood.itemValue = '5.9';
  await leave(blood);
  await leave(panel);
  // The untouched second value is sent along, because the request carries the whole list of
  // values.
  expect(send.mock.lastCall).toMatchObject([
    'updateCustomPanel',
    { panelId: 'r0', values: [{ value: '5.9' }, { value: '0.3' }] },
  ]);

  await list.delete(list.results.find(({ _id }) => _id === 'r0')!);
  // A result with an unknown `_id` is appended, so "new1" stands behind the stored ones.
  expect(people.martha!.labResults!.map(({ _id }) => _id)).toEqual(['r1', 'r21', 'new1']);
  expect(list.results).toHaveLength(3);
});

test('a panel shows each value beside its own test, and sends along what it can’t show', async () => {
  const { openResult, screenOf, send } = await open();
  const panel = await openResult<LabPanelViewModel>(1);
  // The stored order is 12, 11, 99, and the catalogue lists 11 before 12, so "118" must come
  // first. Matching by position would show "90" beside "Haemoglobin". The wait is needed because
  // the tests arrive after the panel has opened.
  await vi.waitFor(() => expect(panel.items.map(({ itemValue }) => itemValue)).toEqual(['118', '90']));
  expect(await leave(panel)).toBe(false);
  const haemoglobin = await screenOf<LabTestViewModel>(() => panel.openTest(panel.items[0]!));
  haemoglobin.itemValue = '124';
  await leave(haemoglobin);
  // One call in total shows that leaving the untouched panel sent nothing. An update carries the
  // complete list, so without the entry for 99 the value that the screen can't show would be lost.
  expect(send).toHaveBeenCalledExactlyOnceWith('update', {
    _id: 'r1',
    dateCreated: '2026-03-05T09:00:00.000Z',
    values: [
      { id: 11, value: '124', isPanel: true },
      { id: 12, value: '90' },
      { id: 99, value: 'old' },
    ],
  });
});

test('an emptied field takes no stored result away; what a lab sheet said can be emptied before it is stored', async () => {
  const { list, openResult, screenOf, send, services } = await open();
  // A single space is typed, so this also checks that blank text counts as empty.
  const empty = async (screen: LabTestViewModel) => leave(Object.assign(screen, { itemValue: ' ' }));
  expect(await empty(await openResult<LabTestViewModel>(21))).toBe(false);
  const panel = await openResult<LabPanelViewModel>(1);
  await vi.waitFor(() => expect(panel.items).toHaveLength(2));
  expect(await empty(await screenOf<LabTestViewModel>(() => panel.openTest(panel.items[0]!)))).toBe(false);
  // Nothing was sent, and the panel beneath shows the stored "118" again instead of the blank.
  expect([send.mock.calls.length, panel.items[0]!.itemValue]).toEqual([0, '118']);

  const scanned = new ScannedPanelViewModel(services, list.service, sheet);
  await empty(await screenOf<LabTestViewModel>(() => scanned.openTest(scanned.items[0]!)));
  // This sheet isn't stored yet, so the emptied field is kept and "5.4" becomes an empty value.
  expect(scanned.items[0]!.itemValue).toBe('');
});

test('a panel whose tests didn’t arrive changes nothing when it is left', async () => {
  const { openResult, send, services, showMessage } = await open();
  // Only the first request for the catalogue entry fails.
  vi.mocked(services.labCatalogue.fetchPanelItems).mockRejectedValueOnce(new RequestError('offline', 0));
  const panel = await openResult<LabPanelViewModel>(1);
  await vi.waitFor(() => expect(panel.hasFailed).toBe(true));
  // If the missing tests counted as a change, leaving would overwrite the stored values with an
  // incomplete list.
  expect(await leave(panel)).toBe(false);
  // The one message comes from the failed loading, and leaving adds none.
  expect([showMessage.mock.calls.length, send.mock.calls.length]).toEqual([1, 0]);
});

test('an untouched new panel is saved with empty values, and leads back to the list', async () => {
  const { goBack, list, send, services, state } = await open();
  const picker = await LabPanelPickerViewModel.load(services, list.service, catalogue[1]!);
  state.inFront = picker;
  await picker.add();
  // Nothing is selected yet, so "Add" must not send a request.
  expect(send).not.toHaveBeenCalled();
  // The tests are chosen in reverse. The new panel keeps the order of choosing, so "MCV" comes
  // before "Haemoglobin" further down.
  picker.toggle(picker.items[1]!);
  picker.toggle(picker.items[0]!);
  expect(picker.selectText).toBe('Select none');
  await picker.add();
  await state.opening;
  const opened = state.inFront as LabPanelViewModel;
  expect(opened.items.map(({ name }) => name)).toEqual(['MCV', 'Haemoglobin']);
  await leave(opened, goBack);
  // Nothing was typed, yet leaving sends an update with an empty value for each chosen test.
  expect(send.mock.lastCall).toMatchObject([
    'update',
    { _id: 'new1', values: [{ id: 12, value: '', isPanel: true }, { id: 11 }] },
  ]);
  // Here the new panel lies on top of the picker, so three views close. In the next test no panel
  // opens, and two are enough.
  expect(goBack).toHaveBeenCalledWith(3);
});

test('whoever is in a call by the time that a panel is added stays there, and its choice closes beneath', async () => {
  const { goBack, list, services, state } = await open();
  const picker = await LabPanelPickerViewModel.load(services, list.service, catalogue[1]!);
  picker.toggleAll();
  const call = {};
  // The call is in front before the panel is added, so the new panel must not cover it.
  state.inFront = call;
  await picker.add();
  await state.opening;
  expect([state.inFront === call, goBack.mock.calls]).toEqual([true, [[2]]]);
});

type Opened = Awaited<ReturnType<typeof open>>;

// Each entry opens one kind of screen and leaves one unsaved change in it. The checks below are
// the same for all of them.
test.each<[string, (opened: Opened) => Promise<LabEntryViewModel>]>([
  [
    'a single test',
    async ({ openResult }) => Object.assign(await openResult<LabTestViewModel>(21), { itemValue: '31' }),
  ],
  [
    'the day of a panel',
    async ({ openResult }) => {
      const panel = await openResult<LabPanelViewModel>(1);
      await vi.waitFor(() => expect(panel.items).toHaveLength(2));
      // Months count from zero, so this is 1 February, a different day from the stored 5 March.
      return Object.assign(panel, { dateCreated: new Date(2026, 1, 1) });
    },
  ],
  [
    'a test of a panel',
    async ({ openResult, screenOf }) => {
      const panel = await openResult<LabPanelViewModel>(1);
      await vi.waitFor(() => expect(panel.items).toHaveLength(2));
      return Object.assign(await screenOf<LabTestViewModel>(() => panel.openTest(panel.items[0]!)), {
        itemValue: '31',
      });
    },
  ],
  [
    'a panel of a lab sheet',
    async ({ openResult }) => {
      const panel = await openResult<LabPanelViewModel>(0);
      panel.items[1]!.itemValue = '31';
      return panel;
    },
  ],
])('when %s can’t be saved the text says so, and all stays as it was typed', async (_what, change) => {
  const opened = await open();
  const { goBack, people, send, services, showMessage } = opened;
  const screen = await change(opened);
  const typed = entriesIn(screen);
  // Each attempt to leave uses up one of these failures. The first is a server error, which
  // `asOffline` also turns into the offline message.
  send.mockRejectedValueOnce(new RequestError('500', 500)).mockRejectedValueOnce(new RequestError('', 0));
  expect(await leave(screen, goBack)).toBe(true);
  expect(showMessage).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ message: texts.offlineModeMessage }));
  expect(entriesIn(screen)).toBe(typed);
  // The list is updated only after a successful reply, so a failed save must leave it as it was.
  expect(people.martha!.labResults).toEqual(stored());
  expect(goBack).not.toHaveBeenCalled();
  // After the second failure, the user can leave.
  await leave(screen, goBack);
  // After an earlier failure, `fail` asks about the unsaved changes instead of showing the message
  // again. The fake agrees, and that is what finally calls `goBack`.
  expect(services.dialogs.showConfirmWithOptions).toHaveBeenCalledOnce();
  await vi.waitFor(() => expect(goBack).toHaveBeenCalledOnce());
});

test('a result that another device has deleted says so, and keeps what was typed', async () => {
  const { openResult, people, send, services, showMessage } = await open();
  const screen = await openResult<LabTestViewModel>(21);
  screen.itemValue = '30';
  send.mockRejectedValueOnce(new RequestError('', 404));
  // The page learns of the deletion only when it catches up. From then on the service no longer
  // finds `r21` in the list, and can report that the result is gone instead of an ordinary
  // failure.
  vi.mocked(services.pageLife.catchUp).mockImplementation(async () => {
    people.martha = { ...people.martha!, labResults: [] };
  });
  await leave(screen);
  expect(showMessage).toHaveBeenCalledWith(expect.objectContaining({ message: texts.goneElsewhere }));
  expect(screen.itemValue).toBe('30');
});

test.each<[string, (opened: Opened) => Promise<{ add(): Promise<void> }>]>([
  [
    'a test',
    async ({ list, screenOf, services }) => {
      const choice = new AddLabResultViewModel(services, list.service);
      const ferritin = await screenOf<LabTestViewModel>(() => choice.open({ ...catalogue[21]!, itemGroup: '' }));
      return Object.assign(ferritin, { itemValue: '31' });
    },
  ],
  [
    'a panel',
    async ({ list, services }) => {
      const picker = await LabPanelPickerViewModel.load(services, list.service, catalogue[1]!);
      picker.toggleAll();
      return picker;
    },
  ],
  ['a lab sheet', async ({ list, services }) => new ScannedPanelViewModel(services, list.service, sheet)],
])('when %s can’t be added the text says so, and the next try adds it once', async (_what, fill) => {
  const opened = await open();
  const { arrived, people, send, showMessage } = opened;
  const screen = await fill(opened);
  // A text of the whole screen, taken before the first attempt, shows whether a failure changes
  // anything that the user sees or typed.
  const typed = JSON.stringify(screen);
  for (const status of [0, 500]) {
    send.mockRejectedValueOnce(new RequestError('', status));
    await screen.add();
    expect(showMessage).toHaveBeenLastCalledWith(expect.objectContaining({ message: texts.offlineModeMessage }));
    expect(JSON.stringify(screen)).toBe(typed);
    expect(people.martha!.labResults).toEqual(stored());
  }
  // This time the request arrives, and only its response is lost.
  send.mockImplementationOnce(
    async (_what, { panel, ...fields }: Partial<LabResult> & { panel?: { panel: string } }) => {
      // The record is stored although the sender gets an error. A lab sheet has its name inside
      // `panel` and sends no `id`, and a panel from the catalogue sends no date. The defaults fill
      // these gaps, and `fields` replaces them where something was sent.
      arrived.push({ id: 0, name: panel?.panel, dateCreated: '', ...fields, _id: 'arrived' } as LabResult);
      throw new RequestError('', 504);
    },
  );
  // Two presses at the same moment must lead to a single request.
  await Promise.all([screen.add(), screen.add()]);
  // The first three results are the stored ones, so exactly one was added, with the id that the
  // server gave it.
  expect(people.martha!.labResults!.slice(3).map(({ _id }) => _id)).toEqual(['arrived']);
  // The three requests are the two failures and the one whose response was lost. Updates are left
  // out, because a single test gets its value with a further request.
  expect(send.mock.calls.filter(([what]) => what !== 'update')).toHaveLength(3);
});

test('a new test gets its value with a second request, and after a failure with the next try', async () => {
  const { list, people, screenOf, send, services } = await open();
  const choice = new AddLabResultViewModel(services, list.service);
  // The new test takes its date while it opens. The clock is fixed just for that moment, so that
  // the requests can be compared with an exact `dateCreated`.
  const now = vi.spyOn(calendar, 'now').mockReturnValue(new Date('2026-03-05T09:00Z'));
  const ferritin = await screenOf<LabTestViewModel>(() => choice.open({ ...catalogue[21]!, itemGroup: '' }));
  now.mockRestore();
  ferritin.itemValue = '31';
  const answer = send.getMockImplementation()!;
  // The first request, which adds the test, gets the usual reply. The second one, with the value,
  // fails.
  send.mockImplementationOnce(answer).mockRejectedValueOnce(new RequestError('', 500));
  await ferritin.add();
  // The test is on the server by now, but without its value it must not appear in the list.
  expect(people.martha!.labResults).toEqual(stored());
  await ferritin.add();
  const test = { id: 21, name: 'Ferritin', isPanel: false, isActive: true, dateCreated: '2026-03-05T09:00:00.000Z' };
  const value = {
    _id: 'new1',
    dateCreated: test.dateCreated,
    values: [{ id: 21, value: '31', isPanel: false, units: 'g/L' }],
  };
  // There is one "add" and two equal updates. The second try finds "new1" under the same `test`
  // object and sends only the value.
  expect(send.mock.calls).toEqual([
    ['add', test],
    ['update', value],
    ['update', value],
  ]);
  expect(people.martha!.labResults!.at(-1)).toMatchObject(value);
});

test('a new test that has arrived without an answer is completed, also after its day was corrected', async () => {
  const { arrived, list, screenOf, send, services } = await open();
  const choice = new AddLabResultViewModel(services, list.service);
  const ferritin = await screenOf<LabTestViewModel>(() => choice.open({ ...catalogue[21]!, itemGroup: '' }));
  ferritin.itemValue = '31';
  send.mockRejectedValueOnce(new RequestError('', 504));
  await ferritin.add();
  const [, sent] = send.mock.lastCall!;
  // The record appears on the server only after the first try has given up, so that try couldn't
  // find it.
  arrived.push({ ...sent, _id: 'late' } as LabResult);
  // The corrected day no longer fits the record that has arrived. The next try must recognize it
  // all the same, by the `test` object that is passed as `form`.
  ferritin.dateCreated = new Date('2026-03-01T09:00Z');
  await ferritin.add();
  // The second request goes straight to "late". Another "add" would have stored the test twice.
  expect(send.mock.calls.map(([what, { _id }]) => [what, _id])).toEqual([
    ['add', undefined],
    ['update', 'late'],
  ]);
});

test('a test whose value got lost is a row without one, and can be completed and deleted', async () => {
  const { changeElsewhere, list, people, screenOf, send } = await open();
  // `values` is removed altogether, which is different from an empty list. The screens must cope
  // with both.
  const { values: _, ...lost } = result(21, [], { _id: 'lost', dateCreated: '2026-03-06T09:00:00.000Z' });
  changeElsewhere([...stored(), lost]);
  // The lost test is the newest and therefore comes first. Panels show no value in their row, so
  // only "24" of the single test remains.
  expect(list.results.map((one) => rowOfResult(one).value)).toEqual([undefined, undefined, '24', undefined]);
  const screen = await screenOf<LabTestViewModel>(() => list.open(list.results[0]!));
  expect(await leave(screen)).toBe(false);
  screen.itemValue = '31';
  await leave(screen);
  // A single test sends its value by itself, not in a list.
  expect(send.mock.lastCall).toMatchObject(['update', { _id: 'lost', values: { value: '31' } }]);
  // The save above has completed the result, so the state without a value is restored before
  // deletion is tried.
  changeElsewhere([...stored(), lost]);
  await list.delete(list.results[0]!);
  expect(people.martha!.labResults).toEqual(stored());
});

test('an open panel follows another device; who types meanwhile reads what is replaced', async () => {
  const { changeElsewhere, openResult, screenOf, services, state } = await open();
  // Simulates a correction of "Haemoglobin" by another device. The values come in stored order,
  // with 12 first, so the panel has to match them by id again.
  const correct = (value: string) => {
    const [panel, ...others] = stored();
    changeElsewhere([
      {
        ...panel!,
        values: [
          { id: 12, value: '90' },
          { id: 11, value },
        ],
      },
      ...others,
    ]);
  };
  const panel = await openResult<StoredPanelViewModel>(1);
  await vi.waitFor(() => expect(panel.items).toHaveLength(2));
  const valuesIn = () => panel.items.map(({ itemValue }) => itemValue);
  // Nothing was typed yet, so the new value appears at once and doesn't count as a change by the
  // user.
  correct('150');
  expect([valuesIn(), panel.hasUnsavedChanges()]).toEqual([['150', '90'], false]);

  const haemoglobin = await screenOf<LabTestViewModel>(() => panel.openTest(panel.items[0]!));
  haemoglobin.itemValue = '124';
  // The stored value changes from "150" to "160" while "124" is typed but not saved.
  correct('160');
  // The user declines to replace the newer value.
  vi.mocked(services.dialogs.showConfirmWithOptions).mockResolvedValueOnce(false);
  await leave(haemoglobin);
  const question = expect.objectContaining({ message: expect.stringContaining('Haemoglobin: 160') });
  expect(services.dialogs.showConfirmWithOptions).toHaveBeenCalledExactlyOnceWith(question);
  state.inFront = panel;
  // `goBack` doesn't change the view in front, so the return to the panel is simulated by hand.
  // The panel must then show "160", not the "124" that was given up.
  panel.onViewShown();
  expect(valuesIn()).toEqual(['160', '90']);
});

test('a result that can’t be deleted stays', async () => {
  const { list, people, send, showMessage } = await open();
  send.mockRejectedValueOnce(new RequestError('', 500));
  await list.delete(list.results[0]!);
  // The list changes only after the server has confirmed the deletion. The failure shows one
  // message.
  expect([people.martha!.labResults, list.results.length, showMessage.mock.calls.length]).toEqual([stored(), 3, 1]);
});

test('who is chosen while the list loads is the one whose results it shows', async () => {
  const { services, switchTo } = await open();
  // The load isn't awaited, so the person changes while it is still running.
  const loading = LabResultsViewModel.load(services);
  switchTo('sofie');
  expect((await loading).results).toEqual([]);
});

test('nothing of one person is shown or stored under another', async () => {
  const { list, openResult, people, send, services, switchTo } = await open();
  const ferritin = await openResult<LabTestViewModel>(21);
  ferritin.itemValue = '31';
  let answer!: (result: LabResult) => void;
  // The request stays open until the test calls `answer`. That is why the `leave` helper isn't
  // used here: it would wait for a save that can't finish yet.
  send.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  ferritin.holdLeaving(() => {});
  await vi.waitFor(() => expect(send).toHaveBeenCalled());
  switchTo('sofie');
  expect(list.results).toEqual([]);
  // The reply belongs to Martha but arrives while Sofie is shown.
  answer(result(21, [{ id: 21, value: '31' }]));
  await vi.waitFor(() => expect(ferritin.loading).toBe(false));
  expect([people.sofie!.labResults, list.results]).toEqual([[], []]);
  // The service can't update the list of a person who isn't shown, so it marks the cached profile
  // as outdated instead.
  expect(services.cacheService.outdate).toHaveBeenCalledWith('profile');

  // This service is made while Sofie is active, and the switch on the next line makes it the one
  // of a former person.
  const former = new LabResultsService(services, people.sofie!);
  switchTo('martha');
  await former.deleteLabResult('r1');
  expect(send.mock.lastCall![0]).toBe('delete');
  // "r1" exists in Martha's list, but the deletion was sent for Sofie's profile, so Martha keeps
  // all three results.
  expect(people.martha!.labResults).toHaveLength(3);
});

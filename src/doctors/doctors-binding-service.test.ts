/*
 * Runs `DoctorsBindingService` on fake services and checks what it shows, sends and closes when a
 * patient adds, asks, deletes or gets news of a doctor. `open` builds the fakes around one array
 * of doctors and returns the binding with spies and helpers. A test opens a doctor's page through
 * the binding, acts on the view model from `view()`, then looks at the spies. Since much of the
 * work goes on after a handler returns, tests wait for a spy call or for the request form before
 * the next step.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../localization';
import { homeTable } from '../localization/texts/tables';
import { fakeServices } from '../shell/fake-services';
import { conflictError } from '../shell/requests/request-error';
import { ObservableObject } from '../toolkit';
import type { AddDoctorRequestViewModel } from './adding/add-doctor-request-view-model';
import type { DoctorDetailsViewModel } from './details/doctor-details-view-model';
import { DoctorsBindingService } from './doctors-binding-service';
import type { DoctorRecord } from './model/doctor-record';
import { addDoctorRequestView } from './views';

beforeEach(() => {
  // Fills the shared `texts` object in place, so modules that have imported it see the English
  // texts that the tests compare with.
  Object.assign(texts, homeTable('en'), { _language: 'en' });
});

/**
 * Each call makes a new `originalShare`, so a test can tell whether the binding has written into
 * the doctor it was given. The cast allows a record with just the fields needed here.
 */
const record = (fields: Partial<DoctorRecord> = {}) =>
  ({
    doctorId: 'd',
    name: 'Papas',
    displayName: 'Prof. Papas',
    doctorPatientSetting: {},
    isRejected: false,
    isWaiting: false,
    originalShare: {},
    ...fields,
  }) as DoctorRecord;

/**
 * Builds the binding for one test. By default the patient has a family, no known doctors and a
 * list that was read without a problem.
 */
function open({ doctors = [] as DoctorRecord[], hasFamily = true, problem = '', section = 'profile' } = {}) {
  const views: object[] = [];
  // A real `ObservableObject`, so that `choose` can trigger `done` for listeners the binding has
  // attached. Just `load` is a spy.
  const person = new (class extends ObservableObject<Record<string, object>> {
    load = vi.fn();
  })();
  const messages = {
    factory: {
      getNewMessageViews: () => ({ selectPatient: {} }),
      createSelectPatientViewModel: async () => person,
    },
    checkConfirmVisitedDoctor: async () => ({ viewShown: false }),
    openConversation: vi.fn(),
  };
  const showNotification = vi.fn();
  // Stands in for `saveNewDoctor` and resolves with the doctor it got. The unused parameters give
  // the recorded calls their types.
  const sent = vi.fn(async (doctor: DoctorRecord, _name: string, _message: string) => doctor);
  const goBack = vi.fn();
  const showMessage = vi.fn(async () => {});
  const listeners: ((change: { action: string; item: DoctorRecord }) => void)[] = [];
  const services = fakeServices({
    activeProfileService: { hasFamilyMembers: () => hasFamily },
    appState: { bind: () => () => {} },
    app: { history: { position: 1 } as never },
    dialogs: { showMessage, checkForOffline: () => false, showConfirm: async () => true },
    doctorService: {
      bind: ((_event: string, listener: (typeof listeners)[0]) => listeners.push(listener)) as never,
      deleteDoctor: async () => true,
      // A missing `childId` counts as an empty one: a record for `child` is found with `child`,
      // but not when the account holder is looked up.
      findConnectedDoctor: async (doctorId, childId = '') =>
        doctors.find((doctor) => doctor.doctorId === doctorId && (doctor.childId ?? '') === childId),
      findDoctor: (shareId) => doctors.find((doctor) => doctor.shareId === shareId),
      getDoctors: async () => doctors,
      invalidateDoctors: () => {},
      // Resolves with undefined for a doctor missing from `doctors`, which is how a connection
      // that no longer exists appears to the binding.
      refreshDoctor: async (shareId) => doctors.find((doctor) => doctor.shareId === shareId),
      saveNewDoctor: sent,
    },
    loadingTool: { guardSlowSave: (work) => work, guardSlowDelete: (work) => work },
    moduleService: {
      getModuleByName: ((name: string) => (name === 'messages' ? messages : { showNotification })) as never,
    },
    navigation: { guardSlowOpening: async (fetching) => fetching, guardSlowPromise: async (work) => void (await work) },
    priceService: { formatPrice: String },
    profileService: { hasFamilyMembers: async () => hasFamily, profile: async () => ({ firstName: 'Ana' }) },
    reports: { trackEvent() {} },
    sectionService: { currentSection: section },
    shareService: { bind: () => () => {}, getShare: () => undefined, problem },
    user: { id: 'me', customData: {} },
    viewService: {
      // Leaving a view removes nothing from `views`, so this is the view model opened last, even
      // after `goBack` was called.
      getCurrentViewModel: () => views.at(-1),
      // Records the number of steps without closing anything. A call that names no steps is
      // recorded as undefined.
      leave: (_screen, steps) => goBack(steps),
      rememberView: () => () => true,
      navigateToView: ((view: object, viewModel: object) => {
        views.push(viewModel);
        // Catches the request form when it is opened, because the binding opens it by itself some
        // time after the patient was chosen.
        if (view === addDoctorRequestView) request = viewModel as AddDoctorRequestViewModel;
      }) as never,
    },
  });
  let request: AddDoctorRequestViewModel | undefined;
  const binding = new DoctorsBindingService(services);
  return {
    binding,
    choose: (childId: string) => person.trigger('done', { result: { childId } }),
    goBack,
    messages,
    person,
    request: () => vi.waitUntil(() => request),
    // Without this, `request()` would at once return the earlier form instead of waiting for the
    // next one.
    forgetRequest: () => {
      request = undefined;
    },
    sent,
    showMessage,
    showNotification,
    // The fake `bind` ignores event names, so the change reaches every listener bound to the
    // doctor service.
    tell: (action: string, item: DoctorRecord) => listeners.forEach((listener) => void listener({ action, item })),
    view: () => binding.openedDoctorView as DoctorDetailsViewModel,
  };
}

test('a request goes out for whoever was chosen last, and leaves no trace in the doctor', async () => {
  const { binding, choose, forgetRequest, goBack, person, request, sent, view } = open();
  binding.showFoundVerifiedDoctor(record({ connectApproval: true }));
  view().onRequestToAdd();
  // The person view model comes from an async factory, so a choice has to wait until the binding
  // has received it and called `load`.
  await vi.waitFor(() => expect(person.load).toHaveBeenCalled());
  choose('child');
  const givenUp = await request();
  expect(givenUp.doctor.originalShare.childId).toBe('child');
  forgetRequest();
  // `me` is the id of the account holder, for whom the request carries no `childId`.
  choose('me');
  await (await request()).onSend();
  // A single entry proves that the form for `child`, opened but never sent, sent nothing later
  // either.
  expect(sent.mock.calls.map(([doctor]) => doctor.originalShare.childId)).toEqual([undefined]);
  // Two views are open above the doctor's page: the choice of a person, and the request.
  await vi.waitFor(() => expect(goBack).toHaveBeenCalledWith(2));
  // The chosen `childId` must go into a copy. If it stayed in the doctor, a later request could go
  // out for the wrong person.
  expect(view().doctor.originalShare).toEqual({});
});

test('nobody is asked twice for the same person', async () => {
  const { binding, choose, goBack, person, sent, showMessage, view } = open({
    doctors: [record({ shareId: '1', childId: 'child', isWaiting: true })],
  });
  binding.showFoundVerifiedDoctor(record({ connectApproval: true }));
  view().onRequestToAdd();
  await vi.waitFor(() => expect(person.load).toHaveBeenCalled());
  choose('child');
  // One step, because no request form was opened: just the choice of a person lies above the
  // doctor's page.
  await vi.waitFor(() => expect(goBack).toHaveBeenCalledWith(1));
  expect(showMessage).toHaveBeenCalledWith(texts.requestAlreadySent, undefined, { title: texts.requestToAddTitle });
  expect(sent).not.toHaveBeenCalled();
});

test('a failed request stays open and can be sent again', async () => {
  // Without family members nobody has to be chosen, so the form opens directly.
  const { binding, goBack, request, sent, showMessage, view } = open({ hasFamily: false });
  binding.showFoundVerifiedDoctor(record({ connectApproval: true }));
  view().onRequestToAdd();
  const form = await request();
  form.message = ' Hello ';
  // Fails the first call alone; the second `onSend` reaches the normal fake again.
  sent.mockRejectedValueOnce(new Error('offline'));
  await form.onSend();
  // One message, no step back, and the text is kept exactly as typed. Spaces are trimmed only in
  // what is sent.
  expect([showMessage.mock.calls.length, goBack.mock.calls.length, form.message]).toEqual([1, 0, ' Hello ']);
  await form.onSend();
  expect(sent).toHaveBeenLastCalledWith(expect.anything(), 'Ana', 'Hello');
});

test('a request that another device has sent meanwhile closes the form', async () => {
  const { binding, goBack, request, sent, showMessage, view } = open({ hasFamily: false });
  binding.showFoundVerifiedDoctor(record({ connectApproval: true }));
  view().onRequestToAdd();
  const form = await request();
  form.message = 'Hello';
  // Unlike the plain error in the test above, a conflict means that the request already exists, so
  // sending again would be pointless and the form closes.
  sent.mockRejectedValueOnce(conflictError(texts.requestAlreadySent));
  await form.onSend();
  await vi.waitFor(() => expect(goBack).toHaveBeenCalledWith(1));
  expect(showMessage.mock.calls).toEqual([[texts.requestAlreadySent, undefined, { title: texts.requestToAddTitle }]]);
});

test('a question goes to the conversations with what is paid for', () => {
  const { binding, messages, view } = open();
  binding.showFoundVerifiedDoctor(record());
  view().onAsk({ _id: 's', name: 'Second opinion', price: 90, currency: 'EUR', responseTime: 48 });
  // Checked without waiting, so `onAsk` has to open the conversation before it returns.
  expect(messages.openConversation).toHaveBeenCalledWith(expect.objectContaining({ doctorId: 'd' }), {
    additionalData: {
      paymentServiceData: expect.objectContaining({
        isPaidService: true,
        purpose: 'doctorFullPrepayment',
        paymentOtherOrderData: expect.objectContaining({ paidServiceId: 's', responseTime: 48 }),
      }),
    },
  });
});

test('news of a doctor changes their open screen, and is announced when another is shown', async () => {
  const accepted = record({ shareId: '1', status: 2, initials: 'P' });
  const { binding, showNotification, tell, view } = open({ doctors: [accepted, record({ shareId: '2', status: 3 })] });
  binding.openDoctor(record({ shareId: '1', status: 1, isWaiting: true }));
  tell('itemchange', accepted);
  expect(view().showStatus).toBe(false);
  // Doctor 1 is on the open page, which already shows the change, so no notification appears.
  // Doctor 2 isn't open and is announced.
  await binding.processPendingMessage({ type: 'doctorStatusChange', shareId: '1' });
  expect(showNotification).not.toHaveBeenCalled();
  await binding.processPendingMessage({ type: 'doctorStatusChange', shareId: '2' });
  expect(showNotification).toHaveBeenCalledWith(expect.objectContaining({ alertText: 'has rejected your request' }));
});

test.each([
  ['profile', 1],
  ['messages', 2],
])('after a deletion in the section "%s" the page goes back %i', async (section, steps) => {
  const { binding, goBack, view } = open({ section });
  binding.showDoctor(record({ shareId: '1' }));
  view().onDoctorAction({ id: 'Delete' });
  await vi.waitFor(() => expect(goBack).toHaveBeenCalledWith(steps));
});

// Each row gives the known doctors or problem, then the expected messages and steps back. An empty
// list means a removed doctor only if `problem` is empty too; otherwise the page would close
// whenever the list can't be read.
test.each([
  [
    'removed on another device says so and closes',
    {},
    [['This was ended or deleted on another device.']],
    [[undefined]],
  ],
  ['who is still there stays', { doctors: [record({ shareId: '1' })] }, [], []],
  ['stays while the list can’t be read', { problem: 'You are offline.' }, [], []],
])('at a return, a doctor %s', async (_, known, told, steps) => {
  const { binding, goBack, showMessage } = open(known);
  binding.openDoctor(record({ shareId: '1' }));
  await binding.refreshDoctors();
  expect([showMessage.mock.calls, goBack.mock.calls]).toEqual([told, steps]);
});

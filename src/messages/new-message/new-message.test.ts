/*
 * Runs the whole wizard, including its sub-wizards, against fake services and checks which views
 * the patient gets to see. The fakes write to shared variables: each navigation adds to `path` and
 * replaces `shown`, and each new connection goes into `connected`. A test starts the steps with
 * `begin`, acts on the view model in `shown`, and waits with `settled` before it looks at the
 * result. The variables are replaced before each test, while the one `services` object is kept.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { DoctorRecord, Share } from '../../doctors';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { NewMessageContext } from './new-message-context';
import { PatientNewMessageWizard } from './new-message-wizard';
import type { PrepaymentHelpViewModel } from './pay/prepayment-help-view-model';
import type { SelectOtherRecipientViewModel } from './select-other-recipient-view-model';
import type { SelectPatientViewModel } from './select-patient-view-model';

/**
 * Element ids of the views in the order in which they were opened. A view that is opened twice
 * appears twice.
 */
let path: string[];
let shown: unknown;
let connected: Share[];
/** Id of the person who is active in the application. */
let person: string;
/** True if the patient is still on the view where the steps were started. */
let isHere: boolean;
const [done, showMessage] = [vi.fn(), vi.fn()];

/** Creates a doctor's record as in the list of doctors. Without an earlier payment, the doctor must first be paid. */
const record = (share: Partial<Share>): DoctorRecord =>
  ({
    doctorId: 'weber',
    isAccepted: true,
    childId: share.childId,
    shareId: share._id,
    isPendingPrepayment: !share.payments?.length,
    originalShare: share,
  }) as DoctorRecord;

/**
 * The mother's own connection: it has no `childId`, and its payment makes `isPendingPrepayment`
 * false. The name and the message fields are there to prove that they don't reach a child's
 * connection.
 */
const martha = record({
  _id: 's1',
  firstName: 'Martha',
  payments: [{ status: 2 }] as Share['payments'],
  associatedDoctor: { doctorId: 'weber', unreadMessages: 2, lastMessageText: 'Take them at night' },
});

const services = fakeServices({
  activeProfileService: {
    // Reads `person` at each call, so a change made by `show` is seen at once.
    getId: () => person,
    show: (id) => {
      person = id;
      return true;
    },
    isMainProfileActive: () => person === 'martha',
  },
  dialogs: { showMessage },
  doctorService: {
    getKnownDoctors: async () => [martha],
    // Without a `childId`, the mother's connection is found. A child has none until
    // `connectDoctor` has added one with the same `childId`.
    findConnectedDoctor: async (_id, childId) => {
      const share = connected.find((one) => one.childId === childId);
      return childId ? share && record(share) : martha;
    },
    prepareDoctorDetails: (share) => record(share),
    connectDoctor: async ({ originalShare }) => {
      // The spread comes last, so an existing `_id` wins: Martha's connection keeps 's1', and one
      // without an id becomes 'new'.
      connected.push({ _id: 'new', ...originalShare });
      return record(connected.at(-1)!);
    },
  },
  loadingTool: { guardSlowRead() {} },
  navigation: { goBack() {} },
  prepaymentService: { getRequiredPrepayment: () => undefined },
  profileService: { getAllFamilyMembers: async () => [] },
  storageService: { getItem: () => null },
  user: { id: 'martha', customData: {} },
  viewService: {
    navigateToView: ((view: ViewEntry, viewModel: unknown) => {
      path.push(view.elementId);
      shown = viewModel;
    }) as never,
    // The inner function reads `isHere` when it is called, so a test can let the patient leave
    // while a request is running.
    rememberView: () => () => isHere,
    showLoading() {},
  },
});

beforeEach(() => {
  // The fakes look these variables up when they are called, so assigning new values is enough to
  // reset them.
  [path, connected, person, isHere] = [[], [], 'martha', true];
  vi.clearAllMocks();
});

/**
 * A timer fires after the promise callbacks that are already queued. The fakes answer without
 * timers, so one wait carries the steps on to the next view.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

async function begin(context: NewMessageContext = {}) {
  const wizard = new PatientNewMessageWizard(services);
  wizard.bind('done', done);
  // `context` is spread last, so a test can switch off the question about the family member.
  wizard.start({ hasFamilyMembers: true, ...context });
  await settled();
}

test('a child’s conversation with the mother’s doctor begins anew, and is paid for itself', async () => {
  await begin({ otherRecipient: martha });
  (shown as SelectPatientViewModel).select('sofie');
  await settled();
  // The child's connection has no payments, so the doctor counts as unpaid even though the mother
  // has paid.
  expect(path).toEqual(['#select-patient', '#doctor-prepayment-help']);
  const [share] = connected;
  expect(share).toMatchObject({ _id: 'new', childId: 'sofie', associatedDoctor: { doctorId: 'weber' } });
  for (const field of ['firstName', 'payments']) expect(share).not.toHaveProperty(field);
  for (const field of ['unreadMessages', 'lastMessageText']) expect(share!.associatedDoctor).not.toHaveProperty(field);
  // The child's connection must be a new object. Changing the mother's record instead would damage
  // her own conversation.
  expect(martha.originalShare).toMatchObject({ _id: 's1', firstName: 'Martha' });
});

test('a conversation is that of the person chosen, who is shown from then on', async () => {
  await begin({ otherRecipient: martha });
  (shown as SelectPatientViewModel).select('sofie');
  await settled();
  expect([person, connected[0]!.childId]).toEqual(['sofie', 'sofie']);
});

test('a doctor whom the patient had deleted, and who is still paid, is asked at once', async () => {
  // Without an `_id` there is no `shareId`, so `prepareRecipient` can't fall back on this record
  // and treats the connection as new. The help is shown for that reason, but no payment, because
  // the connected record has none pending.
  const deleted = record({ associatedDoctor: { doctorId: 'weber' } });
  const { doctorService } = services;
  vi.spyOn(doctorService, 'findConnectedDoctor').mockResolvedValueOnce(undefined);
  vi.spyOn(doctorService, 'connectDoctor').mockResolvedValueOnce({ ...deleted, isPendingPrepayment: false });
  await begin({ otherRecipient: deleted, hasFamilyMembers: false });
  expect(path).toEqual(['#ask-doctor-help']);
});

test('while the list of doctors can’t be read, whoever writes with a doctor whom they find is led to the conversation', async () => {
  const { doctorService } = services;
  const found = record({ associatedDoctor: { doctorId: 'weber' } });
  // `lastMessageDate` alone marks the doctor as known here. The missing payments would make the
  // prepayment pending, but that is copied for new connections only.
  const share = { _id: 's1', associatedDoctor: { doctorId: 'weber', lastMessageDate: '2024-01-05T09:00:00.000Z' } };
  vi.spyOn(doctorService, 'findConnectedDoctor').mockResolvedValueOnce(undefined);
  vi.spyOn(doctorService, 'connectDoctor').mockResolvedValueOnce(record(share));
  await begin({ otherRecipient: found, hasFamilyMembers: false });
  expect([path, done.mock.calls.length]).toEqual([[], 1]);
});

test.each([
  ['who has one reads so in the conversation', 'martha', [], [['Subscribed']]],
  ['who has none, though her mother does, is offered them', 'sofie', ['#doctor-subscription-help'], []],
])('of those who want a plan with a doctor of the search, %s', async (_, childId, views, told) => {
  texts.alreadySubscribed = 'Subscribed';
  // 'martha' is the user's own id, so `prepareRecipient` drops it and the subscription counts as
  // active. 'sofie' stays as `childId` and has none. The pending prepayment shows that a wanted
  // subscription goes before a payment.
  vi.spyOn(services.doctorService, 'connectDoctor').mockImplementationOnce(async ({ originalShare }) => ({
    ...record({ _id: 's2', ...originalShare }),
    isPendingPrepayment: true,
    subscriptionDef: { hasActiveSubscription: !originalShare.childId },
  }));
  const otherRecipient = record({ associatedDoctor: { doctorId: 'weber' } });
  await begin({ otherRecipient, childId, hasFamilyMembers: false, startSubscriptionWizard: true });
  // `told.length` is also the expected number of endings: the message ends the steps, whereas the
  // offer is still open.
  expect([path, showMessage.mock.calls, done.mock.calls.length]).toEqual([views, told, told.length]);
});

test.each<['getKnownDoctors' | 'connectDoctor', unknown, NewMessageContext]>([
  ['getKnownDoctors', [martha], {}],
  ['connectDoctor', martha, { otherRecipient: martha, hasFamilyMembers: false }],
])('whoever leaves before the answer of "%s" is asked nothing', async (request, answer, context) => {
  vi.spyOn(services.doctorService, request).mockImplementationOnce(async () => {
    // Leaves before the answer arrives, so the request itself succeeds and only the view has
    // changed.
    isHere = false;
    return answer as never;
  });
  await begin(context);
  expect([path, done.mock.calls]).toEqual([[], []]);
});

test('who goes back and chooses somebody else is asked what concerns them, and nothing of before', async () => {
  await begin();
  const people = shown as SelectPatientViewModel;
  people.select('sofie');
  await settled();
  const doctors = shown as SelectOtherRecipientViewModel;
  doctors.onSelectUserDoctor(martha);
  await settled();
  // `splice(0)` returns the views so far and empties `path`, so each later check covers just the
  // views opened since.
  expect(path.splice(0)).toEqual(['#select-patient', '#select-doctor', '#doctor-prepayment-help']);
  const help = shown as PrepaymentHelpViewModel;
  help.onNavigateBack();
  // The child's connection now exists and is found. It is still treated as new because its id is
  // in `madeConnections`, so the explanation appears again.
  doctors.onSelectUserDoctor(martha);
  await settled();
  expect(path.splice(0)).toEqual(['#doctor-prepayment-help']);
  help.onNavigateBack();
  doctors.onNavigateBack();
  // The mother is known to the doctor and has paid. The flags left from the child's turn must be
  // reset, or the prepayment help would open for her as well.
  people.select('martha');
  await settled();
  (shown as SelectOtherRecipientViewModel).onSelectUserDoctor(martha);
  await settled();
  expect(path).toEqual(['#select-doctor']);
  expect(done).toHaveBeenCalledOnce();
  expect(connected.at(-1)).toMatchObject({ _id: 's1', firstName: 'Martha' });
});

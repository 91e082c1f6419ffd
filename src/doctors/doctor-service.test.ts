/*
 * Runs `DoctorService` against shares held in memory and a table of replies, and checks how
 * doctors are read, cached, described, connected, deleted and announced. `open` builds the setup
 * for a test from the stored shares and the replies by path. It also records the service's events
 * in `changes`, in order and as "action shareId", so a test can compare all news at once. Failures
 * are caused on purpose, either by a path without a reply or by setting `shareService.problem`.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { scheduledDatesHelper, texts } from '../localization';
import { english } from '../localization/texts/english';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import { ObservableObject } from '../toolkit';
import { DoctorService } from './doctor-service';
import { DoctorsListViewModel } from './list/doctors-list-view-model';
import type { AssociatedDoctor } from './model/associated-doctor';
import type { DirectoryDoctor } from './model/directory-doctor';
import type { DoctorRecord } from './model/doctor-record';
import type { Share, StoredShare } from './model/share';

// The time format is in `texts` before the date formats are initialized. The away text expected
// further down ends in a time of this form.
beforeEach(() => {
  Object.assign(texts, english, { _language: 'en', _defaultTimeFormat: 'HH:mm' });
  scheduledDatesHelper.initializeDateFormats();
});

/**
 * Builds a share whose doctor has the id `d-` plus the share's id and status 2, which these tests
 * use for an accepted connection. `doctor` overrides the doctor's fields and `more` those of the
 * share. If `doctor` is left out, the share has no associated doctor at all, which differs from
 * passing `{}`.
 */
const share = (_id: string, doctor?: Partial<AssociatedDoctor>, more?: Partial<Share>) =>
  ({ _id, associatedDoctor: doctor && { doctorId: `d-${_id}`, status: 2, ...doctor }, ...more }) as StoredShare;

/**
 * `shares` is used by reference, so a test can change the array later and the next read sees it.
 */
function open(shares: StoredShare[] = [], replies: Record<string, unknown> = {}) {
  // Serves GET and POST alike and picks the reply by path alone, but records the body for tests
  // that check what was sent. Testing with `in` lets a reply be null, as for a code that nobody
  // has, while an unlisted path fails with status 500.
  const reply = vi.fn(async (path: string, _body?: unknown) => {
    if (!(path in replies)) throw new RequestError('Out of order', 500);
    return replies[path];
  });
  const shareService = {
    getShare: (id: string) => shares.find(({ _id }) => _id === id),
    problem: '',
    getShares: vi.fn(async () => (shareService.problem ? [] : shares)),
    // Rejects in the same situation in which `getShares` resolves with an empty list, so a caller
    // can tell a failed read from a patient without doctors. Reading a single share still works
    // then.
    async getKnownShares() {
      if (shareService.problem) throw new RequestError(shareService.problem, 0);
      return shares;
    },
    addShare: vi.fn((added: StoredShare) => added),
    readShare: vi.fn(async (id: string) => shares.find(({ _id }) => _id === id)!),
    deleteShare: vi.fn(async () => {}),
    saveNewShare: vi.fn(async (sent: Share) => ({ ...sent, _id: 'new' })),
  };
  const showMessage = vi.fn();
  // One object plays the prepayment, subscription and voucher services, each of which finds its
  // own method on it.
  const rules = { IsVoucherAccepted: () => false, setPrepaymentDef: vi.fn(), setSubscriptionDef: vi.fn() };
  const services = fakeServices({
    activeProfileService: { hasFamilyMembers: () => true },
    dialogs: { showMessage },
    prepaymentDefinition: rules,
    reports: { trackError: vi.fn() },
    requests: { getJSON: reply, postJSON: reply } as object,
    shareService: shareService as object,
    subscriptionDefinition: rules,
    user: { id: 'martha' },
    voucherService: rules,
  });
  const service = new DoctorService(services);
  const changes: string[] = [];
  service.bind('sourceDoctorsChanged', ({ action, item }) => changes.push(`${action} ${item.shareId}`));
  return { changes, reply, rules, service, shareService, showMessage };
}

const idsOf = (doctors: DoctorRecord[]) => doctors.map(({ shareId }) => shareId);

test('the patient’s doctors are the connections of every state, without cases, groups and the support', async () => {
  // A group is left out of the doctors unless `isCoordinatorChat` is set, which `more` adds for
  // the share with an assistant.
  const group = (more: object = {}) => ({
    isGroupChat: true,
    groupChat: { groupChatId: 'g', participants: [], ...more },
  });
  const { service, shareService } = open([
    share('accepted', {}),
    share('waiting', { status: 1 }),
    share('clinic', { isHospital: true }),
    share('case', {}, { isVemoraRequest: true }),
    share('support', { isVemoraSupport: true }),
    share('group', {}, group()),
    share('with an assistant', {}, group({ isCoordinatorChat: true })),
    share('nobody'),
  ]);
  // Two calls at once and a third one afterwards must share a single read of the shares. Another
  // read happens after `invalidateDoctors`.
  const [doctors] = await Promise.all([service.getDoctors(), service.getDoctors()]);
  await service.getDoctors();
  expect(idsOf(doctors)).toEqual(['accepted', 'waiting', 'clinic', 'with an assistant']);
  expect(shareService.getShares).toHaveBeenCalledTimes(1);
  service.invalidateDoctors();
  await service.getDoctors();
  expect(shareService.getShares).toHaveBeenCalledTimes(2);
});

test('the list on the screen is the one that a return reads, whoever has asked for it first', async () => {
  const shares = [share('weber', {}), share('petrov', {})];
  const { service } = open(shares);
  // A bare observable is enough here, because the test just needs to trigger `running` by hand as
  // the app's return.
  const appState = new (class extends ObservableObject<{ running: object }> {})();
  const list = new DoctorsListViewModel(fakeServices({ appState: appState as never, doctorService: service }));
  await list.load();
  shares.pop();
  service.invalidateDoctors();
  // Another caller starts the new read before the list reacts to `running`, and the list must
  // still take over its result. The reload isn't awaited by `trigger`, hence the `waitFor` below.
  void service.getDoctors();
  appState.trigger('running', {});
  await vi.waitFor(() => expect(idsOf(list.doctors)).toEqual(['weber']));
});

test('doctors who couldn’t be read aren’t taken for none, and the next look asks again', async () => {
  const { service, shareService } = open([share('weber', {})]);
  const appState = { bind: () => () => {} };
  const list = new DoctorsListViewModel(fakeServices({ appState, doctorService: service }));
  shareService.problem = 'Out of order';
  await list.load();
  // The failed read leaves `isLoaded` false and its message in `problem`, so the empty list can't
  // pass for a patient without doctors, and the next `load` reads again.
  expect([list.problem, list.isLoaded]).toEqual(['Out of order', false]);
  shareService.problem = '';
  await list.load();
  expect([list.problem, idsOf(list.doctors)]).toEqual(['', ['weber']]);
});

test('while the list can’t be read, news of a doctor arrive all the same, and the next look asks again', async () => {
  const { changes, service, shareService } = open([share('weber', {}), share('petrov', {})]);
  shareService.problem = 'Out of order';
  // The failure gives an empty list here, and this list must not be kept. That is why the last
  // read below brings both doctors, although just one was announced in between.
  expect(await service.getDoctors()).toEqual([]);
  expect((await service.refreshDoctor('weber'))?.shareId).toBe('weber');
  expect(changes).toEqual(['itemadd weber']);
  shareService.problem = '';
  expect(idsOf(await service.getDoctors())).toEqual(['weber', 'petrov']);
});

describe('a doctor', () => {
  const described = (doctor: Partial<AssociatedDoctor>, more?: Partial<Share>) =>
    open().service.prepareDoctorDetails(share('s', doctor, more))!;
  // A negative number gives a time in the past, which stands for an absence that is over.
  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();

  // Each row gives a share's doctor and the fields that must follow from it. "en: Anna Maria Lind,
  // MD" loses its language prefix, and the initials come from the first and last word before the
  // comma, so A and L. Fallbacks are covered too: a blank name becomes "(No name)" even with a
  // title, a city without a country gets "bg", and response type 6, which the type doesn't allow,
  // still reads as a few hours.
  test.each<[Partial<AssociatedDoctor>, Partial<DoctorRecord>]>([
    [
      { doctorName: 'en: Anna Maria Lind, MD', doctorTitle: 'prof' },
      { initials: 'AL', displayName: `${english.proff} Anna Maria Lind, MD` },
    ],
    [{ doctorName: 'Cher' }, { initials: 'C', displayName: 'Cher' }],
    [
      { doctorName: ' ', doctorTitle: 'dr' },
      { initials: '', displayName: '(No name)' },
    ],
    [{ doctorName: ', MD' }, { initials: '' }],
    [
      { doctorLocation: 'gb', doctorCityName: 'en: Leeds, de: Lies' },
      { location: 'gb', locationText: 'United Kingdom, Leeds' },
    ],
    [{ doctorCityName: 'Varna' }, { location: 'bg', locationText: 'Varna' }],
    [
      { parentHospitalId: 'h', parentHospitalName: 'Heart Centre', doctorInstitution: 'Old' },
      { institutionText: 'Heart Centre' },
    ],
    [
      { status: undefined, doctorCustomSpecialty: 'Knees' },
      { statusText: '', statusVisible: false, specialtyVisible: 'Knees' },
    ],
    [
      { status: 5, doctorCustomSpecialty: 'Knees' },
      { statusText: 'Disconnected', isRejected: true, specialtyVisible: false },
    ],
    [{ doctorResponseType: 1 }, { repliesWithinText: 'an hour' }],
    [{ doctorResponseType: 6 as 5 }, { repliesWithinText: 'a few hours' }],
    [{ doctorResponseType: 1, doctorPatientSetting: { denyAsk: true } }, { repliesWithinText: '' }],
    [{ doctorAwayMode: { untilDate: inDays(-1) } }, { awayUntilDate: undefined, awayUntilText: undefined }],
    [
      { doctorAwayMode: { untilDate: inDays(1) } },
      { awayUntilText: expect.stringMatching(/^Away until \d+ \w+ \d\d:\d\d$/) },
    ],
  ])('with %j', (doctor, expected) => {
    expect(described(doctor)).toMatchObject(expected);
  });

  // These initials come from the names on the share itself and not from the doctor's name.
  test('carries the initials of the family member whose doctor it is', () => {
    expect(described({}, { firstName: 'Sofie', lastName: 'Jensen' }).patientInitials).toBe('SJ');
  });

  test.each([
    [1, '1 day'],
    [3, '3 days'],
    [0, undefined],
  ])('whose consultation lasts %i days and must be paid first agrees to everybody', (followupDays, expected) => {
    const { rules, service } = open();
    // The mock writes to the doctor it is given, so the service must read `followupDays` and
    // `isPendingPrepayment` after this call. The share asks for approval, but the pending
    // prepayment turns `connectApproval` off.
    rules.setPrepaymentDef.mockImplementation((doctor: DoctorRecord) =>
      Object.assign(doctor, { prepaymentDef: { followupDays }, isPendingPrepayment: true }),
    );
    const doctor = service.prepareDoctorDetails(share('s', { doctorConnectApproval: true }))!;
    expect([doctor.followupDaysText, doctor.connectApproval]).toEqual([expected, false]);
  });
});

/**
 * `fieldsWhite` is filled so that the lookup by code can be seen to remove it.
 */
const anna: DirectoryDoctor = { doctorId: 'anna', name: 'Anna Lind', fieldsWhite: { a: 1 }, languages: ['de'] };

test('a code finds a doctor of the directory, one whom the patient has, or nobody', async () => {
  // The key with `%2F` proves that the code is encoded, so that a slash in it doesn't split the
  // path. The null reply stands for a code that nobody has.
  const replies: Record<string, unknown> = {
    'findDoctor/a%2Fb': anna,
    'findDoctor/own': { connectedShare: share('s1', {}) },
    'findDoctor/none': null,
    'getShareByDoctor/': { share: share('s9') },
  };
  const { changes, service, shareService } = open([], replies);
  await service.getDoctors();
  const found = await service.readDoctorViewInfoByCode('a/b');
  expect(found).toMatchObject({ doctor: { name: 'Anna Lind', fieldsWhite: undefined }, previewShareId: 's9' });
  // `expect.anything()` matches neither null nor undefined, so this passes both if `shareId` is
  // missing and if it is undefined.
  expect(found.doctor).not.toHaveProperty('shareId', expect.anything());
  expect((await service.readDoctorByCode('own'))?.shareId).toBe('s1');
  expect(shareService.addShare).toHaveBeenCalled();
  expect(await service.readDoctorViewInfoByCode('none')).toEqual({});
  await expect(service.readDoctorByCode('unknown')).rejects.toThrow('Out of order');
  // Just the code that led to an existing connection is announced. The doctor of the directory
  // isn't one of the patient's doctors yet.
  expect(changes).toEqual(['itemadd s1']);
});

// The last column is the conversation that the link leads to. A plain request with status 1 has
// none, and the doctor is then shown as waiting. The same status on a custom request does lead to
// its conversation, and the doctor isn't waiting.
test.each<[string, StoredShare, string | undefined]>([
  ['waits to be accepted', share('s9', { status: 1 }), undefined],
  ['was declined', share('s9', { status: 3 }), 's9'],
  ['asks for something else', share('s9', { status: 1 }, { isCustomRequest: true }), 's9'],
])('whoever %s comes from the link of the doctor to what there is of it', async (_, stored, conversation) => {
  const { service } = open([], { 'findDoctor/anna': anna, 'getShareByDoctor/': { share: stored } });
  const { doctor, previewShareId } = await service.readDoctorViewInfoByCode('anna');
  expect([previewShareId, doctor!.isWaiting]).toEqual([conversation, !conversation]);
});

test('the list follows what the user does, and who has it learns of it', async () => {
  const { changes, reply, service, shareService, showMessage } = open([share('s1', {}), share('s2', {})], {
    connectDoctorForShare: share('s3', {}),
  });
  const before = await service.getDoctors();
  // A delayed connection doesn't add the doctor to the list yet.
  await service.connectDoctor(service.createDoctorShare(anna), { delayedConnect: true });
  expect(reply).toHaveBeenLastCalledWith(
    'connectDoctorForShare',
    expect.objectContaining({ delayedConnect: true, associatedDoctor: expect.objectContaining({ doctorId: 'anna' }) }),
  );
  expect(changes).toEqual([]);
  const connected = await service.connectDoctor(service.createDoctorShare(anna));
  await service.refreshDoctor('s1');
  // Refuses one deletion only. The first `deleteDoctor` therefore shows a message, returns false
  // and announces nothing, which is why `s3` is still in the list at the end, while the deletion
  // of `s2` goes through.
  shareService.deleteShare.mockRejectedValueOnce(new RequestError('A conclusion is due', 400));
  expect(await service.deleteDoctor(connected)).toBe(false);
  expect(showMessage).toHaveBeenCalledTimes(1);
  expect(await service.deleteDoctor(before[1]!)).toBe(true);
  expect(changes).toEqual(['itemadd s3', 'itemchange s1', 'itemdelete s2']);
  expect(idsOf(await service.getDoctors())).toEqual(['s1', 's3']);
});

test('conversations hear of a deletion before the list of doctors was read, and of one that it never has', async () => {
  const { changes, service } = open([share('s1', {}), share('case', {}, { isVemoraRequest: true })]);
  // Both doctors are prepared straight from a share, as a conversation would have them. The first
  // is deleted before the list was read and the second is a case, which the list leaves out, yet
  // each deletion must be announced.
  await service.deleteDoctor(service.prepareDoctorDetails(share('s1', {}))!);
  await service.getDoctors();
  await service.deleteDoctor(service.prepareDoctorDetails(share('case', {}))!);
  expect(changes).toEqual(['itemdelete s1', 'itemdelete case']);
});

test('a request to be added that fails leaves the doctor as before', async () => {
  const { service, shareService } = open();
  const doctor = service.createDoctorShare(anna);
  // A deep copy, because a change to the share itself would otherwise change the expected value
  // too and hide the difference.
  const before = structuredClone(doctor.originalShare);
  shareService.saveNewShare.mockRejectedValueOnce(new RequestError('offline', 0));
  await expect(service.saveNewDoctor(doctor, 'Martha', 'My heart')).rejects.toThrow('offline');
  expect(doctor.originalShare).toEqual(before);
  const saved = await service.saveNewDoctor(doctor, 'Martha', 'My heart');
  expect(saved).toMatchObject({
    shareId: 'new',
    isWaiting: true,
    originalShare: { associatedDoctor: { name: 'Martha' } },
  });
});

// A missing or empty id means the account holder's own connection, and spaces around an id are
// ignored. An unknown child such as "peter" gets undefined and not the connection of somebody
// else.
test.each([
  [undefined, 'own'],
  ['', 'own'],
  ['sofie ', 'child'],
  ['peter', undefined],
])('the connection with one doctor for the child "%s" is "%s"', async (childId, expected) => {
  const same = { doctorId: 'anna' };
  // The child's share comes first, so taking the first share with this doctor would fail the rows
  // that expect "own".
  const { service } = open([share('child', same, { childId: 'sofie' }), share('own', same)]);
  expect((await service.findConnectedDoctor('anna', childId))?.shareId).toBe(expected);
});

test('a clinic has doctors whom the patient knows and others; a failure is said unless the caller says it', async () => {
  // The reply mixes a share with a doctor of the directory. The first result has a `shareId`, and
  // the second is known by its `doctorId` alone.
  const { service, showMessage } = open([], { 'hospitalDoctors/h1/heart': [share('s1', {}), anna] });
  const doctors = await service.getHospitalDoctors({ doctorId: 'h1', protocol: 'heart' });
  expect(doctors.map(({ shareId, doctorId }) => shareId ?? doctorId)).toEqual(['s1', 'anna']);
  // Without a protocol there is no reply for the request, so it fails. The service then shows a
  // message and returns an empty list, whereas `hideErrorMessage` hands the error to the caller.
  expect(await service.getHospitalDoctors({ doctorId: 'h1' })).toEqual([]);
  expect(showMessage).toHaveBeenCalledTimes(1);
  await expect(service.getHospitalDoctors({ doctorId: 'h1', hideErrorMessage: true })).rejects.toThrow('Out of order');
});

// With an associated doctor, the status decides: 2 and 4 count as a conversation and 1 doesn't,
// and a clinic doesn't count even with status 2. A case or a group counts without a doctor.
test.each<[string, StoredShare, boolean]>([
  ['of an accepted doctor', share('s', {}), true],
  ['that was cancelled', share('s', { status: 4 }), true],
  ['that waits', share('s', { status: 1 }), false],
  ['of a clinic', share('s', { isHospital: true }), false],
  ['without a doctor', share('s'), false],
  ['of a case', share('s', undefined, { isVemoraRequest: true }), true],
  ['of a group', share('s', undefined, { isGroupChat: true }), true],
])('a connection %s is a conversation: %s', (_case, connection, expected) => {
  expect(open().service.isDoctorThread(connection)).toBe(expected);
});

/*
 * Runs the application's own services and view models against the service in the same process,
 * through `inject` instead of a network. For each pair of a promise and a kind of answer, `open`
 * creates a patient and connects the application to it, a press function does what the user would
 * do, and the function it returns reads the resulting states. The service has carried out a change
 * before its answer is delayed or lost, so the application has to cope with a change that it
 * doesn't know has succeeded.
 */
import 'fake-indexeddb/auto';
import '../tests/support/unit';
import type { FastifyInstance } from 'fastify';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import type { StoredShare } from '../src/doctors';
import { ShareService } from '../src/doctors/share-service';
import { MessageDataService } from '../src/messages/data/message-data-service';
import { ShareThreadService } from '../src/messages/data/share-thread-service';
import { GroupChatManager } from '../src/messages/groups/group-chat-manager';
import { ThreadPrepayment } from '../src/messages/paying/thread-prepayment';
import type { Voucher } from '../src/payments';
import { SubscriptionViewModel } from '../src/payments/subscriptions/subscription-view-model';
import { SubscriptionsService } from '../src/payments/subscriptions/subscriptions-service';
import { VoucherService } from '../src/payments/voucher-service';
import { FamilyService } from '../src/profile/family/family-service';
import { FamilyViewModel } from '../src/profile/family/list/family-view-model';
import { endAccount } from '../src/shell/account/account-data/end-account';
import { fakeServices } from '../src/shell/fake-services';
import { createRestServices } from '../src/shell/requests/create-rest-services';
import type { Address } from '../src/shell/requests/operations';
import { RequestError } from '../src/shell/requests/request-error';
import type { RequestOptions } from '../src/shell/requests/requests';
import type { Services } from '../src/shell/services';
import { CacheService } from '../src/shell/storage/cache-service';
import { FakeStorage } from '../src/shell/storage/fake-storage';
import { LastItemCache } from '../src/shell/storage/last-item-cache';
import type { TestPatient } from './control/contract';
import { createService, noPages } from './server';
import { type Patient, World } from './world';

// Tests what the application's texts promise, with good and bad connections. The service, the device and the doctor
// must all have the promised state afterwards.

const world = new World();
/**
 * One service and one world serve all tests; what separates the tests is the new patient that each
 * gets.
 */
let service: FastifyInstance;
beforeAll(async () => {
  service = await createService(noPages, world);
});
afterAll(() => service.close());

/** Ways in which the service's reply to a change can arrive. */
const answers: Record<string, () => Promise<void>> = {
  'at once': async () => {},
  // The service has already made the change when this wait begins, so for 30 milliseconds the
  // device is behind it.
  late: () => new Promise((resolve) => setTimeout(resolve, 30)),
  // As in browsers, status 0 means that no reply arrived. If the application repeats the request,
  // it meets a service that already has the change.
  lost: async () => Promise.reject(RequestError.of({ status: 0 })),
  'from a gateway': async () => Promise.reject(RequestError.of({ status: 504 })),
};

/**
 * These are assigned anew for each test, so the functions in `promises` may read them only when
 * they run, not while the table is built.
 */
let account: TestPatient;
let patient: Patient;
let services: Services;
const showMessage = vi.fn();

/**
 * Prepares one test and must finish before the press function starts. Only one change gets the
 * given `answer`, so a second attempt or a following request goes through undisturbed.
 */
async function open(answer: () => Promise<void>): Promise<void> {
  account = (await service.inject({ method: 'POST', url: '/control/patients', payload: { answerTime: 0 } })).json();
  // The service's own record of the patient, which tests can read and prepare without a request.
  patient = world.patients.get(account.id)!;
  const headers = { 'x-vemora-session': account.session, 'x-vemora-user-key': account.securityKey.privateKey };
  let isDisturbed = false;
  const ajax = async <Reply>(url: string, { method = 'GET', body, reply: kind }: RequestOptions = {}) => {
    // `connectDoctorForShare` becomes `/api/v1/connectDoctorForShare`, while `/user-data` and
    // addresses from `apiUrl` are complete and stay as they are.
    const path = url.startsWith('/') ? url : `/api/v1/${url}`;
    const reply = await service.inject({ method, url: path, headers, payload: body as object });
    if (reply.statusCode !== 200) throw RequestError.of({ status: reply.statusCode, replyText: reply.body });
    // A change that the service refused has already thrown above, so the disturbance meets the
    // first change that succeeded. The flag is set before the wait, so that another change sent
    // during those 30 milliseconds isn't disturbed as well.
    const isFirstChange = method !== 'GET' && !isDisturbed;
    isDisturbed ||= isFirstChange;
    if (isFirstChange) await answer();
    return (kind === 'text' ? reply.body : reply.json()) as Reply;
  };
  const requests = {
    ajax,
    apiUrl: (path: string) => `/api/v1/${path}` as Address,
    getJSON: ajax,
    postJSON: <Reply>(url: string, body?: unknown) => ajax<Reply>(url, { method: 'POST', body }),
  };
  // Takes the place of the loading tool's guard and hands the promise through unchanged.
  const same = <Value>(work: Promise<Value>) => work;
  showMessage.mockClear();
  services = fakeServices({
    activeProfileService: { getId: () => null, isMainProfileActive: () => true },
    app: { showLoading() {}, hideLoading() {} },
    appState: { bind: () => () => {} },
    dialogs: { showConfirm: async () => true, showConfirmWithOptions: async () => true, showMessage },
    loadingTool: { guardSlowDelete: same },
    messageController: { refreshThreadView: async () => {} },
    page: { isNativeShell: false },
    priceService: { formatPrice: String },
    profileService: { updateProfileObject() {} },
    reports: { trackError: (error) => expect.fail(String(error)) },
    requests: requests as never,
    server: createRestServices({ requests: requests as never }),
    site: { redirectToLogin() {} },
    storageService: new FakeStorage(),
    user: {
      id: account.id,
      dates: {},
      clearUserPrivateData: () => localStorage.removeItem('securityKey'),
      getFeatureFlag: async () => true,
      getRefreshPromise: () => ajax('/user-data'),
      getUserPrivateData: () => account.securityKey,
    },
    webNotifications: { setBadge() {}, signOut: async () => {}, start() {}, stop() {} },
  });
  // Each of these constructors takes `services` itself, so they can only be called once that
  // object exists.
  services.cacheService = new CacheService(services);
  services.shareList = new LastItemCache<StoredShare>(services, 'shares', 'share');
  services.shareService = new ShareService(services);
  services.subscriptionsService = new SubscriptionsService(services);
  // Loads the connections first. Otherwise a connection could be missing from the device after a
  // deletion merely because it had never been loaded.
  await services.shareService.getShares();
}

// A storage of its own for each test, so that keys left by an earlier one don't count in the check
// of the deleted account.
beforeEach(() => vi.stubGlobal('localStorage', new FakeStorage()));

/**
 * Searches the service's records, not the list on the device. Despite the `!`, the result is
 * undefined if nothing matches, and the test of the deleted conversation relies on that.
 */
const connection = (wanted: (share: StoredShare) => unknown) =>
  (patient.records('share') as unknown as StoredShare[]).find(wanted)!;
/**
 * Needs only the id, so it also works with a record that was picked up before the deletion.
 */
const isOpenToDoctor = ({ _id }: StoredShare) => Boolean(world.shared(_id));

/**
 * The outer call performs the action, and the function it returns reads the states afterwards. It
 * leaves out `doctor` where the promise doesn't concern one.
 */
type Press = () => Promise<() => { service: unknown; device: unknown; doctor?: unknown }>;

const promises: [string, Press, ReturnType<Awaited<ReturnType<Press>>>][] = [
  [
    'A member of the family is deleted',
    async () => {
      // Picked before the deletion, because the checks below still need its ids when the family
      // member is gone.
      const theirs = connection(({ childId }) => childId);
      const list = new FamilyViewModel(services);
      // Whichever view model is asked for, the answer is this list, so code that looks it up works
      // on the same instance that is checked below.
      services.viewService = { getViewModel: () => list } as never;
      services.familyService = new FamilyService(services);
      await list.load();
      await list.remove(list.familyMembers.find(({ _id }) => _id === theirs.childId)!);
      return () => ({
        service: [...patient.family.keys()].includes(theirs.childId!),
        device: list.familyMembers.some(({ _id }) => _id === theirs.childId),
        doctor: isOpenToDoctor(theirs),
      });
    },
    { service: false, device: false, doctor: false },
  ],
  [
    'The account is deleted',
    async () => {
      const theirs = connection(({ visible }) => visible);
      // Without these entries, a length of 0 would prove nothing. The fake user above removes only
      // `securityKey`, so the profile has to be removed by other code that `endAccount` runs.
      for (const key of ['securityKey', `${account.id}profile`]) localStorage.setItem(key, '{}');
      await endAccount(services);
      return () => ({
        service: world.patients.has(account.id),
        device: localStorage.length,
        doctor: isOpenToDoctor(theirs),
      });
    },
    { service: false, device: 0, doctor: false },
  ],
  [
    'The conversation is deleted, and what was paid for is there with the next one',
    async () => {
      const { _id, associatedDoctor } = connection(({ currentSubscription }) => currentSubscription);
      await services.shareService.deleteShare(_id);
      const { doctorId } = associatedDoctor!;
      // Connects the same doctor again, because the promise is about the next conversation. The
      // deletion must have used up the disturbance by now, since a lost answer here would reject
      // and end the test.
      const next = await services.requests.postJSON<StoredShare>('connectDoctorForShare', {
        associatedDoctor: { doctorId },
      });
      return () => ({
        service: next.currentSubscription?.remainingCount,
        device: services.shareService.getShare(_id),
        doctor: connection((share) => share._id === _id),
      });
    },
    { service: 7, device: undefined, doctor: undefined },
  ],
  [
    'Notifications of a group are turned off',
    async () => {
      const group = connection(({ isGroupChat }) => isGroupChat);
      const shown = await new GroupChatManager(services).toggleMute(group, true);
      // The application was given `group`, so the service's state is looked up again instead of
      // being read from that object.
      return () => ({
        service: connection(({ isGroupChat }) => isGroupChat).groupChat?.isMutedChat,
        device: shown?.isMutedChat,
      });
    },
    { service: true, device: true },
  ],
  [
    'The subscription is cancelled',
    async () => {
      services.viewService = { getCurrentViewId: () => '' } as never;
      const list = new SubscriptionViewModel(services);
      await list.loadSubscriptions();
      const { id } = list.subscriptions.find(({ isActive }) => isActive)!;
      await list.onCancelClick({ id });
      // Requested here, because the returned function is synchronous and can't wait for a reply.
      const { subscriptions } = await services.subscriptionsService.getSubscriptions();
      return () => ({
        service: subscriptions.find((one) => one.id === id)!.status,
        device: list.subscriptions.find((one) => one.id === id)!.subscription_status,
      });
    },
    { service: 'canceled', device: 'Canceled' },
  ],
  ...(['vemoravoucher', 'subscription_credit'] as const).map((provider): (typeof promises)[number] => [
    `The consultation is cancelled, and what paid for it has it back: ${provider}`,
    async () => {
      const share = connection(({ currentSubscription }) => currentSubscription);
      // One second in the past, so that the end date has already passed when the cancellation
      // starts.
      const paymentEndDate = new Date(Date.now() - 1000).toISOString();
      const payment = { id: 'p', paymentId: 'p', status: 2, provider, paymentEndDate };
      // Writes into the service's own record, which spares the test a real payment and the wait
      // for its end. The id `p` ties the prepayment to its payment.
      Object.assign(share, { payments: [payment], doctorPrepayment: { paymentId: 'p', paymentEndDate } });
      delete share.dateAnswered;
      const voucher = patient.customData.patientVoucher as Voucher;
      // The device gets a copy. With a shared object, a refund by the service would appear on the
      // device even if the application did nothing.
      services.user.customData = { patientVoucher: { ...voucher } };
      services.voucherService = new VoucherService(services);
      // Reads both counts from the service's objects at each call, the voucher first, so that a
      // later call can be compared with `before`.
      const left = () => [voucher.remainingCount, share.currentSubscription!.remainingCount];
      const before = left();
      const messages = new MessageDataService(new ShareThreadService(services), services);
      messages.addDbMessage = () => {};
      messages.addDbThread = () => ({}) as never;
      const otherParticipant = { originalShare: share, shareId: share._id };
      const thread = {
        thread: { otherParticipant, shareId: share._id },
        // Hands messages to the real message service, so that one sent while cancelling takes the
        // application's usual way to the service.
        getMessageController: () => ({ sendMessage: (data: never) => messages.addNewMessage(data) }),
      };
      // Returns the prepared thread instead of loading it.
      messages.refreshThread = async () => thread.thread as never;
      services.messageController = { messageService: messages } as never;
      await new ThreadPrepayment(thread as never, services).members.onCancelPrepayment();
      // With a voucher, the difference is [1, 0] and the device's count goes from 3 to 4. With a
      // subscription it is [0, 1] and the voucher stays at 3. A refund given twice after a
      // repeated request would show as 2.
      return () => ({
        service: left().map((count, index) => count! - before[index]!),
        device: services.voucherService.GetVoucher()?.remainingCount,
        doctor: share.payments!.at(-1)!.patientCancelled,
      });
    },
    {
      service: provider === 'vemoravoucher' ? [1, 0] : [0, 1],
      device: provider === 'vemoravoucher' ? 4 : 3,
      doctor: true,
    },
  ]),
];

// Seven promises with four kinds of answer give 28 tests.
test.each(
  promises.flatMap(([promise, press, kept]) =>
    Object.keys(answers).map((answer) => [promise, answer, press, kept] as const),
  ),
)('%s; the answer comes %s', async (_promise, answer, press, kept) => {
  await open(answers[answer]!);
  const look = await press();
  // The patient must not see an error.
  expect(showMessage.mock.calls).toEqual([]);
  // `toEqual` treats a missing key like undefined, so entries without a doctor pass, while a
  // connection that still exists where undefined is expected fails.
  expect(look()).toEqual(kept);
});

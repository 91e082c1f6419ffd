/*
 * Checks which call counts as active, and how `VideoCallReceiver` offers, withdraws and opens
 * calls. Messages go in through `onFirstMessages` and `beforeNew`, and the results are read from
 * the flags of the cards, the mocks and the stored running call. The fake conversation and the
 * tests share the variable `cards`, while `currentCall` belongs to the module under test.
 * Therefore `beforeEach` has to reset both before it builds a new receiver.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import type { PreparedMessage, ThreadMessage } from '../../messages';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { ServiceClock } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { stored } from '../../shell/storage/keys';
import { findActiveCall } from './active-call';
import { currentCall, endCurrentCall } from './current-call';
import { VideoCallReceiver } from './video-call-receiver';

vi.mock('../../platform/realtime-database', () => ({ openRealtimeDatabase: async () => ({}) }));

const NOW = Date.parse('2026-05-04T10:00:00Z');
const MINUTE = 60_000;

/**
 * The id of the message defaults to that of its call, so the card of `start('a')` has the id `a`.
 * `fields` comes last and can replace any default.
 */
const message = (fields: Partial<ThreadMessage>, minutesAgo = 0): ThreadMessage => ({
  _id: fields.callId!,
  shareId: 'share',
  date: new Date(NOW - minutesAgo * MINUTE).toISOString(),
  ...fields,
});
const start = (callId: string, minutesAgo = 0, fields: Partial<ThreadMessage> = {}) =>
  message({ callId, callRequestStart: true, ...fields }, minutesAgo);
/**
 * Has an id of its own, because it is a different message from the start of the call. Only
 * `callId` links the two.
 */
const end = (callId: string) => message({ _id: `end of ${callId}`, callId, callRequestEnd: true });

// Messages without a given age share the same date, so their order in the list decides which is
// the newest. An older call isn't offered again when the newest has ended. The limit of age is
// exact: 89 minutes still count, 90 don't.
test.each([
  ['the newest of two', [start('a'), start('b')], 'b'],
  ['a group’s', [message({ callId: 'a', groupCallRequestStart: true })], 'a'],
  ['one that has ended', [start('a'), end('a')], undefined],
  ['another one has ended', [end('b'), start('a')], 'a'],
  ['the newest has ended', [start('a'), start('b'), end('b')], undefined],
  ['an hour and a half old', [start('a', 90)], undefined],
  ['a little younger', [start('a', 89)], 'a'],
  ['the user’s own', [start('a', 0, { isOutgoing: true })], undefined],
])('the call that can be joined: %s', (_name, messages, id) => {
  expect(findActiveCall(messages, { now: () => new Date(NOW) })?.callId).toBe(id);
});

const onEnded = vi.fn();
const navigateToView = vi.fn();
const showMessage = vi.fn();
const trackError = vi.fn();
/** Mock of the request that reads the current version of a message. */
const getJSON = vi.fn();
const device = { system: undefined as 'android' | undefined, majorVersion: 0, isTablet: false, browser: '' };
let services: Services;
let isBound: boolean;
let receiver: VideoCallReceiver;
let cards: PreparedMessage[];

/**
 * `onCard` sets the flags from what the receiver knows at this moment. A card made before the
 * receiver has heard of the call isn't offered for joining.
 */
const cardOf = (originalMessage: ThreadMessage) => {
  const card = { _id: originalMessage._id, originalMessage } as PreparedMessage;
  receiver.onCard(card);
  return card;
};

beforeEach(() => {
  vi.clearAllMocks();
  // The receiver catches errors while it prepares calls and only reports them. Without this, such
  // an error would go unnoticed here. It is set anew for each test because one of them replaces
  // it.
  trackError.mockImplementation((error) => expect.fail(String(error)));
  // Without fake timers this changes only the date, so `vi.waitFor` still works with real time.
  vi.setSystemTime(NOW);
  Object.assign(device, { system: undefined, majorVersion: 0 });
  currentCall.id = '';
  isBound = false;
  cards = [];
  // By default the service answers that the patient didn't take part, as `callConnected` is
  // absent.
  getJSON.mockResolvedValue({ originalMessage: {} });
  services = fakeServices({
    dialogs: { showMessage },
    messageController: { getThreadViewModel: () => undefined },
    nativeShell: { device },
    reports: { trackError },
    requests: { getJSON },
    user: { id: 'patient', getFeatureFlag: async () => undefined },
    viewService: {
      getViewModel: (() => ({ callId: 'a', thread: {}, onEnded, isInFront: () => true })) as never,
      // Read at the time of the question, so a test can still change `isBound` after the services
      // were built.
      isBound: () => isBound,
      navigateToView,
    },
  });
  const thread = {
    thread: {},
    isInitialized: () => true,
    // A getter, because a refresh puts a new array into `cards`.
    get threadMessages() {
      return cards;
    },
    messageService: { updateCachedMessage: vi.fn() },
    // Builds the card anew through `onCard`, so its flags follow the receiver's present state.
    // Without a card, no id matches and nothing changes.
    _refreshMessageUI(card?: Pick<PreparedMessage, '_id'>, message?: ThreadMessage) {
      cards = cards.map((one) => (one._id === card?._id ? cardOf(message ?? one.originalMessage) : one));
    },
  };
  receiver = new VideoCallReceiver(thread as never, services);
});

// Judged by the device alone, a call from just now would look a day old on a fast clock, and one
// from 90 minutes ago would seem to lie in the future on a slow one.
test.each([
  ['is right', 0, 0, true],
  ['is a day fast', 24, 0, true],
  ['is a day slow', -24, 0, true],
  ['is a day fast, and the call is over', 24, 90, false],
  ['is a day slow, and the call is over', -24, 90, false],
])('a doctor rings, and the clock of the device %s', (_name, hours, minutesAgo, isOffered) => {
  const clocks = { web: new ServiceClock(), phone: new ServiceClock() };
  vi.setSystemTime(NOW + hours * 60 * MINUTE);
  clocks.web.hear(new Response('', { headers: { Date: new Date(NOW).toUTCString() } }));
  for (const [device, serviceClock] of Object.entries(clocks)) {
    services.serviceClock = serviceClock;
    const called = new VideoCallReceiver(receiver.threadView, services);
    // The phone can't read the header `Date`, so it learns the service's time from the message `later`.
    called.onFirstMessages([start('a', minutesAgo), message({ _id: 'later', isOutgoing: true })]);
    const card = { _id: 'a', originalMessage: start('a', minutesAgo) } as PreparedMessage;
    called.onCard(card);
    // The name of the clock is compared too, so that a failure shows which of the two was wrong.
    expect([device, card.allowJoinCall]).toEqual([device, isOffered]);
  }
});

test('a call without a name is refused: others without one would be in it', () => {
  // Replaces the failing implementation from `beforeEach`, so that a report doesn't end this test.
  trackError.mockReturnValue(undefined);
  receiver.joinVideoCall(cardOf(start('a', 0, { callId: undefined })));
  expect(navigateToView).not.toHaveBeenCalled();
  expect(showMessage).toHaveBeenCalledWith(texts.problemJoiningVideoCall);
});

test('a call that ends, or a newer one, takes the offer to join away', () => {
  const [first, second] = [start('a'), start('b')];
  receiver.onFirstMessages([first]);
  cards = [cardOf(first)];
  expect(cards[0]!.allowJoinCall).toBe(true);
  receiver.beforeNew([second]);
  // The second card is added after `beforeNew`, so `onCard` already finds `b` as the active call.
  cards.push(cardOf(second));
  expect(cards.map(({ allowJoinCall }) => allowJoinCall)).toEqual([false, true]);
  receiver.beforeNew([end('b')]);
  expect(cards.map(({ allowJoinCall }) => allowJoinCall)).toEqual([false, false]);
});

// The two rows reach the question to the service in different ways: the first by the id of the
// ended call, the second because `a` was the active one until then.
test.each([
  ['it ends', end('a')],
  ['the doctor calls anew', start('b')],
])('a call that was taken on another device is no missed one when %s', async (_name, news) => {
  receiver.onFirstMessages([start('a')]);
  cards = [cardOf(start('a'))];
  getJSON.mockResolvedValue({ originalMessage: start('a', 0, { callConnected: true }) });
  receiver.beforeNew([news]);
  // Until the service has answered, the card doesn't say whether the call was missed.
  expect(cards[0]!.callJoined).toBeUndefined();
  await vi.waitFor(() => expect(cards).toMatchObject([{ allowJoinCall: false, callJoined: true }]));
  const { updateCachedMessage } = receiver.threadView.messageService;
  expect(updateCachedMessage).toHaveBeenCalledWith(start('a'), expect.objectContaining({ callConnected: true }));
});

test('a call that ends while the service is in trouble gets its words once it answers', async () => {
  vi.useFakeTimers({ now: NOW });
  receiver.onFirstMessages([start('a')]);
  cards = [cardOf(start('a'))];
  // Only a lost request (status 0) is repeated at once by `readCall`. A 502 is thrown, and the
  // receiver asks again after a pause.
  getJSON.mockRejectedValueOnce(RequestError.of({ status: 502 }));
  receiver.beforeNew([end('a')]);
  // Lets the failed answer arrive without any time passing, so the pause before the second
  // question still runs.
  await vi.advanceTimersByTimeAsync(0);
  expect(cards[0]!.callJoined).toBeUndefined();
  await vi.advanceTimersByTimeAsync(1000);
  expect(cards[0]!.callJoined).toBe(false);
  vi.useRealTimers();
});

test('a call that nobody has taken is a missed one', async () => {
  receiver.onFirstMessages([start('a')]);
  cards = [cardOf(start('a'))];
  receiver.beforeNew([end('a')]);
  await vi.waitFor(() => expect(cards).toMatchObject([{ allowJoinCall: false, callJoined: false }]));
});

test('what the open conversation reads ends the call that the user is in, and no other', () => {
  // The view of the call counts as open now, and its view model belongs to call `a`.
  isBound = true;
  receiver.beforeNew([end('b')]);
  expect(onEnded).not.toHaveBeenCalled();
  receiver.beforeNew([end('a')]);
  expect(onEnded).toHaveBeenCalledOnce();
});

test('a call that ends while it is still being opened doesn’t begin; until then a reload leads back to it', async () => {
  vi.stubGlobal('sessionStorage', new FakeStorage());
  receiver.joinVideoCall(cardOf(start('a')));
  expect(stored.runningCall.read()).toEqual({ userId: 'patient', shareId: 'share' });
  receiver.beforeNew([end('a')]);
  expect([currentCall.id, stored.runningCall.read()]).toEqual(['', undefined]);
  // The second argument of `navigateToView` is a function that loads the view. Run after the end
  // of the call, it yields nothing to show.
  await expect(navigateToView.mock.calls[0]![1]()).resolves.toBeUndefined();
});

// The rows hold functions because `receiver` is only created in `beforeEach`, after this table was
// built.
test.each([
  ['is left', () => receiver.dispose()],
  [
    'says that the call is over',
    () => {
      // `beforeNew` takes the active call away, and `onRead` then passes on that there is no offer
      // any more.
      receiver.beforeNew([end('a')]);
      receiver.onRead();
    },
  ],
])('a reload leads back to the conversation that offers a call, also after leaving that, until it %s', (_when, end) => {
  vi.stubGlobal('sessionStorage', new FakeStorage());
  const here = { userId: 'patient', shareId: 'share' };
  receiver.onFirstMessages([start('a')]);
  receiver.onRead();
  expect(stored.runningCall.read()).toEqual(here);
  receiver.joinVideoCall(cardOf(start('a')));
  // Ends the call only. The offer made by `onRead` still stands, so the stored conversation
  // remains.
  endCurrentCall('a');
  expect(stored.runningCall.read()).toEqual(here);
  end();
  expect(stored.runningCall.read()).toBeUndefined();
});

test('a reload leads back to the call that the page is in, whatever becomes of the conversation before it', () => {
  vi.stubGlobal('sessionStorage', new FakeStorage());
  receiver.joinVideoCall(cardOf(start('a')));
  // The receiver has no active call here, so both `onRead` and `dispose` withdraw the offer. The
  // running call must keep its entry nevertheless.
  receiver.onRead();
  receiver.dispose();
  expect(stored.runningCall.read()).toEqual({ userId: 'patient', shareId: 'share' });
});

test('one call at a time, and none on a device that can’t', () => {
  receiver.joinVideoCall(cardOf(start('a')));
  expect([navigateToView.mock.calls.length, currentCall.id]).toEqual([1, 'a']);
  receiver.joinVideoCall(cardOf(start('b')));
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('another call'));
  currentCall.id = '';
  Object.assign(device, { system: 'android', majorVersion: 4 });
  receiver.joinVideoCall(cardOf(start('b')));
  expect(showMessage).toHaveBeenLastCalledWith(expect.stringContaining('not supported on this device'));
  // Counts over the whole test: only the first of the three attempts opened a view.
  expect(navigateToView).toHaveBeenCalledOnce();
});

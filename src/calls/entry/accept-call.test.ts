/*
 * Checks what happens after a user accepts a call in a notification: the call opens, its
 * conversation opens, or a message appears. Fake services stand in for the server, the message
 * store and the navigation, and the tests steer them through the variables `messages`, `news` and
 * `hasRoom`. The call that was entered is read from the shared `currentCall`, which has to be
 * emptied before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import type { ThreadMessage } from '../../messages';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { acceptVideoCallMessage } from './accept-call';
import { currentCall } from './current-call';

const getJSON = vi.fn();
const navigateToView = vi.fn();
const hideLoading = vi.fn();
const showMessage = vi.fn();
const trackError = vi.fn();
const openThread = vi.fn(async () => {});
const keepUnread = vi.fn();
let messages: Partial<ThreadMessage>[] = [];
/**
 * Answer of the messages module to whether a conversation may open without interrupting the user.
 */
let hasRoom = true;
/** New messages that the device doesn't have yet. */
let news: Partial<ThreadMessage>[] = [];
/**
 * The clock stands at 10:10 and ignores the fallback time that `findActiveCall` passes to it. The
 * feature flag is undefined, so calls open in the application's own view unless a test overrides
 * it.
 */
const services = fakeServices({
  app: { showLoading() {}, hideLoading },
  dialogs: { showMessage },
  featureParts: { ready: async () => {} },
  messageController: {
    openThread,
    messageService: {
      // Returns the same object, so the thread in these tests is the `dbThread` of the response.
      addDbThread: (thread: object) => thread,
      getNewThreadMessages: async () => news,
      keepUnread,
      getCachedThreadMessages: () => messages,
    },
  } as never,
  moduleService: { getModuleByName: () => ({ hasRoom: () => hasRoom }) as never },
  requests: { getJSON },
  reports: { trackError },
  serviceClock: { now: () => new Date('2026-03-01T10:10:00Z') },
  user: { getFeatureFlag: async () => undefined },
  viewService: { navigateToView },
});

beforeEach(() => {
  // Also drops the responses set for `getJSON`, so each test has to set its own.
  vi.resetAllMocks();
  vi.stubGlobal('sessionStorage', new FakeStorage());
  currentCall.id = '';
  hasRoom = true;
  [messages, news] = [[], []];
});

/**
 * Started ten minutes before the fake clock's time, well within the 90 minutes for which a call
 * can be joined.
 */
const call = { _id: 'message', callId: 'call', callRequestStart: true, date: '2026-03-01T10:00:00Z' };

// Each number is the status of one failed request; the requests after them succeed. Two failures
// with status 0 are made up for by repeating the request, but the third ends the attempt. A 404
// does so at once, although the next request would succeed.
test.each([
  ['one request is lost', [0], 'call'],
  ['two are lost', [0, 0], 'call'],
  ['the line is dead', [0, 0, 0], 'error'],
  ['the call isn’t there any more', [404], 'error'],
])('the user answers a call, and %s', async (_name, failures, shown) => {
  for (const status of failures) getJSON.mockRejectedValueOnce(RequestError.of({ status }));
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: call });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect(hideLoading).toHaveBeenCalledOnce();
  expect(navigateToView).toHaveBeenCalledTimes(shown === 'call' ? 1 : 0);
  // The error itself is passed to the dialog, not a text made from it.
  expect(showMessage.mock.calls).toEqual(shown === 'error' ? [[RequestError.of({ status: failures[0]! })]] : []);
});

/**
 * At 40 minutes old, this call could still be joined by its age. It is ignored because it began
 * before the accepted one.
 */
const earlier = { ...call, _id: 'other', callId: 'earlier', date: '2026-03-01T09:30:00Z' };
const later = { ...call, _id: 'other', callId: 'later', date: '2026-03-01T10:01:00Z' };
const endOf = ({ callId }: typeof call) => ({
  _id: 'end',
  callId,
  callRequestEnd: true,
  date: '2026-03-01T10:05:00Z',
});
// The newest call decides. When `later` is over, the user gets the conversation, even though no
// message says that `call` has ended. The accepted message is put before the list, so it is found
// even if the list lacks it. Yesterday's call is 24 hours and 10 minutes old, past the limit of 90
// minutes.
test.each([
  ['goes on', [earlier, call], 'call'],
  ['has made room for a new one', [call, later], 'later'],
  ['has ended before the doctor called again', [call, endOf(call), later], 'later'],
  ['has made room for one that is over, too', [call, later, endOf(later)], 'conversation'],
  ['isn’t in the list yet', [earlier], 'call'],
  ['isn’t in the list, unlike a new one', [later], 'later'],
  ['is over', [call, endOf(call)], 'conversation'],
  ['is of yesterday', [{ ...call, date: '2026-02-28T10:00:00Z' }], 'conversation'],
])('who takes a call that %s', async (_name, known, shown) => {
  messages = known;
  // The server returns the accepted message as it is in the list, so that the changed date of
  // yesterday's call counts; otherwise it returns `call`.
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: known.find(({ _id }) => _id === call._id) ?? call });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  // `currentCall.id` tells which call was opened, which the number of navigations alone wouldn't
  // show.
  expect(openThread.mock.calls.length ? 'conversation' : currentCall.id).toBe(shown);
  expect(navigateToView).toHaveBeenCalledTimes(shown === 'conversation' ? 0 : 1);
});

test('whoever takes a call too late, in the middle of something, reads so and stays there', async () => {
  hasRoom = false;
  const old = { ...call, date: '2026-02-28T10:00:00Z' };
  messages = [old];
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: old });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect([showMessage.mock.calls, openThread.mock.calls]).toEqual([[[texts.callEnded]], []]);
});

test.each([true, false])(
  'the call is held in a room outside the application, and the patient got in: %s',
  async (isJoined) => {
    getJSON.mockResolvedValue({ dbThread: {}, originalMessage: call });
    const updateThreadMessage = vi.fn();
    const { messageService } = services.messageController;
    // `joinRoom` doesn't wait until the patient has entered. The checks can still follow directly,
    // because the fake room answers at once and its handler runs before this promise resolves.
    await acceptVideoCallMessage(
      { shareId: 'share', messageId: 'message' },
      {
        ...services,
        messageController: { messageService, updateThreadMessage, triggerMessagesEvent() {} } as never,
        moduleService: { getModuleByName: () => ({ joinCustomCall: async () => isJoined }) as never } as never,
        profileService: { profile: async () => ({}) } as never,
        user: { id: 'user', getFeatureFlag: async () => true } as never,
      },
    );
    // Without this update, the conversation would say that a patient who has joined has missed the call.
    expect(updateThreadMessage).toHaveBeenCalledTimes(Number(isJoined));
    // The id is set before the room is entered, so a failed entry has to clear it again.
    expect(currentCall.id).toBe(isJoined ? 'call' : '');
  },
);

test('what is read for a call stays unread', async () => {
  // The cached list stays empty here, so the call is found through the accepted message, while
  // `news` is what has to be kept unread.
  news = [call];
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: call });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect(keepUnread.mock.calls).toEqual([[{}, news]]);
});

test('a call without a name is refused', async () => {
  // The explicit `undefined` overrides the id that the spread copies from `call`.
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: { ...call, callId: undefined } });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect(navigateToView).not.toHaveBeenCalled();
  expect(showMessage).toHaveBeenCalledWith(texts.problemJoiningVideoCall);
});

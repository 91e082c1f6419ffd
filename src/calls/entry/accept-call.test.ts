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
let hasRoom = true;
/** what the device lacked */
let news: Partial<ThreadMessage>[] = [];
const services = fakeServices({
  app: { showLoading() {}, hideLoading },
  dialogs: { showMessage },
  featureParts: { ready: async () => {} },
  messageController: {
    openThread,
    messageService: {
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
  vi.resetAllMocks();
  vi.stubGlobal('sessionStorage', new FakeStorage());
  currentCall.id = '';
  hasRoom = true;
  [messages, news] = [[], []];
});

test.each([
  ['one request is lost', [0], 'call'],
  ['two are lost', [0, 0], 'call'],
  ['the line is dead', [0, 0, 0], 'error'],
  ['the call isn’t there any more', [404], 'error'],
])('the user answers a call, and %s', async (_name, failures, shown) => {
  for (const status of failures) getJSON.mockRejectedValueOnce(RequestError.of({ status }));
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: { callId: 'call' } });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect(hideLoading).toHaveBeenCalledOnce();
  expect(navigateToView).toHaveBeenCalledTimes(shown === 'call' ? 1 : 0);
  expect(showMessage.mock.calls).toEqual(shown === 'error' ? [[RequestError.of({ status: failures[0]! })]] : []);
});

const call = { _id: 'message', callId: 'call', callRequestStart: true, date: '2026-03-01T10:00:00Z' };
test.each([
  ['goes on', [call], 'call'],
  [
    'is over',
    [call, { _id: 'end', callId: 'call', callRequestEnd: true, date: '2026-03-01T10:05:00Z' }],
    'conversation',
  ],
  ['is of yesterday', [{ ...call, date: '2026-02-28T10:00:00Z' }], 'conversation'],
])('who takes a call that %s', async (_name, known, shown) => {
  messages = known;
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: call });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect([navigateToView.mock.calls.length, openThread.mock.calls.length]).toEqual(shown === 'call' ? [1, 0] : [0, 1]);
});

test('whoever takes a call too late, in the middle of something, reads so and stays there', async () => {
  hasRoom = false;
  messages = [{ ...call, date: '2026-02-28T10:00:00Z' }];
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: call });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect([showMessage.mock.calls, openThread.mock.calls]).toEqual([[[texts.callEnded]], []]);
});

test('who takes a call on a new device has read there what they read elsewhere', async () => {
  const [old, answer, unread] = [{ _id: 'old' }, { _id: 'answer', isOutgoing: true }, { _id: 'unread' }];
  news = [old, unread, answer, call];
  const thread = { shareId: 'share', unreadMessages: 2 };
  getJSON.mockResolvedValue({ dbThread: thread, originalMessage: call });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect(keepUnread.mock.calls).toEqual([[thread, [call, unread]]]);
});

test('a call without a name is refused', async () => {
  getJSON.mockResolvedValue({ dbThread: {}, originalMessage: {} });
  await acceptVideoCallMessage({ shareId: 'share', messageId: 'message' }, services);
  expect(navigateToView).not.toHaveBeenCalled();
  expect(showMessage).toHaveBeenCalledWith(texts.problemJoiningVideoCall);
});

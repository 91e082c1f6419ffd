/*
 * Runs the real `ThreadReader` with fake timers against a fake view model and message service, and
 * checks when it asks again, what it shows and what it marks as seen. `open` builds a new reader
 * and conversation, while the mocks of the requests are shared and get their defaults back before
 * each test. Many tests change `isSeen` or a mock's answer between two steps, and then advance the
 * clock so that a planned retry can run.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { endPauses } from '../../shell/helpers/backoff';
import { wait } from '../../shell/helpers/wait';
import { RequestError } from '../../shell/requests/request-error';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { MessageDataService } from '../data/message-data-service';
import type { ThreadMessage } from '../model/thread-message';
import { ThreadReader } from './thread-reader';

const DATE = '2026-01-01T10:00:00.000Z';
const offline = new RequestError('offline', 0);
const refreshThread = vi.fn();
const getNewThreadMessages = vi.fn();
const keepUnread = vi.fn();
const updateThreadRead = vi.fn();
const hasThread = vi.fn();

function open() {
  const shown: ThreadMessage[][] = [];
  const viewModel = {
    thread: { shareId: 's1' },
    readUntil: null as Date | null,
    isBehind: false,
    isGone: false,
    threadLoaded: true,
    isSeen: true,
    isInitialized: () => true,
    // Evaluated at each call, so a test can hide the conversation in the middle of a request by
    // changing `isSeen`.
    isInFront: () => viewModel.isSeen,
    isFollowed: () => viewModel.isSeen,
    // Together with `threadLoaded`, this leads the reader to `appendMessages`. The fake has no
    // `loadMessages`.
    checkAllRead: () => false,
    appendMessages: (messages: ThreadMessage[]) => shown.push(messages),
    setThread() {},
    setInternetConnected: vi.fn(),
    showLoadingMessages() {},
    hideLoadingMessages() {},
    onRead() {},
  };
  const messageService = {
    threadService: { refreshThread },
    getNewThreadMessages,
    hasThread,
    markShown() {},
    takeThread() {},
    markSeen() {},
    keepUnread,
    updateThreadRead,
  } as unknown as MessageDataService;
  const read = () => reader.read(viewModel as unknown as PatientThreadViewModel);
  const reader = new ThreadReader(
    fakeServices({
      activeProfileService: { getId: () => null, isInFamily: async () => true },
      // Like the real `catchUp`, this also loads the open conversation again.
      pageLife: { catchUp: () => wait(10).then(() => void read()) },
    }),
    messageService,
  );
  return { viewModel, shown, read };
}

beforeEach(() => {
  // The reset also removes the mocks' answers, so the defaults below must be set after it.
  vi.resetAllMocks();
  vi.useFakeTimers();
  refreshThread.mockResolvedValue({});
  // Returns m1 only while `readUntil` is null. If a failed attempt moved `readUntil` forward, the
  // message would be lost.
  getNewThreadMessages.mockImplementation(async (_thread, since) => (since ? [] : [{ _id: 'm1', date: DATE }]));
});

test('messages whose conversation could not be read come with the next try', async () => {
  const { read, shown, viewModel } = open();
  // Only the first refresh fails. `getNewThreadMessages` succeeds in that attempt, but its result
  // is dropped and `readUntil` stays null, so the retry gets m1 again and shows it once.
  refreshThread.mockRejectedValueOnce(offline);
  const reading = read();
  await vi.advanceTimersByTimeAsync(1000);
  await reading;
  expect(shown).toEqual([[{ _id: 'm1', date: DATE }]]);
  expect(viewModel.readUntil).toEqual(new Date(DATE));
});

test('an unreachable service is asked less and less often, however many wait for it', async () => {
  const { read } = open();
  refreshThread.mockRejectedValue(offline);
  for (let press = 0; press < 5; press++) void read();
  await vi.advanceTimersByTimeAsync(3500);
  // All five presses send a request before the first failure is known. They then share one planned
  // retry, so 3.5 seconds add two requests instead of two for each press.
  expect(refreshThread).toHaveBeenCalledTimes(5 + 2);
});

test('nothing is read, and so marked as seen, while nobody looks', async () => {
  const { read, viewModel } = open();
  refreshThread.mockRejectedValueOnce(offline);
  void read();
  viewModel.isSeen = false;
  await vi.advanceTimersByTimeAsync(5000);
  // The pause ends while `isFollowed` returns false, so no second request is sent, and `isBehind`
  // records that messages still have to be loaded.
  expect([refreshThread.mock.calls.length, viewModel.isBehind]).toEqual([1, true]);
  viewModel.isSeen = true;
  await read();
  expect([updateThreadRead.mock.calls.length, viewModel.isBehind]).toEqual([1, false]);
});

test.each([
  ['beneath a call', true],
  ['after the patient has gone back', false],
])('what is read %s stays unread', async (_when, isOpen) => {
  const { read, shown, viewModel } = open();
  const before = viewModel.thread;
  const reading = read();
  // Both requests have been sent by now. The reader looks at the view again only after they
  // succeed, and then decides between marking as seen and `keepUnread`.
  viewModel.isSeen = false;
  viewModel.isInitialized = () => isOpen;
  await reading;
  const message = { _id: 'm1', date: DATE };
  expect([updateThreadRead.mock.calls, keepUnread.mock.calls]).toEqual([[], [[before, [message]]]]);
  expect(shown).toEqual(isOpen ? [[message]] : []);
});

test('a conversation that another device has deleted is closed, and asked for no more', async () => {
  const { read, viewModel } = open();
  refreshThread.mockRejectedValue(new RequestError('unknown', 404));
  // A 404 alone doesn't make the conversation count as deleted: `hasThread` must also answer
  // false. Afterwards `read` returns before sending anything, which also ends the planned retry.
  hasThread.mockResolvedValue(false);
  void read();
  await vi.advanceTimersByTimeAsync(3500);
  await read();
  expect([viewModel.isGone, refreshThread.mock.calls.length]).toEqual([true, 1]);
});

test.each([
  [403, 4],
  [404, 4],
  [429, 4],
  [500, 4],
])('a service that answers %i is asked %i times in ten seconds, whoever wants to know', async (status, requests) => {
  const { read, viewModel } = open();
  refreshThread.mockRejectedValue(new RequestError('no', status));
  hasThread.mockResolvedValue(true);
  void read();
  // A press during a pause gets the planned retry back and sends nothing. The 4 requests are
  // therefore the first one and three retries.
  for (let second = 0; second < 10; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    void read();
  }
  expect([viewModel.isGone, refreshThread.mock.calls.length]).toEqual([false, requests]);
  refreshThread.mockResolvedValue({});
  // No press follows here, so the planned retry alone must restore the connection.
  await vi.advanceTimersByTimeAsync(8000);
  expect(viewModel.setInternetConnected).toHaveBeenLastCalledWith(true);
});

test('a doctor who calls after a long refusal is there at once', async () => {
  const { read, viewModel } = open();
  refreshThread.mockRejectedValue(new RequestError('no', 403));
  hasThread.mockResolvedValue(true);
  void read();
  await vi.advanceTimersByTimeAsync(75_000);
  refreshThread.mockResolvedValue({});
  // A push notification arrives, and ends the backoff.
  endPauses();
  void read();
  // Advancing by zero only lets pending promises finish. The test would fail if the retry still
  // waited for the rest of its pause.
  await vi.advanceTimersByTimeAsync(0);
  expect(viewModel.setInternetConnected).toHaveBeenLastCalledWith(true);
});

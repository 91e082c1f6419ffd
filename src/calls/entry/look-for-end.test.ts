/*
 * Drives `lookForEnd` with fake timers against a fake call and a fake message service. A test
 * changes the state that decides whether reading is due, lets time pass with `settle`, and then
 * counts how often the call was ended, the service asked or a notice queued. `beforeEach` starts
 * the search anew while nothing is due, so nothing is read until a test changes something.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { reactive } from 'vue';
import type { ThreadMessage } from '../../messages';
import { fakeServices } from '../../shell/fake-services';
import { AppState } from '../../shell/hooks/app-state';
import { RequestError } from '../../shell/requests/request-error';
import type { CallViewModel } from '../screen/call-view-model';
import { lookForEnd } from './look-for-end';

const onEnded = vi.fn();
const getNewThreadMessages = vi.fn();
const keepUnread = vi.fn();
const announce = vi.fn();
const open = vi.fn();
let appState: AppState;
const userStart = { isKeyMissing: false };
let kept: object[];
let call: CallViewModel;
/** True if the patient sees the conversation instead of the call. */
let isInFront: boolean;
let stop: () => void;

const start = { _id: 'start', callId: 'call', callRequestStart: true, date: '2026-03-01T10:00:00Z' };
const end = { _id: 'end', callId: 'call', callRequestEnd: true, date: '2026-03-01T10:05:00Z' };
const text = { _id: 'text', message: 'I call you back', date: '2026-03-01T10:04:00Z' };

/** Sets the new messages that the service has. */
const has = (...messages: object[]) =>
  getNewThreadMessages.mockImplementation(async () => {
    // The messages enter the cache only when the service is asked. `followCall` gets the whole
    // cache, so the start of the call stays in it.
    kept = [start, ...messages];
    return messages as ThreadMessage[];
  });
/**
 * Even without a delay this lets pending promises finish, so the first read completes before the
 * pause of 2000 ms is over.
 */
const settle = (time = 0) => vi.advanceTimersByTimeAsync(time);

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  appState = new AppState();
  appState.isRunning = true;
  userStart.isKeyMissing = false;
  kept = [start];
  isInFront = false;
  // Only messages with text count as unread here. The message that ends a call has none, so it
  // queues no notice.
  keepUnread.mockImplementation((_thread, messages: ThreadMessage[]) => messages.some(({ message }) => message));
  // The search watches `isBehind` and `isCallRunning`. Changes to a plain object would not wake
  // it.
  call = reactive({
    callId: 'call',
    thread: { shareId: 'share' },
    isBehind: false,
    isCallRunning: false,
    onEnded,
  }) as never;
  Object.assign(call, { isInitialized: () => true, isInFront: () => true });
  const services = fakeServices({
    appState,
    messageController: {
      getThreadViewModel: () => ({ thread: { shareId: 'share' }, isInFront: () => isInFront }) as never,
      messageService: { getNewThreadMessages, getCachedThreadMessages: () => kept, keepUnread } as never,
    },
    payloadQueue: { add: announce },
    reports: { trackError() {} },
    userStart,
    viewService: { isBound: () => true, getViewModel: (() => call) as never },
  });
  stop = lookForEnd(call, services, open);
  // Vitest runs the returned function after each test, so no search goes on into the next one.
  return () => stop();
});

test('the line is back, and the doctor has ended the call meanwhile', async () => {
  has(end);
  // The event sets `isBehind`, which makes reading due at once.
  appState.trigger('running', {});
  await settle();
  expect([onEnded.mock.calls.length, announce.mock.calls.length]).toEqual([1, 0]);
});

test.each([
  ['beneath the call', false, 1],
  ['before the patient, who has gone there from the call', true, 0],
])('what was written meanwhile lies %s', async (_where, isSeen, notices) => {
  isInFront = isSeen;
  has(text);
  appState.trigger('running', {});
  await settle();
  expect(keepUnread.mock.calls.flatMap(([, unseen]) => unseen)).toEqual(Array(notices).fill(text));
  expect(announce.mock.calls).toEqual(Array(notices).fill([{ type: 'message', shareId: 'share' }]));
});

test('as long as the doctor is there nothing is read', async () => {
  has(end);
  Object.assign(call, { isCallRunning: true });
  appState.trigger('running', {});
  await settle(60_000);
  expect(getNewThreadMessages).not.toHaveBeenCalled();
  // `isBehind` is still set from the event above, so the end of the connection alone starts the
  // read.
  Object.assign(call, { isCallRunning: false });
  await settle();
  expect(onEnded).toHaveBeenCalledOnce();
});

test('the doctor hangs up while the patient is in another tab', async () => {
  Object.assign(call, { isCallRunning: true });
  appState.isRunning = false;
  has();
  Object.assign(call, { isCallRunning: false });
  await settle();
  expect(onEnded).not.toHaveBeenCalled();
  // The doctor's browser first leaves the call, and then sends the message that ends the call.
  has(end);
  // The first read found nothing. The page is still in the background, so a second read follows
  // after the first pause of 2000 ms.
  await settle(2000);
  expect(onEnded).toHaveBeenCalledOnce();
});

test('after a sign-out in another window the call is over once the doctor has gone', async () => {
  userStart.isKeyMissing = true;
  Object.assign(call, { connectionEstablished: true });
  appState.isRunning = false;
  // Nothing is read without the key; only the time since the doctor left counts, and it is checked
  // only at each look. With pauses that double from 2 s, the look at 6 s is too early for the
  // limit of 8 s, and the one at 14 s ends the call.
  await settle(10_000);
  expect(onEnded).not.toHaveBeenCalled();
  await settle(10_000);
  expect(onEnded).toHaveBeenCalledOnce();
});

test('a service in trouble is asked less and less often, until it answers or the call is left', async () => {
  getNewThreadMessages.mockRejectedValue(RequestError.of({ status: 502 }));
  appState.trigger('running', {});
  await settle(59_000);
  // A failed read leaves `isBehind` set, so the search goes on. Five reads fit pauses that double:
  // at 0, 2, 6, 14 and 30 s, with the next at 62 s.
  expect(getNewThreadMessages).toHaveBeenCalledTimes(5);
  has(end);
  await settle(60_000);
  expect(onEnded).toHaveBeenCalledOnce();
  stop();
  expect(vi.getTimerCount()).toBe(0);
});

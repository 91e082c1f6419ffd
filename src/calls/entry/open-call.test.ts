/*
 * Checks what `closeEndedCall` does with a message that arrives during a call: end the call,
 * replace it with a newer one, or leave it alone. `followCall` and `openCall` run unfaked, while
 * the call, the conversation and the services are fakes that record the outcome. The current call
 * is shared by the whole module, so it is set again before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { RequestError } from '../../shell/requests/request-error';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { currentCall } from './current-call';
import { closeEndedCall } from './open-call';

const onEnded = vi.fn();
const getJSON = vi.fn();
const navigateToView = vi.fn();
const end = { callId: 'call', callRequestEnd: true };
const start = { callId: 'next', callRequestStart: true, date: '2026-03-01T10:00:00Z' };

beforeEach(() => {
  vi.resetAllMocks();
  vi.stubGlobal('sessionStorage', new FakeStorage());
  // The current call began at 09:50. A start message of 10:00 is therefore newer and can replace
  // it, while one of 09:40 is older and must not.
  Object.assign(currentCall, { id: 'call', start: Date.parse('2026-03-01T09:50:00Z') });
});

test.each([
  ['the doctor ends it', end, {}, 'ended'],
  ['the doctor ends it while the user is elsewhere', end, { isInFront: false }, 'ended'],
  ['another call ends', { ...end, callId: 'other' }, {}, undefined],
  ['something else is written', { callId: 'call' }, {}, undefined],
  ['the message is of another conversation', end, { shareId: 'other' }, undefined],
  ['the doctor, whose browser has crashed, calls again', start, {}, 'replaced'],
  ['the doctor calls again while the user is elsewhere', start, { isInFront: false }, 'ended'],
  ['one of a group calls again, and the others are still in the call', start, { isGathering: true }, undefined],
  ['an earlier call, which never ended, is told of late', { ...start, date: '2026-03-01T09:40:00Z' }, {}, undefined],
  ['the user calls', { ...start, isOutgoing: true }, {}, undefined],
])('%s', async (_name, message, facts, expected) => {
  // `shareId` goes into the payload and the message, but not into the call. With `other`, the
  // function returns before it reads anything.
  const { isGathering, isInFront, shareId } = { isGathering: false, isInFront: true, shareId: 'share', ...facts };
  const conversation = { thread: { shareId: 'share' }, scrolledToBottom: false };
  const call = {
    callId: 'call',
    thread: { shareId: 'share' },
    callClosed: false,
    isGathering,
    isInFront: () => isInFront,
    onEnded,
  };
  // The answer is taken from `callClosed`, so the fake must set it as well. It is set up in each
  // test because `resetAllMocks` removes it.
  onEnded.mockImplementation(() => {
    call.callClosed = true;
  });
  // `navigateToView` never runs the function that loads the view, so a replacement stops after the
  // new call has become the current one.
  const services = fakeServices({
    appState: { isRunning: true },
    messageController: { getThreadViewModel: () => conversation as never },
    requests: { getJSON },
    user: { id: 'patient' },
    serviceClock: { now: () => new Date('2026-03-01T10:00:10Z') },
    viewService: { isBound: () => true, getViewModel: (() => call) as never, navigateToView },
  });
  getJSON.mockResolvedValue({ originalMessage: { shareId, ...message } });
  const isDone = await closeEndedCall({ type: 'message', shareId, messageId: 'new' }, call as never, services);
  const done = { ended: onEnded.mock.calls.length, replaced: navigateToView.mock.calls.length };
  // The computed key overrides one of the zeros: `ended` gives one ending and no replacement.
  expect([isDone, done]).toEqual([Boolean(expected), { ended: 0, replaced: 0, ...(expected && { [expected]: 1 }) }]);
  expect(currentCall.id).toBe(expected === 'replaced' ? 'next' : 'call');
  // `followCall` scrolls the conversation down before it ends or replaces the call, but only if
  // the user was looking at the call.
  expect(conversation.scrolledToBottom).toBe(Boolean(expected) && isInFront);
});

test('a message that can’t be read may have been the end', async () => {
  const call = { callId: 'call', thread: { shareId: 'share' }, isBehind: false };
  const services = fakeServices({
    reports: { trackError() {} },
    requests: { getJSON: vi.fn().mockRejectedValue(RequestError.of({ status: 502 })) },
  });
  await closeEndedCall({ type: 'message', shareId: 'share', messageId: 'new' }, call as never, services);
  // This flag makes `lookForEnd` read the conversation again, so an end that was missed is still
  // found.
  expect(call.isBehind).toBe(true);
});

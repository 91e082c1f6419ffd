/*
 * Tries `closeEndedCall` on one message at a time, and checks both its answer and whether the call
 * was closed. Each row changes a few facts of the same situation: the user has the call in front
 * of them, and the message ends it. The fake services are built from those facts.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { closeEndedCall } from './close-ended-call';

const closeCall = vi.fn();
const getJSON = vi.fn();

beforeEach(() => vi.resetAllMocks());

test.each([
  ['the user sees it', {}, true],
  ['the user is elsewhere', { isInFront: false }, false],
  ['the user goes elsewhere meanwhile', { isInFrontLater: false }, false],
  ['its conversation is open and reads it itself', { open: 'share' }, false],
  ['another conversation is open', { open: 'other' }, true],
  ['it was another call', { callId: 'other' }, false],
  ['it was only a message', { callRequestEnd: false }, false],
  ['the message is of another conversation', { shareId: 'other' }, false],
])('the doctor ends the call: %s', async (_name, facts, isClosed) => {
  // A row overrides only the facts it names, because they are spread last.
  const { callId, callRequestEnd, isInFront, isInFrontLater, open, shareId } = {
    ...{ callId: 'call', callRequestEnd: true, isInFront: true, isInFrontLater: true, open: '', shareId: 'share' },
    ...facts,
  };
  const call = { callId: 'call', thread: { shareId: 'share' }, isInFront: () => isInFront, closeCall };
  const services = fakeServices({
    messageController: { getThreadViewModel: () => (open ? { thread: { shareId: open } } : undefined) } as never,
    requests: { getJSON },
    viewService: { isBound: () => true, getViewModel: (() => call) as never },
  });
  // The user leaves while the message is loading, so a check before the request can see true and
  // one after it false.
  getJSON.mockImplementation(async () => {
    call.isInFront = () => isInFrontLater;
    return { originalMessage: { callId, callRequestEnd } };
  });
  expect(await closeEndedCall({ type: 'message', shareId, messageId: 'end' }, services)).toBe(isClosed);
  expect(closeCall).toHaveBeenCalledTimes(isClosed ? 1 : 0);
});

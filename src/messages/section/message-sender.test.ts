/*
 * Checks that `MessageSender` works on the conversation that is open now, which it looks up
 * through `OpenThread`, and not only on a view model from its caller. The message service and the
 * reader are small stubs, so the tests cover a successful change and a failed send without a
 * network.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { MessageSender } from './message-sender';

test('what changes of a stored message is seen in the conversation that lies open, whoever has changed it', async () => {
  const _refreshMessageUI = vi.fn();
  const ajax = vi.fn(async () => {});
  const originalMessage = { _id: 'call', shareId: 'share', date: '', callRequestStart: true };
  const sender = new MessageSender(
    fakeServices({ requests: { ajax: ajax as never } }),
    { updateCachedMessage: (message: object, update: object) => ({ ...message, ...update }) } as never,
    {} as never,
    { of: ({ shareId }: typeof originalMessage) => (shareId === 'share' ? { _refreshMessageUI } : undefined) } as never,
    () => {},
  );
  // No view model is passed, so `change` finds it by the message's `shareId`.
  await sender.change({ originalMessage }, { callConnected: true });
  expect(_refreshMessageUI).toHaveBeenCalledWith({ _id: 'call' }, { ...originalMessage, callConnected: true });
  expect(ajax).toHaveBeenCalledOnce();
});

test('a message that failed after its conversation was left is looked for where that is open again', async () => {
  const read = vi.fn();
  const again = {};
  const sender = new MessageSender(
    fakeServices({ dialogs: { showMessage: vi.fn() } }),
    { addNewMessage: () => Promise.reject('offline') } as never,
    { checkGone: async () => false, read } as never,
    { of: () => again } as never,
    () => {},
  );
  const left = { thread: { otherName: 'Dr. Lee' } };
  expect(await sender.sendTyped(left as never, { messageText: 'Yes', otherParticipant: {} })).toBe(false);
  // `left` has a `thread` and `again` is empty, so this fails if the abandoned view model is read
  // instead.
  expect(read).toHaveBeenCalledExactlyOnceWith(again);
});

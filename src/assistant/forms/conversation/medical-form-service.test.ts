/*
 * Checks which requests `onRead` marks as answered. `conversation` turns a string of signs into
 * messages, and `read` runs the service on a fake thread that contains them. The tests then look
 * at the calls that reached the fake message controller.
 */
import { expect, test, vi } from 'vitest';
import type { PatientThreadViewModel, ThreadMessage } from '../../../messages';
import { fakeServices } from '../../../shell/fake-services';
import { MedicalFormService } from './medical-form-service';

/** Creates the messages of a conversation: "?" asks for a form, "!" asks and is
 *  marked as answered, "=" contains answers. */
const conversation = (signs: string): ThreadMessage[] =>
  signs.split(' ').map((sign, index) => {
    // "?sleep" gives the kind "?" and the form id "sleep".
    const [kind, medicalFormId] = [sign[0], sign.slice(1)];
    const data = {
      medicalFormId,
      ...(kind === '!' && { formSent: true }),
      ...(kind === '=' && { medicalFormData: {} }),
    };
    // The index serves as the id, so "2" in the table below means the third message. The dates
    // rise by one day per message, which keeps them in order; the pattern yields valid dates for
    // up to nine messages.
    return { _id: String(index), date: `2026-03-0${index + 1}`, customMessageData: data } as unknown as ThreadMessage;
  });

function read(messages: ThreadMessage[], isTold = true) {
  // `isTold` is what the fake update resolves with; false plays the part of a mark that didn't get
  // through.
  const [updateThreadMessage, updateCachedMessage] = [vi.fn(async () => isTold), vi.fn()];
  const thread = {
    getMessageController: () => ({ messageService: { updateCachedMessage }, updateThreadMessage }),
    threadMessages: messages.map((originalMessage) => ({ _id: originalMessage._id, originalMessage })),
  } as unknown as PatientThreadViewModel;
  // `onRead` returns nothing to wait for. The table below inspects the calls directly afterwards,
  // so the update has to be requested before anything asynchronous happens.
  new MedicalFormService(thread, fakeServices({})).onRead();
  return { thread, updateCachedMessage, updateThreadMessage };
}

// The last column lists the ids of the messages that get a mark. In "!sleep =sleep ?sleep =sleep"
// the first request has its mark already, so only message 2 is left. In "=sleep ?sleep" the
// answers come before the request and therefore don't settle it.
test.each([
  ['nothing was answered', '?sleep ?heart', ''],
  ['the answers are there, and their mark is late', '?sleep ?heart =sleep', '0'],
  ['all is marked', '!sleep =sleep', ''],
  ['the doctor asks again', '!sleep =sleep ?sleep', ''],
  ['the second answers lack their mark', '!sleep =sleep ?sleep =sleep', '2'],
  ['the doctor has asked twice before the answers', '!sleep ?sleep =sleep', ''],
  ['older messages aren’t loaded', '=sleep ?sleep', ''],
])('a form that was answered on any device no longer waits here: %s', (_case, signs, marked) => {
  const { updateThreadMessage } = read(conversation(signs));
  const calls = updateThreadMessage.mock.calls as unknown as [{ originalMessage: ThreadMessage }, object][];
  expect(calls.map(([{ originalMessage }]) => originalMessage._id).join()).toBe(marked);
  for (const [, update] of calls) expect(update).toMatchObject({ customMessageData: { formSent: true } });
});

test('a mark that was lost is sent again with the next visit', async () => {
  const messages = conversation('?sleep =sleep');
  const { updateCachedMessage } = read(messages, false);
  // The expected data lack `formSent`: the cached message goes back to its unmarked state, so the
  // next `onRead` finds the request again.
  await vi.waitFor(() =>
    expect(updateCachedMessage).toHaveBeenCalledExactlyOnceWith(messages[0], {
      customMessageData: messages[0]!.customMessageData,
    }),
  );
});

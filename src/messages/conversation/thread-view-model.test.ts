/*
 * Checks what stays in the text box once a message is saved, whether it was typed there or sent by
 * a button. The tests fill the box with `setMessage`, call `onSend` if the typed text itself is
 * sent, and pass the stored message to `newMessageSaved`. The second argument is the text as it
 * was sent, which can differ from the stored one.
 */
import { expect, test } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import { ThreadViewModel } from './thread-view-model';

const saved = (message: string): ThreadMessage => ({
  _id: message,
  shareId: 's1',
  date: '2026-01-01T10:00:00Z',
  message,
  isOutgoing: true,
});

function open(): ThreadViewModel {
  const thread = new ThreadViewModel(fakeServices({ user: { id: 'me' } }) as never);
  thread.thread = { otherParticipant: {}, originalShare: {} } as ThreadRecord;
  return thread;
}

test.each([
  ['a text of a button', 'It itches', '', 'Skip', 'Skip', 'It itches'],
  ['the text itself', 'It itches ', '', 'It itches', 'It itches', ''],
  ['the text, which the service writes in its own way', '1 < 2', '', '1 < 2', '1 &lt; 2', ''],
  ['the text, while the next one is written', 'It itches', ' a lot', 'It itches', 'It itches', 'a lot'],
  ['a text that is becoming another one', 'Yes', 'terday', 'Yes', 'Yes', 'Yesterday'],
])('after %s was sent the box holds what has not been sent', (_, typed, later, sent, stored, left) => {
  const thread = open();
  thread.setMessage(typed);
  // "Skip" comes from a button and not from the box, so `onSend` isn't called for it and "It
  // itches" must stay.
  if (typed.trim() === sent) thread.onSend();
  thread.setMessage(typed + later);
  thread.newMessageSaved(saved(stored), sent);
  expect(thread.messageText).toBe(left);
});

test('a second "Yes" stays in the box when the answer to the first comes after the next question', () => {
  const thread = open();
  thread.setMessage('Yes');
  thread.onSend();
  thread.appendMessages([saved('Yes')]);
  expect(thread.messageText).toBe('');
  thread.setMessage('Yes');
  // `saved` uses the text as the id, so this is the message that `appendMessages` already brought.
  // It must not empty the box a second time.
  thread.newMessageSaved(saved('Yes'));
  expect(thread.messageText).toBe('Yes');
});

test('a clinic’s button that sends what stands in the box empties it', () => {
  const thread = open();
  thread.setMessage('It itches');
  // Unlike "Skip" above, this text equals what stands in the box, so it is removed although
  // `onSend` wasn't called.
  thread.newMessageSaved(saved('It itches'));
  expect(thread.messageText).toBe('');
});

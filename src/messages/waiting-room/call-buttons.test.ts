// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createApp } from 'vue';
import CallButtons from './CallButtons.vue';

const running = (isAudioCall: boolean) => ({ originalMessage: { isAudioCall } });

// Each row ends with the classes expected on the buttons in page order, sound first and then
// picture. An empty class is a button that isn't marked as calling, and an empty list means no
// buttons.
test.each<[string, { allowNewMessage: boolean; call?: object; isInCall?: boolean }, string[]]>([
  ['that runs is offered', { allowNewMessage: true, call: running(false) }, ['', 'is-calling']],
  ['with sound only is offered as such', { allowNewMessage: true, call: running(true) }, ['is-calling', '']],
  [
    'is offered also where nothing can be written',
    { allowNewMessage: false, call: running(false) },
    ['', 'is-calling'],
  ],
  [
    'that the patient is in already isn’t offered',
    { allowNewMessage: true, call: running(false), isInCall: true },
    ['', ''],
  ],
  ['that nobody has begun isn’t, where nothing can be written', { allowNewMessage: false }, []],
])('in the bar of its conversation a call %s', (_which, { allowNewMessage, call, isInCall }, marks) => {
  // Returns the call whatever cards it is given, so `threadMessages` can stay empty.
  const waitingRoomService = { findActiveCall: () => call };
  const thread = { allowNewMessage, threadMessages: [], videoCallReceiver: { isInCall }, waitingRoomService };
  const page = document.createElement('div');
  // `mount` renders synchronously, so the buttons can be read at once.
  createApp(CallButtons, { thread }).mount(page);
  expect([...page.querySelectorAll('button')].map(({ className }) => className)).toEqual(marks);
});

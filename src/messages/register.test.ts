import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerMessages } from './register';

test.each([
  ['message', ['messages'], 'messages'],
  ['information_message', ['messages'], undefined],
  ['seenMessages', ['messages'], undefined],
  ['unreadMessage', [], 'messages'],
  ['case', [], undefined],
])('a notification of type "%s" reaches %j, and a tap on it opens %s', async (type, reached, section) => {
  expect(await startFeature(registerMessages).send(type)).toEqual([reached, section]);
});

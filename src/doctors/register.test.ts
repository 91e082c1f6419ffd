/*
 * Checks that the profile's module receives both types of notification, and that only a changed
 * doctor status names a section to open.
 */
import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerDoctors } from './register';

test.each([
  ['doctorStatusChange', ['profile'], 'profile'],
  ['protocolNotification', ['profile'], undefined],
])('a notification of type "%s" reaches %j, and a tap on it opens %s', async (type, reached, section) => {
  const { send } = startFeature(registerDoctors, { profileRows: [] });
  expect(await send(type)).toEqual([reached, section]);
});

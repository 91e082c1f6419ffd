import { expect, test } from 'vitest';
import { startFeature } from '../shell/notifications/fake-start';
import { registerPayments } from './register';

test.each([['stripeSubscription', ['profile'], undefined]])(
  'a notification of type "%s" reaches %j, and a tap on it opens %s',
  async (type, reached, section) => {
    expect(await startFeature(registerPayments, { profileRows: [] }).send(type)).toEqual([reached, section]);
  },
);

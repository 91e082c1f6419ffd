/*
 * Tests under whose id a tapped notification is kept. `openOnPhone` collects the handlers that
 * `keepTappedNotices` registers, the tests call them by hand, and `keptFor` reads the result from
 * the same fake `localStorage`. Whatever a test stores before `openOnPhone` decides the outcome,
 * because the owner and the device token are read once, before listening starts.
 */
import { beforeEach, expect, test } from 'vitest';
import type { PushConnection } from '../../platform/native-shell';
import { fakeServices } from '../../shell/fake-services';
import { ownedKeys, stored } from '../../shell/storage/keys';
import { StorageService } from '../../shell/storage/storage-service';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { keepTappedNotices } from './tapped-notices';

beforeEach(() => openTestPage());

/** Opens the page on a phone. Returns the handlers that the page has registered for notifications. */
async function openOnPhone() {
  const handlers: Record<string, (notice: object) => void> = {};
  const on = (event: string, handler: (notice: object) => void) => Object.assign(handlers, { [event]: handler });
  const device = { system: 'ios', majorVersion: 17, isTablet: false, browser: '' } as const;
  const nativeShell = { device, connectPush: () => ({ on }) as unknown as PushConnection };
  await keepTappedNotices(fakeSignInServices({ nativeShell }));
  return handlers;
}

/**
 * The owner comes from `user.id`, so one storage can be read as either person.
 */
const keptFor = (id: string) =>
  new StorageService(fakeServices({ page: { storage: localStorage }, user: { id } })).own(ownedKeys.tappedNotification);

test('a call that is accepted here waits for the phone’s last user, whoever signs in', async () => {
  stored.vemo.write({ id: 'martha', dates: {} });
  stored.deviceToken.write('token');
  const { acceptCall, notification } = await openOnPhone();
  // This message arrived in the foreground without a tap, so nothing may be written.
  notification!({ additionalData: { type: 'message', messageId: 'read', foreground: true } });
  expect(keptFor('martha').read()).toBeUndefined();
  // Paul has just signed in, but the phone still gets Martha's notifications. So the call is stored for her, not for
  // him.
  stored.vemo.write({ id: 'paul', dates: {} });
  acceptCall!({ additionalData: { type: 'message', messageId: 'call', foreground: false } });
  expect(keptFor('paul').read()).toBeUndefined();
  expect(keptFor('martha').read()).toMatchObject({ messageId: 'call', acceptVideoCall: true });
});

test('who was never reached here isn’t asked for notifications', async () => {
  // Martha is known, but without a device token `keepTappedNotices` returns before it registers a
  // handler.
  stored.vemo.write({ id: 'martha', dates: {} });
  expect(await openOnPhone()).toEqual({});
});

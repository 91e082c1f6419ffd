/*
 * Tests how `PhonePush` registers a device, passes on notifications and signs out, with a fake
 * plugin and a fake service. `phone` builds the object under test. The plugin's events are played
 * by calling the functions gathered in `handlers`, which are there only after `connect`. What
 * reaches the service is gathered in `requests`, and `isOnline` decides whether it can be reached.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import type { PushConnection } from '../../../platform/native-shell';
import { fakeServices } from '../../fake-services';
import { RequestError } from '../../requests/request-error';
import type { RequestOptions } from '../../requests/requests';
import { FakeStorage } from '../../storage/fake-storage';
import { PhonePush } from './phone-push';

type Handler = (event: object) => Promise<void> | void;

let handlers: Record<string, Handler>;
let requests: unknown[];
let isOnline: boolean;
/**
 * These mocks are shared by all tests, so their calls have to be cleared before each one.
 */
const [receive, setBadge, trackError] = [vi.fn(), vi.fn(), vi.fn()];

function phone() {
  const send = async (path: string, { body = {} }: RequestOptions) => {
    // Throws before the request is noted, so `requests` holds only what reached the service.
    if (!isOnline) throw new RequestError('offline', 0);
    requests.push([path, body]);
  };
  const connection = {
    on: (event: string, handler: Handler) => Object.assign(handlers, { [event]: handler }),
    setApplicationIconBadgeNumber: (_done: unknown, _failed: unknown, count: number) => setBadge(count),
  };
  const push = new PhonePush(
    fakeServices({
      nativeShell: {
        device: { system: 'android', majorVersion: 14, isTablet: false, browser: '' },
        createPushChannel: async () => {},
        connectPush: () => connection as PushConnection,
      },
      reports: { trackError },
      requests: { ajax: send as never },
      site: { apiRoot: 'https://site/api/v1/' },
    }),
    receive,
  );
  return push;
}

beforeEach(() => {
  vi.clearAllMocks();
  [handlers, requests, isOnline] = [{}, [], true];
  // Gives each test an empty storage, so that a device token kept by one test isn't taken for an
  // earlier registration in the next.
  vi.stubGlobal('localStorage', new FakeStorage());
  vi.stubGlobal('clientConfig', { uiSettings: { color1: '#000' } });
  Object.assign(texts, { acceptVideoCall: 'Accept', dismissVideoCall: 'Dismiss' });
});

test('the service learns each new token of the device once', async () => {
  vi.spyOn(console, 'log').mockImplementation(() => {});
  await phone().connect();
  const register = (registrationId: string) => handlers.registration!({ registrationId });
  isOnline = false;
  await register('A');
  isOnline = true;
  // The first 'A' repeats the attempt that failed offline, and is sent with null as the old token
  // because the failure wasn't remembered. The second 'A' and the empty token send nothing. 'B'
  // names 'A' as the token that it replaces.
  for (const token of ['A', 'A', '', 'B']) await register(token);
  const device = 'https://site/api/v1/device';
  expect(requests).toEqual([
    [device, { oldDeviceToken: null, newDeviceToken: 'A', devicePlatform: 2 }],
    [device, { oldDeviceToken: 'A', newDeviceToken: 'B', devicePlatform: 2 }],
  ]);
});

test('notifications and accepted calls arrive, also those that come in a list', async () => {
  await phone().connect();
  const call = { additionalData: { type: 'message', messageId: '1' } };
  handlers.notification!(call);
  handlers.acceptCall!(call);
  // A call in a list has to give the same result as the single call before it.
  handlers.acceptCall!([call]);
  const accepted = { ...call.additionalData, acceptVideoCall: true };
  expect(receive.mock.calls).toEqual([[call.additionalData], [accepted], [accepted]]);
  handlers.error!({});
  expect(trackError).toHaveBeenCalledWith('Error on android push notifications: unknown');
});

test('the latest badge waits for the plugin', async () => {
  const push = phone();
  push.setBadge(2);
  // Replaces the 2 that is still waiting, so connecting sets only 3. After that, 0 reaches the
  // plugin directly.
  push.setBadge(3);
  expect(setBadge).not.toHaveBeenCalled();
  await push.connect();
  push.setBadge(0);
  expect(setBadge.mock.calls).toEqual([[3], [0]]);
});

test('a registration that is still on its way does not outlive the sign-out', async () => {
  const push = phone();
  // Signing out starts while the registration is still running. The removal must come second, or
  // the service would keep a device whose user has left.
  await Promise.all([push.register('A'), push.disconnect()]);
  expect(requests).toEqual([
    ['https://site/api/v1/device', expect.objectContaining({ newDeviceToken: 'A' })],
    ['https://site/api/v1/device/A', {}],
  ]);
  expect(localStorage.getItem('deviceToken')).toBeNull();
});

test('signing out fails while the service still knows the device', async () => {
  const push = phone();
  // The slash in the token must arrive as %2F, or it would split the last part of the address in
  // two.
  await push.register('A/1');
  isOnline = false;
  await expect(push.disconnect()).rejects.toThrow('offline');
  isOnline = true;
  // The failed attempt has kept the token, so this one can still remove the device. The third
  // finds nothing left to remove and sends no request.
  await push.disconnect();
  await push.disconnect();
  expect(requests.slice(1)).toEqual([['https://site/api/v1/device/A%2F1', {}]]);
});

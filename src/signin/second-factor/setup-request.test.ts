/*
 * Checks which stored requests `takeSetupRequest` accepts, and which entries it leaves in the
 * storage. Each row gives the stored entries, the expected request and the keys that must remain.
 * The clock stands still at `NOW`, so the age limit can be tested to the millisecond.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openTestPage } from '../test-page';
import { takeSetupRequest } from './setup-request';

const NOW = 1_700_000_000_000;

beforeEach(() => {
  openTestPage();
  vi.useFakeTimers({ now: NOW });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const authenticator = { mfaType: 'SOFTWARE_TOKEN_MFA', isChecked: true };
/**
 * An age of 9999 still counts, because `NOW - 9999 > NOW - 10_000`. At 10000 both sides are equal,
 * so the entry is ignored and stays.
 */
const on = (age: number) => JSON.stringify({ checked: true, date: NOW - age });

test.each<[string, Record<string, string>, object, string[]]>([
  ['a new request', { softwareTokenMfa: on(9999) }, { mfaMethod: authenticator }, []],
  ['an old one', { softwareTokenMfa: on(10_000) }, {}, ['softwareTokenMfa']],
  ['both factors', { softwareTokenMfa: on(0), smsMfa: on(0) }, { mfaMethod: authenticator }, []],
  [
    'a text message off',
    { softwareTokenMfa: on(20_000), smsMfa: `{"checked":false,"date":${NOW}}` },
    { mfaMethod: { mfaType: 'SMS_MFA', isChecked: false } },
    ['softwareTokenMfa'],
  ],
  ['devices', { revokeDevices: `{"date":${NOW}}` }, { shouldRevokeDevices: true }, []],
  ['nothing readable', { smsMfa: '{', softwareTokenMfa: 'null' }, {}, ['smsMfa', 'softwareTokenMfa']],
])('%s is read once', (_what, given, request, left) => {
  for (const [key, value] of Object.entries(given)) localStorage.setItem(key, value);
  expect(takeSetupRequest()).toEqual({ shouldRevokeDevices: false, ...request });
  expect(
    Object.keys(given)
      .filter((key) => localStorage.getItem(key) !== null)
      .sort(),
  ).toEqual(left);
});

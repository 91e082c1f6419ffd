/*
 * Checks what `onTokenChange` writes to local storage when a two-factor setting is switched, and
 * when the user is sent to the login page. A test sets the answers of the mocked dialogs where
 * needed, builds a view model with `settings`, and reads the request back as JSON. The mocks,
 * clock and storage are shared, so they are prepared before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import { FakeStorage } from '../../../shell/storage/fake-storage';
import { TwoFactorAuthSettingsViewModel } from './two-factor-auth-settings-view-model';

const redirectToLogin = vi.fn();
const checkForOffline = vi.fn(() => false);
const showConfirmWithOptions = vi.fn(async () => true);

/**
 * The authenticator starts as turned on. Every feature flag is answered with `defaultPhoneCode`.
 */
function settings(profileLocation?: string, defaultPhoneCode?: string) {
  const services = fakeServices({
    dialogs: { checkForOffline, showConfirmWithOptions },
    site: { redirectToLogin },
    user: { customData: { profileLocation }, getFeatureFlag: async () => defaultPhoneCode },
  });
  return new TwoFactorAuthSettingsViewModel(services, { mfaSettings: { softwareTokenMfa: true } });
}

const NOW = 1_700_000_000_000;

beforeEach(() => {
  // Clears only the recorded calls; the default answers, online and confirmed, stay.
  vi.clearAllMocks();
  vi.useFakeTimers({ now: NOW });
  vi.stubGlobal('localStorage', new FakeStorage());
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each<[string, boolean, boolean, boolean, object | null]>([
  ['turned off and confirmed', false, false, true, { checked: false, date: NOW }],
  ['turned off, but kept', false, false, false, null],
  ['turned off without a connection', false, true, true, null],
])('an authenticator that is %s', async (_what, checked, isOffline, isConfirmed, request) => {
  checkForOffline.mockReturnValueOnce(isOffline);
  showConfirmWithOptions.mockResolvedValueOnce(isConfirmed);
  const viewModel = settings();
  await viewModel.onTokenChange('softwareTokenMfa', checked);
  // A missing entry is parsed as null, which matches the rows without a request.
  expect(JSON.parse(localStorage.getItem('softwareTokenMfa') ?? 'null')).toEqual(request);
  expect(redirectToLogin).toHaveBeenCalledTimes(request ? 1 : 0);
  expect(viewModel.softwareTokenMfa).toBe(!request);
});

// The account's country wins over the flag, and the flag over the language: "bg" gives +359
// despite +44.
test.each([
  ['bg', 'en', '+359', '+44'],
  [undefined, 'en', '+1', undefined],
  [undefined, 'bg', '+359', undefined],
  [undefined, 'bg', '+44', '+44'],
  [undefined, 'de', '', undefined],
])('for an account in %s with pages in %s the number begins with "%s"', async (location, language, code, flag) => {
  texts._language = language;
  await settings(location, flag).onTokenChange('smsMfa', true);
  expect(localStorage.getItem('countryCode')).toBe(code);
  expect(JSON.parse(localStorage.getItem('smsMfa')!)).toEqual({ checked: true, date: NOW });
  expect(showConfirmWithOptions).not.toHaveBeenCalled();
});

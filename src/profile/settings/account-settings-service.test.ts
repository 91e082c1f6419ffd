/*
 * Checks that a return from the sign-in page opens the two-factor settings at most once, and only
 * for an account that can have a second factor.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import { FakeStorage } from '../../shell/storage/fake-storage';
import { AccountSettingsService } from './account-settings-service';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['amazon', 1],
  ['google', 0],
])('after a change of the second factor its settings open for an account of %s: %i time', (provider, times) => {
  vi.stubGlobal('localStorage', new FakeStorage());
  Object.entries({ provider, 'user-email': 'ann@example.com', fromMfa: 'true' }).forEach(([key, value]) => {
    localStorage.setItem(key, value);
  });
  const navigateToView = vi.fn();
  const services = fakeServices({
    accountActions: { accountRows: [] },
    user: { isAnonymous: false, customData: { mfaEnabled: true } },
    viewService: { registerViews: () => {}, navigateToView },
  });
  const settings = new AccountSettingsService(services);
  // The first visit takes the `fromMfa` mark out of storage, so the second finds nothing: two
  // visits give one navigation, or none if the provider rules it out.
  for (let visit = 0; visit < 2; visit++) settings.openMfaSettings();
  expect(navigateToView).toHaveBeenCalledTimes(times);
});

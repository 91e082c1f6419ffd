import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { offlineError, RequestError } from '../requests/request-error';
import { FakeStorage } from '../storage/fake-storage';
import { AccountActions } from './account-actions';

beforeEach(() => vi.stubGlobal('localStorage', new FakeStorage()));

test.each([
  ['whose answer was lost is turned off', offlineError(), { sendNotifications: false }, false],
  ['that didn’t arrive stays on', offlineError(), { sendNotifications: true }, true],
  ['that was refused stays on', RequestError.of({ status: 403 }), { sendNotifications: true }, true],
  ['of which nobody knows stays on', offlineError(), undefined, true],
])('the switch of the reminders %s', async (_, error, known, isOn) => {
  const showMessage = vi.fn();
  const services = fakeServices({
    dialogs: { checkForOffline: () => false, showMessage },
    requests: { postJSON: () => Promise.reject(error) },
    site: { apiRoot: '/api/v1/' },
    user: { sendNotifications: true, getRefreshPromise: async () => known as never },
    viewService: { registerViews: () => {} },
  });
  const sender = { checked: false };
  await new AccountActions(services).switchSendNotifications({ checked: false, sender });
  expect([sender.checked, services.user.sendNotifications]).toEqual([isOn, isOn]);
  expect(showMessage).toHaveBeenCalledTimes(Number(isOn));
});

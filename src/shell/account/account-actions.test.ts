/*
 * Checks where a switch and a language select end up when saving them is slow, fails, loses its
 * reply or has to wait. `AccountActions` runs on fake services: the fake request settles or
 * rejects, `getRefreshPromise` plays the user data that the service holds afterwards, and the
 * expectations compare the control with the user data, the messages and the reloads.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../fake-services';
import { offlineError, RequestError } from '../requests/request-error';
import { FakeStorage } from '../storage/fake-storage';
import { AccountActions } from './account-actions';

beforeEach(() => vi.stubGlobal('localStorage', new FakeStorage()));

// Each row turns the switch from on to off, and the request fails. In the first row the refreshed
// data says false, which equals the choice, so the change counts as saved. In the others nothing
// confirms it, and the switch goes back to on.
test.each([
  ['whose answer was lost is turned off', offlineError(), { sendNotifications: false }, false],
  ['that didn’t arrive stays on', offlineError(), { sendNotifications: true }, true],
  ['that was refused stays on', RequestError.of({ status: 403 }), { sendNotifications: true }, true],
  ['of which nobody knows stays on', offlineError(), undefined, true],
])('the switch of the reminders %s', async (_, error, known, isOn) => {
  const showMessage = vi.fn();
  const services = fakeServices({
    dialogs: { checkForOffline: () => false, showMessage },
    requests: {
      // The overwritten value must not win in the first row: `switchSendNotifications` writes the
      // choice to the user data again once the change is confirmed.
      postJSON() {
        // Simulates an earlier request for the user data: its reply, with the old value, arrives during the save.
        services.user.sendNotifications = true;
        return Promise.reject(error);
      },
    },
    site: { apiRoot: '/api/v1/' },
    user: { sendNotifications: true, getRefreshPromise: async () => known as never },
    viewService: { registerViews: () => {} },
  });
  const sender = { checked: false };
  await new AccountActions(services).switchSendNotifications({ checked: false, sender });
  expect([sender.checked, services.user.sendNotifications]).toEqual([isOn, isOn]);
  // A message is due just when the switch stays on, so `Number(isOn)` gives 1 for a failed change
  // and 0 for a confirmed one.
  expect(showMessage).toHaveBeenCalledTimes(Number(isOn));
});

test('the switch of the reminders shows the last choice while an earlier one is being stored', async () => {
  const answers: (() => void)[] = [];
  const services = fakeServices({
    dialogs: { checkForOffline: () => false },
    requests: { postJSON: (() => new Promise<void>((resolve) => answers.push(resolve))) as never },
    site: { apiRoot: '/api/v1/' },
    user: { sendNotifications: true },
    viewService: { registerViews: () => {} },
  });
  const actions = new AccountActions(services);
  const sender = { checked: true };
  // Both presses share one `sender`, so the end of the first save could overwrite what the second
  // press shows.
  const press = (checked: boolean) =>
    actions.switchSendNotifications({ checked, sender: Object.assign(sender, { checked }) });
  const first = press(false);
  expect(actions.sendsNotifications).toBe(false);
  const second = press(true);
  // `answers[0]` is undefined until the request has been sent. The call then throws, and `waitFor`
  // tries again.
  await vi.waitFor(() => answers[0]!());
  await first;
  // The first save has stored false by now, but the pending choice belongs to the second press and
  // stays in force.
  expect([sender.checked, actions.sendsNotifications]).toEqual([true, true]);
  await vi.waitFor(() => answers[1]!());
  await second;
  expect([sender.checked, services.user.sendNotifications]).toEqual([true, true]);
});

test.each([
  ['opens its page when the service has it', 'de', [1, 0]],
  ['is given up when the service doesn’t', 'en', [0, 1]],
])('a language whose answer was lost %s', async (_, language, expected) => {
  const [reload, showMessage] = [vi.fn(), vi.fn()];
  const services = fakeServices({
    dialogs: { showMessage },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    page: { reload },
    requests: { postJSON: () => Promise.reject(offlineError()) },
    user: { getRefreshPromise: async () => ({ language }) as never },
    viewService: { holdEnd: () => false, registerViews: () => {} },
  });
  const select = { value: 'de' };
  await new AccountActions(services).changeLanguage(select);
  expect([reload.mock.calls.length, showMessage.mock.calls.length]).toEqual(expected);
  expect(select.value).toBe(language);
});

test('a language that is chosen during a call waits until the patient has left it', async () => {
  const leaving: (() => void)[] = [];
  const postJSON = vi.fn(async () => true);
  const reload = vi.fn();
  const services = fakeServices({
    navigation: { guardSlowPromise: async (work) => void (await work) },
    page: { reload },
    requests: { postJSON: postJSON as never },
    viewService: { holdEnd: (leave) => !leaving.length && leaving.push(leave) > 0, registerViews: () => {} },
  });
  const select = { value: 'de' };
  await new AccountActions(services).changeLanguage(select);
  expect([select.value, postJSON.mock.calls]).toEqual(['en', []]);
  leaving[0]!();
  await vi.waitFor(() => expect(reload).toHaveBeenCalled());
  expect([select.value, postJSON.mock.calls]).toEqual(['de', [['language/de']]]);
});

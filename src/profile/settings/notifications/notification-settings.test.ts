/*
 * Runs the view model of the notification settings against fake services, from loading through
 * saving to leaving the screen. The helper `open` builds a parent profile, loads the form and
 * hands back the mocks, so that a test can edit fields, call `onDone` and look at what was sent.
 * The tests cover which entries are sent, when the user is kept on the screen, and when the
 * partner's flags are fetched and shown.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { homeTable } from '../../../localization/texts/tables';
import { fakeServices } from '../../../shell/fake-services';
import { RequestError } from '../../../shell/requests/request-error';
import type { PatientProfile } from '../../model/patient-profile';
import { NotificationSettingsViewModel } from './notification-settings-view-model';

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  // Every key reads as null, so the form finds no account address to fall back on when the profile
  // has no `notificationEmail`.
  vi.stubGlobal('localStorage', { getItem: () => null });
});

/**
 * Only `email_confirm` differs from the form's own defaults, so it shows whether the flags were
 * copied from the profile.
 */
const flags = { email_confirm: true, email_remind: false, sms_remind: false, email_review: false };

/**
 * With `isKnown` false the partner request answers null, as for a patient who has no account there
 * any more. `fields` are spread after `_id`, so a test can also take the id away.
 */
async function open(fields: PatientProfile, isKnown = true) {
  const profile = { _id: 'profile-1', ...fields };
  const update = vi.fn(async (_fields: Partial<PatientProfile>) => {});
  const synchronize = vi.fn(async () =>
    isKnown ? { ...profile, ordavioNotifications: { ...flags, synced: true } } : null,
  );
  const leave = vi.fn();
  const showMessage = vi.fn();
  const services = fakeServices({
    dialogs: { showMessage },
    loadingTool: { guardSlowSave: (work) => work, tellSaved: () => {} },
    profileService: {
      // Both reads return the same object, so a test that changes `profile` changes what the next
      // save finds as the stored record.
      parentProfile: async () => profile,
      readParentProfile: async () => profile,
      updateParentProfileEntity: update,
      updateProfileObject() {},
    },
    requests: { postJSON: synchronize as never },
    user: { getFeatureFlag: async () => true },
    viewService: { leave },
  });
  const settings = new NotificationSettingsViewModel(services);
  await settings.load();
  return { leave, profile, settings, showMessage, synchronize, update };
}

test('what was not changed is not sent, and the screen closes', async () => {
  const { leave, settings, update } = await open({ notifyByEmail: true, notificationEmail: 'ana@example.com' });
  await settings.onDone();
  expect([update.mock.calls.length, leave.mock.calls.length]).toEqual([0, 1]);
});

test('mails need an address: without one nobody leaves, and without mails none is kept', async () => {
  const { leave, settings, update } = await open({ notifyByEmail: true, notificationEmail: 'ana@example.com' });
  settings.notificationEmail = ' ';
  await settings.onDone();
  expect(settings.problemWith('notificationEmail')).toBe('Please enter email');
  expect(settings.replaceBackView()).toEqual({ keepOldView: true });
  expect(leave).not.toHaveBeenCalled();
  // Once e-mails are off, the blank address is no longer a problem and `onDone` goes through. Both
  // entries differ from the opened ones, so both are sent.
  settings.notifyByEmail = false;
  await settings.onDone();
  expect(update).toHaveBeenCalledWith({ notifyByEmail: false, notificationEmail: '' });
});

test('who has mails without an address may leave, until they change something', async () => {
  const { settings } = await open({ notifyByEmail: true });
  expect(settings.replaceBackView()).toBeUndefined();
  // Two conditions now hold together: the form has a change, and the address is not valid. Before
  // this line only the second one held, so going back was allowed.
  settings.notificationEmail = 'ana@example';
  expect(settings.replaceBackView()).toEqual({ keepOldView: true });
});

test('who turns mails off without an answer, and on again, gets them at the address that stands there', async () => {
  const { profile, settings, update } = await open({ notifyByEmail: true, notificationEmail: 'ana@example.com' });
  settings.notifyByEmail = false;
  // The record is changed before the error is thrown, like a save that arrived but whose answer
  // was lost. The form is then set back to the values it was opened with, yet the record says off,
  // so the second `onDone` has to send them again.
  update.mockImplementationOnce(async (fields) => {
    Object.assign(profile, fields);
    throw new RequestError('offline', 0);
  });
  await settings.onDone();
  settings.notifyByEmail = true;
  await settings.onDone();
  expect(update).toHaveBeenLastCalledWith({ notifyByEmail: true, notificationEmail: 'ana@example.com' });
});

test('settings that can’t be read aren’t shown as turned off', async () => {
  // Without an `_id`, `load` throws before it fills the form, so `open` itself rejects.
  await expect(open({ _id: undefined })).rejects.toThrow(texts.offlineModeMessage);
});

test('a failed save says why and keeps the screen with all that was chosen', async () => {
  const { leave, settings, showMessage, update } = await open({});
  // The capitals and the trailing space are there to show that the address is normalized before it
  // is sent.
  Object.assign(settings, { notifyByEmail: true, notificationEmail: 'Ana@Example.com ' });
  update.mockRejectedValueOnce(new RequestError('offline', 0));
  await settings.onDone();
  expect([showMessage.mock.calls.length, leave.mock.calls.length, settings.notifyByEmail]).toEqual([1, 0, true]);
  await settings.onDone();
  expect(update).toHaveBeenLastCalledWith({ notifyByEmail: true, notificationEmail: 'ana@example.com' });
});

// The last two columns are whether the partner's settings are visible and how many requests were
// made. A 'bg' account is left out before any request, and flags marked `synced` are used as they
// are, so only the third case asks the partner.
test.each<[string, PatientProfile, boolean, number]>([
  ['no account of the platform', {}, false, 0],
  ['an account of the Bulgarian site', { ordavio: [{ site: 'a', siteLocation: 'bg' }] }, false, 0],
  ['settings that were never fetched', { ordavio: [{ site: 'a', siteLocation: 'gb' }] }, true, 1],
  [
    'settings that are known',
    { ordavio: [{ site: 'a', siteLocation: 'gb' }], ordavioNotifications: { ...flags, synced: true } },
    true,
    0,
  ],
])('with %s', async (_case, profile, isVisible, requests) => {
  const { settings, synchronize } = await open(profile);
  expect([settings.ordavioNotificationsVisible, synchronize.mock.calls.length]).toEqual([isVisible, requests]);
  expect(settings.flags.email_confirm).toBe(isVisible);
});

test('a patient whom the platform doesn’t know still has the other settings', async () => {
  const fields = { ordavio: [{ site: 'a', siteLocation: 'gb' }], notifyByEmail: true };
  // The null answer ends only the partner's part of `load`; the e-mail entries are still filled in
  // afterwards.
  const { settings } = await open(fields, false);
  expect(settings).toMatchObject({ isLoaded: true, notifyByEmail: true, ordavioNotificationsVisible: false });
});

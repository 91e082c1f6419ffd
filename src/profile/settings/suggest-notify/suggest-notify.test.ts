/*
 * Tests the offer of e-mail notifications in a conversation, using the real service with a fake
 * thread, fake storage and a mocked update. The helper `open` stands for opening a conversation,
 * and the `read` it returns reports the thread to the same service again. What the service
 * remembers lasts for one `open`, while what is in `localStorage` lasts for the whole test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { homeTable } from '../../../localization/texts/tables';
import { fakeServices } from '../../../shell/fake-services';
import { RequestError } from '../../../shell/requests/request-error';
import { FakeStorage } from '../../../shell/storage/fake-storage';
import type { PatientProfile } from '../../model/patient-profile';
import { SuggestNotifyService } from './suggest-notify-service';

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  // A new storage for each test keeps a discarded offer from hiding the card in the next one.
  vi.stubGlobal('localStorage', new FakeStorage());
  // This is the address that the card offers at first.
  localStorage.setItem('registration-email', 'ana@example.com');
});

async function open(profile: PatientProfile = { _id: '1' }, { isNativeShell = false, allowNewMessage = true } = {}) {
  const update = vi.fn(async (_fields: Partial<PatientProfile>) => {});
  const showMessage = vi.fn();
  const services = fakeServices({
    dialogs: { showMessage },
    loadingTool: { guardSlowSave: (work) => work },
    page: { isNativeShell },
    profileService: {
      parentProfile: async () => profile,
      readParentProfile: async () => profile,
      updateParentProfileEntity: update,
    },
    user: { isShare: false },
  });
  const thread = { allowNewMessage } as ConstructorParameters<typeof SuggestNotifyService>[0];
  const service = new SuggestNotifyService(thread, services);
  // The service writes its state to the thread, not to `members`, so the tests read and set the
  // fields on the thread.
  Object.assign(thread, service.members);
  const read = async () => {
    service.onThread();
    // `onThread` doesn't return the promise of its work. The timer fires after the pending promise
    // callbacks, so the offer has been decided by then.
    await new Promise((resolve) => setTimeout(resolve));
  };
  await read();
  return { read, showMessage, thread, update };
}

test('who gets no mails is offered them, and keeps the offer until they are turned on', async () => {
  const { read, showMessage, thread, update } = await open();
  expect([thread.showSuggestNotifyByEmail, thread.suggestNotify_email]).toEqual([true, 'ana@example.com']);
  thread.suggestNotify_email = 'ana@';
  await thread.suggestNotify_set();
  expect([thread.suggestNotify_problem.text, update.mock.calls.length]).toEqual([texts.invalidEmail, 0]);
  thread.suggestNotify_email = 'Ana@example.com';
  update.mockRejectedValueOnce(new RequestError('offline', 0));
  await thread.suggestNotify_set();
  expect([showMessage.mock.calls.length, thread.showSuggestNotifyByEmail]).toEqual([1, true]);
  await thread.suggestNotify_set();
  expect(update).toHaveBeenLastCalledWith({ notifyByEmail: true, notificationEmail: 'ana@example.com' });
  // The mocked update leaves the profile unchanged, so the card stays hidden here only because
  // this service has already made its offer.
  await read();
  expect(thread.showSuggestNotifyByEmail).toBe(false);
});

test('a mistyped address that has arrived late is corrected, and that of another device stays', async () => {
  for (const [stored, sent] of [
    ['anna@example.com', 2],
    ['other@example.com', 1],
  ] as const) {
    const profile: PatientProfile = { _id: '1' };
    const { thread, update } = await open(profile);
    thread.suggestNotify_email = 'anna@example.com';
    update.mockRejectedValueOnce(new RequestError('too slow', 0));
    await thread.suggestNotify_set();
    Object.assign(profile, { notifyByEmail: true, notificationEmail: stored });
    thread.suggestNotify_email = 'ana@example.com';
    await thread.suggestNotify_set();
    expect(update).toHaveBeenCalledTimes(sent);
  }
});

test('"Later" counts for this visit, the close button for good', async () => {
  const first = await open();
  first.thread.suggestNotify_later();
  await first.read();
  expect(first.thread.showSuggestNotifyByEmail).toBe(false);
  // A second `open` makes a new service, which has no memory of the first offer. Discarding is
  // written to storage instead, so the third `open` stays without a card.
  const second = await open();
  expect(second.thread.showSuggestNotifyByEmail).toBe(true);
  second.thread.suggestNotify_discard();
  expect((await open()).thread.showSuggestNotifyByEmail).toBe(false);
});

test.each<[string, Parameters<typeof open>]>([
  ['whoever gets mails', [{ _id: '1', notifyByEmail: true }]],
  ['a profile that couldn’t be read', [{}]],
  ['a phone', [{ _id: '1' }, { isNativeShell: true }]],
  ['a closed conversation', [{ _id: '1' }, { allowNewMessage: false }]],
])('%s sees no offer', async (_case, facts) => {
  expect((await open(...facts)).thread.showSuggestNotifyByEmail).toBe(false);
});

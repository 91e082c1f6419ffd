/*
 * Checks how `UnsavedChangesService` holds the user in a form with changes. Each way out is
 * refused while a question is open, and `went` records where the guard leads once the answer is to
 * leave. The answer comes from a fake dialog, so it arrives only after the refused call has
 * returned.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { BACK } from '../../toolkit';
import { fakeServices } from '../fake-services';
import { UnsavedChangesService } from './unsaved-changes-service';

// The expected button texts "Leave,Stay" are English, so the English table has to be loaded first.
beforeEach(() => void Object.assign(texts, homeTable('en'), { _language: 'en' }));

function open(isLeaving: boolean) {
  const ask = vi.fn(async (_question: object) => isLeaving);
  const went: string[] = [];
  const form = { hasProfileChanges: () => true, loading: false };
  const services = fakeServices({
    accountActions: { logout: async () => void went.push('signed out') },
    dialogs: { showConfirmWithOptions: ask },
    navigation: { navigate: (address) => void went.push(address) },
    sectionService: { goToSection: (section) => void went.push(section) },
  });
  return { ask, form, guard: new UnsavedChangesService(services, form), went };
}

type Guard = UnsavedChangesService;

test.each<[string, (guard: Guard) => boolean, string]>([
  ['one step back', (guard) => Boolean(guard.replaceBackView()), BACK],
  [
    'another section',
    (guard) => {
      // The guard answers by changing this record, so it starts as false and a true value can only
      // come from the guard.
      const change = { section: 'messages', currentSection: 'profile', shouldSkipNavigation: false };
      guard.onBeforeSectionChange(change);
      return change.shouldSkipNavigation;
    },
    'messages',
  ],
  [
    'the end of the session',
    (guard) => {
      const record = { cancelLogout: false };
      guard.onBeforeLogout(record);
      return record.cancelLogout;
    },
    'signed out',
  ],
])('%s waits for an answer, is asked for once and then free', async (_way, leave, target) => {
  const { ask, guard, went } = open(true);
  // The second attempt comes before the answer. It is refused too, but it must not open a second
  // question.
  expect([leave(guard), leave(guard)]).toEqual([true, true]);
  await vi.waitFor(() => expect(went).toEqual([target]));
  expect(ask.mock.calls).toEqual([[expect.objectContaining({ confirmButtons: 'Leave,Stay' })]]);
  // After the user has agreed to leave, the same guard lets the next attempt through. Otherwise
  // the navigation that it starts itself would be held again.
  expect(leave(guard)).toBe(false);
});

test('whoever stays is asked again the next time, and nobody is asked while a save runs', async () => {
  const { ask, form, guard, went } = open(false);
  form.loading = true;
  // While `loading` is true the view is kept without a question, so this call doesn't count in the
  // total of 2 below.
  expect(guard.replaceBackView()).toEqual({ keepOldView: true });
  expect(ask).not.toHaveBeenCalled();
  form.loading = false;
  guard.replaceBackView();
  // Lets the answer "stay" reach the guard. Without this pause the next call would meet the
  // question that is still open and not ask again.
  await Promise.resolve();
  guard.replaceBackView();
  expect([ask.mock.calls.length, went]).toEqual([2, []]);
});

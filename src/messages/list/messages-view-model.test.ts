/*
 * Checks two decisions of the message list against fake services: whether the symptom checker is
 * offered, and whether rows carry the patient's name. The view model's constructor already reads
 * the country, binds an event and requests the flag, so the fakes must cover these calls in both
 * tests.
 */
import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { ThreadRecord } from '../model/thread-record';
import { MessagesViewModel } from './messages-view-model';

test.each<[string, unknown, string, boolean]>([
  ['with its flag', true, '', true],
  ['on an Android phone', true, 'android', true],
  ['never on an iPhone', true, 'ios', false],
  ['not without its flag', undefined, '', false],
  ['not when the flag is off', false, '', false],
])('the symptom checker can be opened from the list %s', async (_when, flag, system, isShown) => {
  const getFeatureFlag = vi.fn().mockResolvedValue(flag);
  const list = new MessagesViewModel(
    fakeServices({
      nativeShell: { device: { system } as never },
      page: { isNativeShell: Boolean(system) },
      user: { getFeatureFlag },
      verifiedDoctorService: { getCurrentCountry: () => 'bg', events: { bind: () => () => {} } as never },
    }),
  );
  // The constructor has started the same call without waiting for it. Awaiting one here ensures
  // that the flag is applied before the check.
  await list.readSettings();
  expect([list.showBotOnMessages, getFeatureFlag.mock.lastCall]).toEqual([isShown, ['showBotOnMessages']]);
});

// While `isKnownFamily` is undefined, the profile isn't loaded and `childId` decides. Once it is
// known, it wins: `false` with `c1` gives an empty name.
test.each([
  ['of a family, before the profile is there', undefined, 'c1', 'Leo Jensen'],
  ['of somebody alone, before the profile is there', undefined, undefined, ''],
  ['of a family', true, undefined, 'Leo Jensen'],
  ['of a family that has ended', false, 'c1', ''],
])('the rows %s have their lines from the start', (_, isKnownFamily, childId, patientName) => {
  const list = new MessagesViewModel(
    fakeServices({
      activeProfileService: {
        hasFamilyMembers: () => Boolean(isKnownFamily),
        isFamilyKnown: () => isKnownFamily !== undefined,
      },
      page: { isNativeShell: false },
      user: { getFeatureFlag: async () => undefined },
      verifiedDoctorService: { getCurrentCountry: () => 'bg', events: { bind: () => () => {} } as never },
    }),
  );
  const originalShare = { childId, firstName: 'Leo', lastName: 'Jensen' };
  // `loadThreads` has to store the threads before it builds the rows, because the first case finds
  // its `childId` there.
  list.loadThreads([{ threadKey: 's1', originalShare, patientName: 'Leo Jensen' }] as ThreadRecord[]);
  expect(list.threadModels[0]!.patientName).toBe(patientName);
});

/*
 * Runs readPersonShown on the user's own record and on a shared one, and checks whether its
 * promise resolves or rejects. An own record needs an _id, while a shared one may be null or empty
 * as long as nothing has failed.
 */
import { expect, test } from 'vitest';
import { fakeServices } from '../shell/fake-services';
import { offlineError } from '../shell/requests/request-error';
import type { PatientProfile } from './model/patient-profile';
import { readPersonShown } from './read-person-shown';

const lost = offlineError();

test.each<[string, { isShare?: boolean; unread?: unknown; record: PatientProfile | null }, boolean]>([
  ['the user’s own record', { record: { _id: '1' } }, true],
  ['the user’s own record, which can’t be read', { record: {}, unread: lost }, false],
  ['a shared record', { isShare: true, record: { _id: '1' } }, true],
  ['a shared record that hides the profile', { isShare: true, record: null }, true],
  ['a shared record without values', { isShare: true, record: {} }, true],
  ['a shared record, which can’t be read', { isShare: true, record: {}, unread: lost }, false],
])('a screen with values opens for %s', async (_name, { isShare, record, unread }, opens) => {
  // The error stands in both fields because unread makes a share without an _id reject, while
  // problem is what gets thrown. The toBe check below compares identity, so a newly created error
  // would not pass.
  const profileService = { profile: async () => record, problem: unread, unread };
  const reading = readPersonShown(fakeServices({ profileService, user: { isShare } }));
  if (opens) await reading;
  else await expect(reading).rejects.toBe(lost);
});

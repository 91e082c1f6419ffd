/*
 * Checks how a visitor object draws on the page's address, the values stored on the device and
 * what is entered during the visit. The constructor reads the address, the stored e-mail and the
 * account state once, while the name is read from storage at each access. Whatever the constructor
 * must see is therefore put in place before `new Visitor`, and a reload is imitated by
 * constructing another visitor on the same storage.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeSignInServices } from '../services';
import { openTestPage } from '../test-page';
import { Visitor } from './visitor';

afterEach(() => vi.unstubAllGlobals());

const visit = (address?: string) => {
  openTestPage(address);
  texts.clientAnonymous = 'Anonymous';
  return new Visitor(fakeSignInServices({}));
};

// In "Ann Marie  lee", the split at runs of spaces gives three words, and the first and last
// supply "A" and "L". The name itself keeps its double space.
test.each([
  [null, 'Anonymous', ''],
  ['ann', 'ann', 'A'],
  ['Ann undefined', 'Ann', 'A'],
  ['Ann Marie  lee', 'Ann Marie  lee', 'AL'],
])('who is stored as "%s" is greeted as "%s" (%s)', (stored, name, initials) => {
  const visitor = visit();
  if (stored) localStorage.setItem('profileName', stored);
  expect([visitor.name, visitor.getInitials()]).toEqual([name, initials]);
});

test('a sign-in in another window changes nobody’s address here', () => {
  openTestPage();
  const visitor = new Visitor(fakeSignInServices({ signUp: { current: { setEmail: () => {} } as never } }));
  visitor.updateEmail('Ann@example.com');
  localStorage.setItem('user-email', 'bo@example.com');
  // `updateEmail` made the address lower case and kept it in a field, so overwriting `user-email`
  // doesn't reach it.
  expect(visitor.email).toBe('ann@example.com');
});

test('whoever uses the device without an account may go back to that, also after a reload', () => {
  expect(visit().isLinkingAccount).toBe(false);
  localStorage.setItem('vemoIsSocialUser', 'false');
  const again = () => new Visitor(fakeSignInServices({})).isLinkingAccount;
  // At the first start on a phone, `vemoIsSocialUser` is already stored, but there is no `vemoCurrentUser` yet.
  expect(again()).toBe(false);
  localStorage.setItem('vemoCurrentUser', '{"id":"7"}');
  expect([again(), again()]).toEqual([true, true]);
  localStorage.setItem('vemoIsSocialUser', 'true');
  expect(again()).toBe(false);
});

test('an invitation waits while the visitor looks around, for a new account only', () => {
  visit('https://app.example/m-login/?familyInvitationCode=c1').keepFamilyInvitation();
  // This address has no invitation code, so `later` can get `c1` only from storage, and only once
  // `recallFamilyInvitation` has been called.
  vi.stubGlobal('location', new URL('https://app.example/m-login/?noredirect=true'));
  localStorage.setItem('vemoCurrentUser', '{"id":"7"}');
  for (const [isSocial, invitation, user] of [
    ['false', { code: 'c1' }, { id: '7' }],
    ['true', null, undefined],
  ] as const) {
    localStorage.setItem('vemoIsSocialUser', isSocial);
    const later = new Visitor(fakeSignInServices({}));
    expect(later.getFamilyInvitationData()).toBeNull();
    later.recallFamilyInvitation();
    expect([later.getFamilyInvitationData(), later.anonymousUser]).toEqual([invitation, user]);
  }
});

test.each([
  ['?familyInvitationCode=c1&precreationData=%7B%22firstName%22%3A%22Ann%22%7D#x', { firstName: 'Ann' }],
  // A broken link must not keep the page from starting.
  ['?familyInvitationCode=c1&precreationData=%7B%22first', undefined],
  ['?familyInvitationCode=c1&precreationData=%E0%A4%A', undefined],
])('the address %s invites', (query, precreationData) => {
  const invitation = visit(`https://app.example/m-login/${query}`).getFamilyInvitationData();
  expect(invitation).toEqual({ code: 'c1', ...(precreationData && { precreationData }) });
});

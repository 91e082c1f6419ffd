/*
 * Checks what the settings say about the account: the line on how the user signs in, whether a
 * second factor is on offer, and the links to the terms. Provider and address are written to a
 * fake local storage, because the tested functions read them from there and take just the flags
 * from the user.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { FakeStorage } from '../../storage/fake-storage';
import { termsLinks } from './documents';
import { canHaveSecondFactor, signInLine } from './sign-in-kind';

beforeEach(() => {
  texts.registeredWith = 'Registered with';
  vi.stubGlobal('localStorage', new FakeStorage());
});

// The spaces around the first address are trimmed, and an empty address leaves neither a line nor
// a second factor.
test.each([
  ['amazon', ' ann@example.com ', false, 'ann@example.com', true],
  ['amazon', '', false, '', false],
  ['ordavio', 'ann@example.com', false, 'Registered with Ordavio', false],
  ['nobrix', 'ann@example.com', false, '', false],
  ['amazon', 'ann@example.com', true, '', false],
])('a sign-in with %s as "%s" (anonymous: %s) is named "%s"', (provider, email, isAnonymous, line, hasFactor) => {
  localStorage.setItem('provider', provider);
  localStorage.setItem('user-email', email);
  expect(signInLine({ isAnonymous })).toBe(line);
  expect(canHaveSecondFactor({ isAnonymous, customData: { mfaEnabled: true } })).toBe(hasFactor);
  expect(canHaveSecondFactor({ isAnonymous, customData: {} })).toBe(false);
});

// The priorities' values sort nothing: with 2 and 0 the given order stays, while an ascending sort
// would put "Privacy" first. The draft is dropped for its empty title.
test.each([
  ['as the service orders them', [2, 0], ['Terms', 'Privacy']],
  ['the last first without an order', [undefined, undefined], ['Privacy', 'Terms']],
])('terms are listed %s', (_how, [first, second], titles) => {
  const terms = [
    { title: 'Terms', name: 'terms', language: 'en', priority: first },
    { title: '', name: 'draft', language: 'en' },
    { title: 'Privacy', name: 'privacy', language: 'en', priority: second },
  ];
  const links = termsLinks(terms, 'https://app.example');
  expect(links.map(({ title }) => title)).toEqual(titles);
  expect(links).toContainEqual({ title: 'Terms', address: 'https://app.example/terms/terms/en' });
});

// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { LargeItems } from '../../shell/storage/large-items';
import { fakeSignInServices } from '../services';
import { forgetEndedAccount, forgetReplacedAccount } from './forget-ended-account';
import { Visitor } from './visitor';

beforeEach(() => localStorage.clear());

test.each([
  ['whoever signed in last', 'martha@example.com', 'amazon', false],
  ['somebody else', 'typing-error@example.com', 'amazon', true],
  ['somebody who signs in with Google, and has no password', 'martha@example.com', 'google', true],
])('where the service knows no account of %s', async (_who, email, provider, stays) => {
  const removeAll = vi.spyOn(LargeItems.prototype, 'removeAll').mockResolvedValue();
  const clear = vi.fn();
  const ofMartha = {
    m1profile: '{}',
    newMessageDaft: 'my knee',
    newMessageDaft_ownerId: 'm1',
    'registration-email': 'Martha@Example.com',
    vemo: '{"id":"m1"}',
  };
  const ofOthers = { language: 'de', p2profile: '{}', newMessageDaft_7: 'my back', newMessageDaft_7_ownerId: 'p2' };
  Object.assign(localStorage, { ...ofMartha, ...ofOthers, provider });
  const visitor = new Visitor(fakeSignInServices({}));
  await forgetEndedAccount(email, { privateKeys: { clear } as never, visitor });
  expect({ ...localStorage }).toEqual(stays ? { ...ofMartha, ...ofOthers, provider } : ofOthers);
  expect([clear.mock.calls.length, removeAll.mock.calls]).toEqual(stays ? [0, []] : [1, [['m1']]]);
  removeAll.mockRestore();
});

test.each<[string, string, object | Error, boolean]>([
  ['the same account', 'm1', { found: true }, true],
  ['a new account with the same address', 'm2', { found: true }, false],
  ['somebody else, while the last account is there', 'p2', { found: true }, true],
  ['somebody else, and the last account has ended', 'p2', { found: false }, false],
  ['somebody else, and the service can’t be asked', 'p2', new Error('offline'), true],
])('%s: the records of whoever signed in last stay: %s', async (_who, id, reply, stays) => {
  const removeAll = vi.spyOn(LargeItems.prototype, 'removeAll').mockResolvedValue();
  const last = { provider: 'amazon', 'registration-email': 'Martha@example.com', vemo: '{"id":"m1"}', m1profile: '{}' };
  Object.assign(localStorage, last, { p2profile: '{}' });
  const realEmail = id.startsWith('m') ? 'martha@example.com' : 'peter@example.com';
  const checkAmazonAccount = async () => (reply instanceof Error ? Promise.reject(reply) : reply) as never;
  const visitor = new Visitor(fakeSignInServices({}));
  // `visitor` has already read the last user's provider. A new sign-in removes it from the storage, which must not
  // change the result.
  localStorage.removeItem('provider');
  const services = fakeSignInServices({ accounts: { checkAmazonAccount }, reports: { trackError() {} }, visitor });
  await forgetReplacedAccount({ id, dates: {}, loginInfo: { realEmail } }, services);
  expect([localStorage.m1profile, localStorage.p2profile]).toEqual([stays ? '{}' : undefined, '{}']);
  expect(removeAll.mock.calls).toEqual(stays ? [] : [['m1']]);
  removeAll.mockRestore();
});

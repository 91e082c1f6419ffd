// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { LargeItems } from '../../shell/storage/large-items';
import { forgetEndedAccount } from './forget-ended-account';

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
  await forgetEndedAccount(email, { privateKeys: { clear } as never });
  expect({ ...localStorage }).toEqual(stays ? { ...ofMartha, ...ofOthers, provider } : ofOthers);
  expect([clear.mock.calls.length, removeAll.mock.calls]).toEqual(stays ? [0, []] : [1, [['m1']]]);
  removeAll.mockRestore();
});

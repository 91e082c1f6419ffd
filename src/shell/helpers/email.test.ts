// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { getUserEmail, validateEmail } from './email';

beforeEach(() => localStorage.clear());

test.each([
  ['Ann.Lee+1@Mail.Example.com', true],
  ['ann@example', false],
  ['ann..lee@example.com', false],
  ['ann@-example.com', false],
  ['ann@example.com ', false],
  [undefined, false],
  [null, false],
])('%s is an e-mail address: %s', (text, isValid) => {
  expect(validateEmail(text)).toBe(isValid);
});

test.each([
  [{ 'registration-email': ' Ann@Example.com ', provider: 'google' }, 'ann@example.com'],
  [{ 'registration-email': '1@facebook', provider: 'amazon', 'user-email': 'Bo@example.com' }, 'bo@example.com'],
  [{ provider: 'facebook', 'user-email': 'bo@example.com' }, ''],
])('the address of the account in %o', (stored, email) => {
  Object.assign(localStorage, stored);
  expect(getUserEmail()).toBe(email);
});

// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { getUserEmail, validateEmail, watchAddresses } from './email';

// The account rows below share one storage: a "registration-email" left by an earlier row would be
// returned before the next row's "user-email".
beforeEach(() => localStorage.clear());

test.each([
  ['Ann.Lee+1@Mail.Example.com', true],
  ['anna@müller.de', true],
  ['jörg@example.com', false],
  ['ann@example', false],
  ['ann..lee@example.com', false],
  ['ann@-example.com', false],
  ['ann@example.com ', false],
  [undefined, false],
  [null, false],
])('%s is an e-mail address: %s', (text, isValid) => {
  expect(validateEmail(text)).toBe(isValid);
});

test('an entry hands over what mail servers know, without the marks of a copy', () => {
  watchAddresses();
  document.body.innerHTML = '<input type="email">';
  const input = document.querySelector('input')!;
  const typed: string[] = [];
  input.addEventListener('input', () => typed.push(input.value));
  for (const text of ['anna@müller.de', '\u200bann@example.com ', 'ann@example.com']) {
    input.value = text;
    input.dispatchEvent(new Event('change', { bubbles: true }));
  }
  // The third value is already in its final form, so it raises no `input` event and adds nothing
  // here.
  expect(typed).toEqual(['anna@xn--mller-kva.de', 'ann@example.com']);
});

// "1@facebook" is a placeholder, so "user-email" is read instead, but only for the provider
// "amazon". The last row therefore gives an empty text.
test.each([
  [{ 'registration-email': ' Ann@Example.com ', provider: 'google' }, 'ann@example.com'],
  [{ 'registration-email': '1@facebook', provider: 'amazon', 'user-email': 'Bo@example.com' }, 'bo@example.com'],
  [{ provider: 'facebook', 'user-email': 'bo@example.com' }, ''],
])('the address of the account in %o', (stored, email) => {
  Object.assign(localStorage, stored);
  expect(getUserEmail()).toBe(email);
});

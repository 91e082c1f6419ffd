/*
 * Checks which texts have the form of a mail address: an IP address passes only in brackets,
 * because otherwise the last part of the domain needs letters.
 */
import { expect, test } from 'vitest';
import { isMailAddress } from './mail-address';

test.each([
  ['maria@example.com', true],
  ['m.j+x@a-b.example', true],
  ['"a b"@example.com', true],
  ['мария@example.com', true],
  ['maria@xn--80a1acny.xn--90ae', true],
  ['maria@[127.0.0.1]', true],
  ['maria@example', false],
  ['maria@127.0.0.1', false],
  ['a..b@example.com', false],
  ['a b@example.com', false],
  ['a@b@example.com', false],
])('a mail can go to %s: %s', (address, expected) => {
  expect(isMailAddress(address)).toBe(expected);
});

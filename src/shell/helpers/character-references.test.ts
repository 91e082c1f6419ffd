// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { getDecodedValue, getEncodedValue, hasUnicode } from './character-references';

// Only the references themselves are decoded, so the img tag is never parsed as markup. "& b;"
// stays because a space follows the ampersand.
test.each([
  ['Crohn&#39;s &amp; co', "Crohn's & co"],
  ['&lt;b&gt; stays text', '<b> stays text'],
  ['<img src=x onerror=alert(1)> &amp;', '<img src=x onerror=alert(1)> &'],
  ['a & b; c', 'a & b; c'],
])('%s', (stored, shown) => {
  expect(getDecodedValue(stored)).toBe(shown);
});

test('an encoded text is markup for itself', () => {
  expect(getEncodedValue('<b> & "c"')).toBe('&lt;b&gt; &amp; "c"');
});

// "Ä" has the character code 196, which is above the ASCII limit of 127.
test.each([
  ['abc', false],
  ['Ärztin', true],
])('%s needs more than English letters: %s', (text, expected) => {
  expect(hasUnicode(text)).toBe(expected);
});

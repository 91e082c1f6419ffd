/*
 * Checks that `format` and `fill` insert each value as it is, and leave a place as written if it
 * has no value.
 */
import { expect, test } from 'vitest';
import { fill, format } from './fill-text';

test('values take their places in any order, whatever they contain', () => {
  // The values come from a function, so `$&` isn't read as a replacement pattern. The text is
  // scanned only once, so the "{0}" that came in with the second value stays.
  expect(format('Paid on {1}, {0}. {0}', '$&5', '{0} May')).toBe('Paid on {0} May, $&5. $&5');
  // Zero counts as a value, because `??` falls back to the place only for null and undefined.
  expect(format('Every {0} weeks', 0)).toBe('Every 0 weeks');
});

test('a place without a value stays', () => {
  expect(format('{0} of {1}', 2)).toBe('2 of {1}');
  // "{names}" is looked up under its whole name, so a missing value leaves it. "{####}" doesn't
  // even match, because `\w+` accepts no "#".
  expect(fill('{names} and {count} more {####}', { count: 3 })).toBe('{names} and 3 more {####}');
});

// The backslash keeps the template literal from inserting a variable, so the third place is the
// plain text "${name}".
test.each(['{name}', '{{name}}', `$\{name}`])('a place can be written as %s', (place) => {
  expect(fill(`Ask ${place}?`, { name: 'Ana' })).toBe('Ask Ana?');
});

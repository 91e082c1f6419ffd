/*
 * Checks how full names are split and how initials are formed, including letters that consist of
 * several characters.
 */
import { expect, test } from 'vitest';
import { getNames, initialOf } from './names';

// "ß" stays, because its capital "SS" is longer. The others are matched as one visible letter,
// even the family joined from three emoji.
test.each([
  ['ann', 'A'],
  ['ßen', 'ß'],
  ['𠮷田', '𠮷'],
  ['👩‍👩‍👧 Lind', '👩‍👩‍👧'],
  ['e\u0301va', 'E\u0301'],
])('the first letter of %s is %s', (name, letter) => {
  expect(initialOf(name)).toBe(letter);
});

// The last word is the last name, and a middle name needs two more words before it. "Cd" alone
// leaves a space as first name, so its initials are " C".
test.each([
  ['Ab Cd Ef', 'Ab', 'Cd', 'Ef', 'AE'],
  ['Ab Cd Ef Gh', 'Ab Cd', 'Ef', 'Gh', 'AG'],
  ['Ab Cd, MD', 'Ab', ' ', 'Cd, MD', 'AC'],
  ['ab cd', 'ab', ' ', 'cd', 'AC'],
  ['Cd', ' ', ' ', 'Cd', ' C'],
  ['', '', '', '', ''],
])('%s', (name, firstName, middleName, lastName, initials) => {
  expect(getNames(name)).toEqual({ name, firstName, middleName, lastName, initials });
});

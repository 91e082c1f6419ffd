import { expect, test } from 'vitest';
import { getNames } from './names';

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

import { expect, it } from 'vitest';
import { ownChanges, ownList } from './own-changes';

const opened = { title: 'Rash', text: 'On the arm', hours: ['08:00'] };

it.each([
  ['nothing', {}, {}, {}, []],
  [
    'one entry, and another one elsewhere',
    { text: 'On both arms' },
    { title: 'Allergy' },
    { text: 'On both arms' },
    [],
  ],
  ['nothing here, and an entry elsewhere', {}, { text: 'Gone' }, {}, []],
  ['the same on both sides', { text: 'Gone' }, { text: 'Gone' }, {}, []],
  ['one entry in two ways', { text: 'Gone' }, { text: 'Worse' }, { text: 'Gone' }, ['text']],
  ['a list', { hours: ['08:00', '14:00'] }, {}, { hours: ['08:00', '14:00'] }, []],
])('sends what was changed here: %s', (_what, here, there, changes, disputed) => {
  expect(ownChanges(opened, { ...opened, ...here }, { ...opened, ...there })).toEqual({ changes, disputed });
});

it('adds to a list and takes from it what was added and taken here', () => {
  expect(ownList(['a', 'b', 'c'], ['b', 'c', 'here'], ['a', 'c', 'there'])).toEqual(['c', 'here', 'there']);
  const entry = (code: string) => ({ code });
  expect(ownList([entry('a')], [entry('a'), entry('b')], [entry('b')], ({ code }) => code)).toEqual([entry('b')]);
});

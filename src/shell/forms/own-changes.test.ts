/*
 * Checks which entries a form sends when its record may have changed elsewhere. In the first
 * table, both sides are edits laid over the same opened record, so an untouched entry keeps its
 * opened value. Lists of names are merged instead and are expected to cause no dispute.
 */
import { expect, it } from 'vitest';
import { ownChanges } from './own-changes';

const opened = { title: 'Rash', text: 'On the arm', hours: [8] };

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
  ['a list of what was chosen', { hours: [8, 14] }, {}, { hours: [8, 14] }, []],
])('sends what was changed here: %s', (_what, here, there, changes, disputed) => {
  expect(ownChanges(opened, { ...opened, ...here }, { ...opened, ...there })).toEqual({ changes, disputed });
});

it('what was only sent because the record lacked it takes nothing away', () => {
  const untouched = { weight: null };
  // Null was opened, entered and sent alike, so the entry counts as untouched and the stored 70
  // stays.
  expect(ownChanges<{ weight: number | null }>(untouched, untouched, { weight: 70 }, [untouched]).changes).toEqual({});
});

const names = (text: string) => text.split(' ').filter(Boolean);

// The columns are opened, sent, entered, stored and result, where "=" means nothing to send. In
// the third row "wrong" came from this form, so it is dropped, while "there" is unknown here and
// kept.
it.each([
  ['a b c', [], 'b c here', 'a c there', 'c here there'],
  ['a', [], 'a b', 'b', '='],
  ['a', ['a wrong'], 'a right', 'a wrong there', 'a right there'],
  ['a', ['a wrong'], 'a', 'a wrong', 'a'],
  ['a', ['a wrong'], 'a', 'a', '='],
  ['a b', ['b'], 'a b', 'b', 'a b'],
  ['a b', ['b'], 'b', 'a b', 'b'],
])('a list of names: %s, %s, %s, %s: %s', (first, sent, here, there, wanted) => {
  const list = (text: string) => ({ list: names(text) });
  const { changes, disputed } = ownChanges(list(first), list(here), list(there), sent.map(list));
  expect([changes, disputed]).toEqual([wanted === '=' ? {} : list(wanted), []]);
});

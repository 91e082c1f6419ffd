/*
 * Checks how the menu's data is merged, how counts are added up and how initials are made.
 */
import { describe, expect, it } from 'vitest';
import { countOf } from './counts';
import { initialsOf, prepareMenuData } from './menu-data';

describe('prepareMenuData', () => {
  it('lays the reply over the defaults and what is there for the user over both', () => {
    const data = prepareMenuData(
      { firstName: 'Guest', elementLoadingDelay: 10, specific: { firstName: 'Martha', unreadMessagesCount: 3 } },
      true,
    );
    expect(data).toMatchObject({
      firstName: 'Martha',
      elementLoadingDelay: 10,
      tabStripMenuId: 'custom-tabstrip-menu',
    });
    expect(countOf(data, 'messages')).toBe(3);
    // The default `complexCounts` makes `profileDropdown` the sum of `messages` alone, hence 3
    // again.
    expect(countOf(data, 'profileDropdown')).toBe(3);
  });
});

it('adds up the counts of a label that stands for several', () => {
  const data = prepareMenuData(
    {
      complexCounts: { profileDropdown: ['messages', 'conditions', 'missing'] },
      unreadCounts: { messages: 2, conditions: 1 },
    },
    true,
  );
  // 2 + 1 + 0: a name without a count adds nothing.
  expect(countOf(data, 'profileDropdown')).toBe(3);
});

// An empty name adds no letter, so two empty names give an empty string, which the menu treats as
// having no initials.
it.each([
  ['martha', 'jensen', 'MJ'],
  ['Élodie', '', 'É'],
  ['', '', ''],
])('makes the initials of "%s" "%s"', (first, last, initials) => {
  expect(initialsOf(first, last)).toBe(initials);
});

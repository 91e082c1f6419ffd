/*
 * Checks how cards are ordered, grouped and dated when messages are inserted, and when the cards
 * are created again on another day. `read` turns short strings such as `1m 2t` into messages, and
 * `show` turns cards back into a string that can be compared. The tests can share one
 * `ThreadCards`, because it stores only its source and gets each list as an argument.
 */
import { expect, test, vi } from 'vitest';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadRecord } from '../model/thread-record';
import { prepareCard } from '../rules/prepare-card';
import { ThreadCards } from './thread-cards';

const thread = { otherParticipant: { shareId: 'doctor' }, otherName: 'Dr. Weber' } as ThreadRecord;

/** In "3m!", 3 is the day, and "m" is the patient ("t" is the doctor). "!" marks a system message. It separates the
 *  group of bubbles above it from the one below it. */
const messageOf = (text: string, index: number): ThreadMessage => ({
  _id: text + index,
  shareId: 'share',
  date: new Date(2026, 0, Number(text[0]), 12, index).toISOString(),
  isOutgoing: text[1] === 'm',
  userId: 'me',
  isSystemMessageCard: text.endsWith('!'),
});

const cards = new ThreadCards({
  prepare(message, previous) {
    const card = prepareCard(message, previous, thread, 'me');
    // In the patient's view model, `breakGroup` sets these two flags after a card is prepared. The
    // view model isn't used here, so the test sets them itself.
    if (message.isSystemMessageCard) Object.assign(card, { breakingGroup: true, noGroup: true });
    return card;
  },
  skip: () => false,
});

const read = (messages: string) => messages.split(' ').filter(Boolean).map(messageOf);
/**
 * A card that shows its date gets "|" before the first letter of its group status: `1m 2m 2m`
 * becomes `|s |f l`.
 */
const show = (list: PreparedMessage[]) =>
  list.map(({ dateVisible, groupStatus }) => (dateVisible ? '|' : '') + groupStatus![0]).join(' ');

test.each([
  ['1m 1m 1m', '|f m l'],
  ['1m 1m 1t 1t', '|f l f l'],
  ['1m 2m 2m', '|s |f l'],
  ['1m 1m! 1m', '|s l s'],
])('%s stand together as %s', (messages, expected) => {
  expect(show(cards.insert([], read(messages)).list)).toBe(expected);
});

test.each([
  ['older ones come above, and the day is named once', [2, 3], [0, 1]],
  ['a page that reaches back past what is shown', [1, 3], [0, 1, 2, 3]],
  ['the same message again', [0, 1, 2, 3], [2, 3]],
])('%s', (_case, first, then) => {
  const all = read('1m 1t 1t 1m');
  const pick = (indexes: number[]) => indexes.map((index) => all[index]!);
  // In the second case, cards 1 and 3 are known, so only 0 and 2 are inserted, each at its own
  // place. Card 1 then loses its date, because card 0 of the same day stands above it.
  const { list } = cards.insert(cards.insert([], pick(first)).list, pick(then));
  expect(list.map(({ _id }) => _id)).toEqual(all.map(({ _id }) => _id));
  expect(list.map(({ messageIndex }) => messageIndex)).toEqual([0, 1, 2, 3]);
  expect(show(list)).toBe('|s f l s');
});

test('somebody whom the list of the group lacks speaks in its name', () => {
  const group = { ...thread, otherName: 'Our care team', groupChatParticipants: [] };
  const message = { ...messageOf('1t', 0), messageSender: { userId: 'new' } };
  expect(prepareCard(message, undefined, group, 'me').otherName).toBe('Our care team');
});

test('after midnight, today’s messages are those of another day', () => {
  vi.useFakeTimers({ now: new Date(2026, 0, 2, 23), toFake: ['Date'] });
  const { list } = cards.insert([], read('1m 2t 2t'));
  vi.setSystemTime(new Date(2026, 0, 3, 1));
  const renewed = cards.renew(list);
  // The real clock returns before the checks, so a failed check can't leave the fake one to later
  // tests. `list` still says "Today", because `renew` creates new cards instead of changing the
  // old ones.
  vi.useRealTimers();
  expect([list, renewed].map((cards) => cards.map(({ date }) => date))).toEqual([
    ['01 Jan 2026', 'Today', ''],
    ['01 Jan 2026', '02 Jan 2026', ''],
  ]);
  expect(show(renewed)).toBe(show(list));
});

/*
 * Checks which blocks are drawn while somebody scrolls, jumps to a message or has the focus in a
 * block. Each test calls `cut` first, because `draw` and `drawMessage` work on the blocks it
 * stores. In the result of `rows`, a drawn block differs from empty space by its `slot`.
 */
import { expect, test } from 'vitest';
import type { PreparedMessage } from '../../model/prepared-message';
import { type MessageBlock, MessageBlocks } from './message-blocks';

const cards = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, index) => ({ _id: `${from + index}`, text: 'Hello' }) as PreparedMessage);
const drawn = (blocks: MessageBlocks) => blocks.rows().filter((row): row is MessageBlock => row.slot !== undefined);
const height = (blocks: MessageBlocks) => blocks.rows().reduce((sum, row) => sum + row.height, 0);

test('who reads back through a conversation sees all of it, in the same few elements', () => {
  const blocks = new MessageBlocks();
  const newest = cards(500, 1000);
  blocks.cut(newest);
  const all = [...cards(0, 500), ...newest];
  blocks.cut(all);
  const whole = height(blocks);
  const seen = new Set<string>();
  const slots = new Set<number>();
  for (let top = whole - 600; top > -100; top -= 100) {
    // A card is 24 + 22 = 46 pixels high, so a block of five has 230, and this range of 2400
    // pixels touches at most 12 blocks.
    blocks.draw(top - 900, top + 1500);
    const now = drawn(blocks);
    expect(new Set(now.map(({ slot }) => slot)).size).toBe(now.length);
    expect(height(blocks)).toBe(whole);
    for (const { cards, slot } of now) {
      slots.add(slot!);
      for (const { _id } of cards) seen.add(_id);
    }
  }
  expect(seen.size).toBe(all.length);
  expect(slots.size).toBeLessThan(20);
});

test('a message far away is drawn when somebody asks for it', () => {
  const blocks = new MessageBlocks();
  blocks.cut(cards(0, 500));
  const isDrawn = () => drawn(blocks).some(({ cards }) => cards.some(({ _id }) => _id === '42'));
  expect(isDrawn()).toBe(false);
  expect([blocks.drawMessage('42'), isDrawn(), blocks.drawMessage('42')]).toEqual([true, true, false]);
});

test('the block that has the focus keeps its elements, and a new message is drawn at once', () => {
  const blocks = new MessageBlocks();
  const first = cards(0, 500);
  blocks.cut(first);
  const focused = drawn(blocks)[1]!;
  const { slot } = focused;
  // Seven blocks come into this range, and only two others have slots to give. Without the third
  // argument, the focused block would lose its slot too.
  blocks.draw(0, 1500, focused);
  blocks.draw(3000, 4500, focused);
  expect(focused.slot).toBe(slot);
  expect(drawn(blocks).filter((block) => block.slot === slot)).toEqual([focused]);

  blocks.draw(height(blocks) - 1500, height(blocks), focused);
  // The first 500 cards fill 100 blocks of five, so card 500 opens a new one. It gets a slot only
  // because the block before it is drawn.
  blocks.cut([...first, ...cards(500, 501)]);
  expect(drawn(blocks).at(-1)!.cards.at(-1)!._id).toBe('500');
});

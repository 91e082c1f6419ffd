import type { PreparedMessage } from '../../model/prepared-message';

export interface MessageBlock {
  /** Id of the block's first message. */
  key: string;
  cards: PreparedMessage[];
  /** Height in pixels. It is estimated until the block is drawn. */
  height: number;
  /** Identifies the DOM elements that show this block. If another block reuses these elements later, it gets the same
   *  `slot`. Undefined if the block isn't drawn. */
  slot?: number;
}
/** Empty space in place of blocks that aren't drawn. */
export interface Room {
  key: string;
  cards?: undefined;
  height: number;
  slot?: undefined;
}

const MOST = 5;
const LINE = 22;
const LETTERS_IN_LINE = 34;
/** Number of blocks that are drawn when the conversation opens. They fill most screens. */
const FIRST = 3;

/** Splits a long conversation into blocks of a few messages, and decides which blocks are drawn. */
export class MessageBlocks {
  readonly #starts = new Set<string>();
  #blocks: MessageBlock[] = [];
  #slots = 0;

  /** Splits the cards into blocks. A block keeps its first card when messages are added, so most blocks needn't be
   *  drawn again. */
  cut(cards: PreparedMessage[]): void {
    const blocks: MessageBlock[] = [];
    for (const card of cards) {
      const last = blocks.at(-1);
      if (last && last.cards.length < MOST && !this.#starts.has(card._id)) {
        last.cards.push(card);
        last.height += heightOf(card);
        continue;
      }
      this.#starts.add(card._id);
      blocks.push({ key: card._id, cards: [card], height: heightOf(card) });
    }
    const before = new Map(this.#blocks.map((block) => [block.key, block]));
    this.#blocks = blocks.map((block, index) => {
      const last = before.get(block.key);
      // An unchanged block stays the same object, so Vue doesn't draw it again.
      if (last && isSame(last.cards, block.cards)) return last;
      if (last) block.slot = last.slot;
      // A new block is drawn immediately if the block before it is drawn, because both are probably visible.
      else if (before.get(blocks[index - 1]?.key ?? '')?.slot !== undefined) block.slot = this.#slots++;
      return block;
    });
    if (!before.size) for (const block of blocks.slice(-FIRST)) block.slot = this.#slots++;
  }

  /** Draws the blocks between `from` and `to`, in pixels from the top. Returns false if nothing has changed. */
  draw(from: number, to: number, kept?: MessageBlock): boolean {
    const coming: MessageBlock[] = [];
    /** Drawn blocks that are no longer near the visible part of the conversation. Their elements are used again for the
     *  blocks in `coming`, beginning with the first in this list. */
    const going: MessageBlock[] = [];
    let top = 0;
    for (const block of this.#blocks) {
      const isNear = top < to && top + block.height > from;
      const isDrawn = block.slot !== undefined;
      if (isNear && !isDrawn) coming.push(block);
      // Of the blocks above the visible part, the farthest comes first in `going`. The same is true of the blocks below
      // it. The nearer ones stay drawn longer, because the patient may soon scroll back to them.
      if (!isNear && isDrawn && block !== kept) going[top < from ? 'push' : 'unshift'](block);
      top += block.height;
    }
    for (const block of coming) {
      const last = going.shift();
      block.slot = last?.slot ?? this.#slots++;
      if (last) last.slot = undefined;
    }
    return coming.length > 0;
  }

  /** Draws the block that contains the message with this `id`. Returns false if the block was already drawn, or if no
   *  block contains the message. */
  drawMessage(id: string): boolean {
    const block = this.#blocks.find(({ cards }) => cards.some(({ _id }) => _id === id));
    if (!block || block.slot !== undefined) return false;
    block.slot = this.#slots++;
    return true;
  }

  /** Returns the drawn blocks, and the empty space between them. */
  rows(): (MessageBlock | Room)[] {
    const rows: (MessageBlock | Room)[] = [];
    let room: Room | undefined;
    let rooms = 0;
    for (const block of this.#blocks) {
      if (block.slot !== undefined) {
        rows.push(block);
        room = undefined;
      } else if (room) room.height += block.height;
      else {
        room = { key: `room ${rooms++}`, height: block.height };
        rows.push(room);
      }
    }
    return rows;
  }
}

const isSame = (cards: PreparedMessage[], others: PreparedMessage[]): boolean =>
  cards.length === others.length && cards.every((card, index) => card === others[index]);

const heightOf = ({ images, text }: PreparedMessage): number =>
  24 + Math.ceil(text.length / LETTERS_IN_LINE) * LINE + (images?.length ? 160 : 0);

import type { PreparedMessage } from '../../model/prepared-message';

export interface MessageBlock {
  key: string;
  cards: PreparedMessage[];
  /** pixels, about what it will take before it is drawn */
  height: number;
  /** Which elements show it, if any do. Then they go on to another block, which leaves the browser little to clear away. */
  slot?: number;
}
/** empty, in place of the blocks that aren't drawn */
export interface Room {
  key: string;
  cards?: undefined;
  height: number;
  slot?: undefined;
}

const MOST = 5;
const LINE = 22;
const LETTERS_IN_LINE = 34;
/** Blocks that fill most screens: to ask how many do, the browser would have to lay out the page before it shows anything. */
const FIRST = 3;

/** Cuts a long conversation into blocks, and knows which of them are drawn. */
export class MessageBlocks {
  readonly #starts = new Set<string>();
  #blocks: MessageBlock[] = [];
  #slots = 0;

  /** The borders stay where they are when older or newer messages come, so that what is drawn isn't drawn again. */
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
      // The same block means that there is nothing to draw.
      if (last && isSame(last.cards, block.cards)) return last;
      if (last) block.slot = last.slot;
      // What comes behind a drawn one is in sight at once.
      else if (before.get(blocks[index - 1]?.key ?? '')?.slot !== undefined) block.slot = this.#slots++;
      return block;
    });
    if (!before.size) for (const block of blocks.slice(-FIRST)) block.slot = this.#slots++;
  }

  /** Draws what stands between two heights of the list. What is out of there stays until others need its elements, and
   *  `kept` always. Answers whether anything changed. */
  draw(from: number, to: number, kept?: MessageBlock): boolean {
    const coming: MessageBlock[] = [];
    /** the farthest on each side first */
    const going: MessageBlock[] = [];
    let top = 0;
    for (const block of this.#blocks) {
      const isNear = top < to && top + block.height > from;
      const isDrawn = block.slot !== undefined;
      if (isNear && !isDrawn) coming.push(block);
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

  /** Draws the block that has this message, wherever it stands. Answers whether anything changed. */
  drawMessage(id: string): boolean {
    const block = this.#blocks.find(({ cards }) => cards.some(({ _id }) => _id === id));
    if (!block || block.slot !== undefined) return false;
    block.slot = this.#slots++;
    return true;
  }

  /** The drawn blocks and the room between them. */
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

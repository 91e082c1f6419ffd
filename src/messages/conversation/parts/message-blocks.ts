import type { PreparedMessage } from '../../model/prepared-message';

export interface MessageBlock {
  key: string;
  cards: PreparedMessage[];
  /** pixels, about what it will take before it is drawn */
  height: number;
}

const MOST = 5;
const LINE = 22;
const LETTERS_IN_LINE = 34;

/** Cuts a long conversation into blocks. Their borders stay where they are when older or newer messages come, so that what
 *  is drawn isn't drawn again. */
export class MessageBlocks {
  readonly #starts = new Set<string>();
  #last = new Map<string, MessageBlock>();

  cut(cards: PreparedMessage[]): MessageBlock[] {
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
    // The same block means that there is nothing to draw.
    const same = blocks.map((block) => {
      const last = this.#last.get(block.key);
      return last && isSame(last.cards, block.cards) ? last : block;
    });
    this.#last = new Map(same.map((block) => [block.key, block]));
    return same;
  }
}

const isSame = (cards: PreparedMessage[], others: PreparedMessage[]): boolean =>
  cards.length === others.length && cards.every((card, index) => card === others[index]);

const heightOf = ({ images, text }: PreparedMessage): number =>
  24 + Math.ceil(text.length / LETTERS_IN_LINE) * LINE + (images?.length ? 160 : 0);

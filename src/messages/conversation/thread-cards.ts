import { reactive, toRaw } from 'vue';
import { parseDate } from '../../localization';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import { groupStatusesOf } from '../rules/card-groups';

interface CardSource {
  prepare(message: ThreadMessage, previous?: ThreadMessage): PreparedMessage;
  skip(message: ThreadMessage): boolean;
}

export interface AppendResult {
  hasUnread: boolean;
  appendedCount: number;
  appended: PreparedMessage[];
}

const timeOf = ({ date }: Pick<ThreadMessage, 'date'>): number => parseDate(date)?.getTime() ?? 0;

/** Creates the cards of a conversation and keeps them in order. */
export class ThreadCards {
  constructor(private readonly source: CardSource) {}

  /** Returns a new list with the old cards and those of the new messages. It is sorted by date, with the oldest
   *  first. */
  insert(list: PreparedMessage[], messages: ThreadMessage[]): { list: PreparedMessage[]; result: AppendResult } {
    // Reads the list with `toRaw`, because Vue's tracking would be slow with thousands of cards.
    const cards = [...toRaw(list)];
    const known = new Set(cards.map(({ _id }) => _id));
    const appended: PreparedMessage[] = [];
    const wanted = messages.filter((message) => {
      if (known.has(message._id) || this.source.skip(message)) return false;
      known.add(message._id);
      return true;
    });
    // Messages that belong at the same position are inserted together.
    while (wanted.length) {
      const position = placeOf(cards, wanted[0]!);
      const next = cards[position];
      const end = next ? wanted.findIndex((message) => timeOf(message) >= next.originalDate.getTime()) : -1;
      const run = wanted.splice(0, end < 1 ? wanted.length : end);
      let previous = cards[position - 1]?.originalMessage;
      const made = run.map((message) => {
        const card = this.source.prepare(message, previous);
        previous = message;
        return card;
      });
      cards.splice(position, 0, ...made);
      if (next) this.#refreshDay(cards, position + made.length);
      appended.push(...made);
    }
    this.arrange(cards, new Set(appended));
    const result = { hasUnread: appended.some(({ isTheirs }) => isTheirs), appendedCount: appended.length, appended };
    return { list: cards, result };
  }

  /** Replaces a card with a new one, created from `message` or from the old card's message. */
  replace(list: PreparedMessage[], { _id }: Pick<PreparedMessage, '_id'>, message?: ThreadMessage): PreparedMessage[] {
    const cards = [...toRaw(list)];
    const index = cards.findIndex((card) => card._id === _id);
    const old = cards[index];
    if (!old) return cards;
    const card = this.source.prepare(message ?? toRaw(old.originalMessage), cards[index - 1]?.originalMessage);
    cards[index] = Object.assign(card, { messageIndex: index, groupStatus: old.groupStatus, isSeen: old.isSeen });
    this.arrange(cards);
    return cards;
  }

  /** Creates all cards again after midnight or in another time zone, because they then show other dates and times. */
  renew(list: PreparedMessage[]): PreparedMessage[] {
    const cards = toRaw(list).map(({ groupStatus, isSeen, originalMessage }, index, all) =>
      Object.assign(this.source.prepare(toRaw(originalMessage), all[index - 1]?.originalMessage), {
        groupStatus,
        isSeen,
      }),
    );
    this.arrange(cards, new Set(cards));
    return cards;
  }

  remove(list: PreparedMessage[], { _id }: Pick<PreparedMessage, '_id'>): PreparedMessage[] {
    const index = toRaw(list).findIndex((card) => card._id === _id);
    const cards = toRaw(list).filter((card) => card._id !== _id);
    if (cards[index]) this.#refreshDay(cards, index);
    this.arrange(cards);
    return cards;
  }

  /** Sets the index and the group of each card. The cards in `made` aren't shown yet, so they are changed without Vue's
   *  tracking. */
  arrange(cards: PreparedMessage[], made?: Set<PreparedMessage>): void {
    groupStatusesOf(cards).forEach((groupStatus, index) => {
      const card = cards[index]!;
      card.messageIndex = index;
      if (card.groupStatus !== groupStatus) (made?.has(card) ? card : reactive(card)).groupStatus = groupStatus;
    });
  }

  /** Updates the date above a card, because the card before it has changed. */
  #refreshDay(cards: PreparedMessage[], index: number): void {
    const card = cards[index]!;
    const fresh = this.source.prepare(toRaw(card.originalMessage), cards[index - 1]?.originalMessage);
    if (fresh.dateVisible === card.dateVisible) return;
    Object.assign(reactive(card), { dateVisible: fresh.dateVisible, date: fresh.date });
  }
}

/** Returns the index at which the message belongs: after all cards that are older or have the same time. */
function placeOf(cards: PreparedMessage[], message: ThreadMessage): number {
  const time = timeOf(message);
  let place = cards.length;
  while (place > 0 && cards[place - 1]!.originalDate.getTime() > time) place--;
  return place;
}

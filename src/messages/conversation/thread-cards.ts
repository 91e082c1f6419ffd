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

/** Puts messages in order and keeps what each card must know of its neighbours. Works on plain lists: thousands of
 *  cards are looked through for each new one, and only those that change are drawn again. */
export class ThreadCards {
  constructor(private readonly source: CardSource) {}

  /** Answers the new list, with each message in its place by date. Oldest first. */
  insert(list: PreparedMessage[], messages: ThreadMessage[]): { list: PreparedMessage[]; result: AppendResult } {
    const cards = [...toRaw(list)];
    const known = new Set(cards.map(({ _id }) => _id));
    const appended: PreparedMessage[] = [];
    const wanted = messages.filter((message) => {
      if (known.has(message._id) || this.source.skip(message)) return false;
      known.add(message._id);
      return true;
    });
    // One insertion for each run of messages without a card between them.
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

  /** Makes a card anew from its message. */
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

  /** After midnight, and in another zone, their days and hours are others. */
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

  /** Positions and groups. Nobody shows the `made` ones yet. */
  arrange(cards: PreparedMessage[], made?: Set<PreparedMessage>): void {
    groupStatusesOf(cards).forEach((groupStatus, index) => {
      const card = cards[index]!;
      card.messageIndex = index;
      if (card.groupStatus !== groupStatus) (made?.has(card) ? card : reactive(card)).groupStatus = groupStatus;
    });
  }

  /** What came before the first card of a day was unknown until now. */
  #refreshDay(cards: PreparedMessage[], index: number): void {
    const card = cards[index]!;
    const fresh = this.source.prepare(toRaw(card.originalMessage), cards[index - 1]?.originalMessage);
    if (fresh.dateVisible === card.dateVisible) return;
    Object.assign(reactive(card), { dateVisible: fresh.dateVisible, date: fresh.date });
  }
}

/** Behind all that is older, or as old. */
function placeOf(cards: PreparedMessage[], message: ThreadMessage): number {
  const time = timeOf(message);
  let place = cards.length;
  while (place > 0 && cards[place - 1]!.originalDate.getTime() > time) place--;
  return place;
}

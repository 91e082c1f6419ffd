/*
 * Turns the facts of a question into checkboxes on one or more cards and collects what is ticked.
 * The constructor builds the cards once, and clicks then change their items and buttons in place.
 * The cards share one selection, so a tick on one card can change the button of another. The
 * button moves through the cards, and on the last one the ticks of the whole carousel are gathered
 * into a `ChoiceResult` and sent with the `complete` event.
 */
import { texts } from '../../../localization';
import { ObservableObject } from '../../../toolkit';
import type { Carousel } from '../../chat/answers/carousel';
import type { DetailQuestion } from '../../model/bot-protocol';
import type { BotDetail } from '../../model/bot-summary';
import { inLanguage } from '../../model/language-map';
import { noneOfThese } from '../bot-locals';

type Fact = DetailQuestion['facts'][number];

interface Item {
  text: string;
  isChosen: boolean;
  fact: Fact;
}

interface Card {
  items: Item[];
  button: string;
  selected: boolean;
  /** Labels of the button: `btnLabel` while anything is selected, `btnDefaultLabel` while nothing is. */
  btnLabel: string;
  btnDefaultLabel: string;
}

export interface ChoiceResult {
  /** Ids (`cuis`) of the selected items. `negSymptoms` has the ids of all other items. */
  symptoms: string[];
  negSymptoms: string[];
  answer: BotDetail['answer'];
}

/** Choices with checkboxes, which can be split into several cards to fit on the screen. */
export class ChoiceCarouselViewModel
  extends ObservableObject<{ complete: { result: ChoiceResult } }>
  implements Carousel<ChoiceResult>
{
  readonly cards: Card[];
  current = 0;

  /** `defaultLabel`: label of the button while nothing is selected. */
  constructor(
    readonly question: string,
    facts: Fact[],
    isSplit: boolean,
    defaultLabel = '',
  ) {
    super();
    const items = facts.map((fact): Item => ({ fact, text: inLanguage(fact.name), isChosen: false }));
    this.cards = isSplit ? splitCards(items, defaultLabel) : [oneCard(items, defaultLabel)];
  }

  /**
   * `item` has to be one of the objects in `cards`, because it is changed in place and the result
   * is read from there.
   */
  onItemClick(item: Carousel['cards'][number]['items'][number]): void {
    item.isChosen = !item.isChosen;
    const hasAny = this.#items.some(({ isChosen }) => isChosen);
    for (const card of this.cards) {
      // Equal labels mean that the button doesn't depend on the selection, such as "Continue"
      // without a default label. Its `selected` then keeps the starting value too.
      if (card.btnLabel === card.btnDefaultLabel) continue;
      card.button = hasAny ? card.btnLabel : card.btnDefaultLabel;
      card.selected = hasAny;
    }
  }

  /** Shows the next card. On the last one, the button ends the question. */
  onButton(): void {
    if (this.current < this.cards.length - 1) this.current++;
    else this.trigger('complete', { result: this.#result });
  }

  get #items(): Item[] {
    return this.cards.flatMap(({ items }) => items);
  }

  get #result(): ChoiceResult {
    const marked = this.#items.filter(({ isChosen }) => isChosen).map(({ fact }) => fact);
    const others = this.#items.filter(({ isChosen }) => !isChosen).map(({ fact }) => fact);
    // With nothing ticked, `present` holds the "None of these" answer instead of being empty.
    const present = marked.length ? marked.map(({ name }) => name) : [{ noneOfTheseAnswer: noneOfThese }];
    return {
      symptoms: marked.flatMap(({ cuis }) => cuis),
      negSymptoms: others.flatMap(({ cuis }) => cuis),
      answer: { present, absent: others.map(({ name }) => name) },
    };
  }
}

const cardOf = (items: Item[], btnLabel: string, btnDefaultLabel: string, selected: boolean): Card => ({
  items,
  btnLabel,
  btnDefaultLabel,
  button: btnDefaultLabel,
  selected,
});

const oneCard = (items: Item[], defaultLabel: string): Card =>
  cardOf(items, texts.done, defaultLabel || texts.noneOfThese, !defaultLabel);

function splitCards(items: Item[], defaultLabel: string): Card[] {
  const size = cardSize(items.length);
  // True from two full cards on: 12 items of size 6 give 2, but 11 give 1, although they need two
  // cards as well. If it is true, the last button says "Done" from the start.
  const hasMany = Math.floor(items.length / size) > 1;
  const count = Math.ceil(items.length / size);
  return Array.from({ length: count }, (_, index) => {
    const part = items.slice(index * size, (index + 1) * size);
    const isLast = index === count - 1;
    return isLast
      ? cardOf(part, texts.done, hasMany ? texts.done : texts.noneOfThese, hasMany || Boolean(defaultLabel))
      : cardOf(part, texts.continue, defaultLabel || texts.continue, !hasMany && Boolean(defaultLabel));
  });
}

/**
 * The order matters: the largest size that divides the count wins, so 12 items take 6 and not 4.
 * If none divides it, the largest remainder wins: 7 leaves 1, 2 and 3, so size 4 gives cards of 4
 * and 3.
 */
const SIZES = [6, 5, 4];

/** Avoids a last card with few choices. */
const cardSize = (count: number): number =>
  SIZES.find((size) => count % size === 0) ?? [...SIZES].sort((a, b) => (count % b) - (count % a))[0]!;

import type { ObservableObject } from '../../../toolkit';
import type { BotDetail } from '../../model/bot-summary';

interface CarouselCard {
  items: { text: string; isChosen: boolean }[];
  /** Current label of the card's button. */
  button: string;
  /** True if the button is highlighted. */
  selected: boolean;
}

interface CarouselResult {
  answer: BotDetail['answer'];
}

/** Cards with checkboxes, side by side. The implementation moves from card to
 *  card, and raises "complete" once at the end. */
export interface Carousel<Result extends CarouselResult = CarouselResult>
  extends Pick<ObservableObject<{ complete: { result: Result } }>, 'bind'> {
  question: string;
  cards: CarouselCard[];
  /** Index of the visible card. */
  current: number;
  onItemClick(item: CarouselCard['items'][number]): void;
  onButton(card: CarouselCard): void;
}
